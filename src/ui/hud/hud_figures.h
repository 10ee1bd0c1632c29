#pragma once

#include "engine/layout/bind.h"
#include "ui/hud/running_number.h"

class Label;
class Player;
class ProgressBar;

// What the player owns and is, at a glance.
class HudFigures {
public:
    explicit HudFigures(const Bind& bind);
    void refresh(const Player& player, bool counting);  // `counting` false: at once, as when the village is entered
    void showName(std::string_view name);

private:
    struct Store {
        ProgressBar& bar;
        Label &capacity, &plain;
        RunningNumber amount;
        void show(int held, int room, bool counting);
    };

    Store gold_, water_, oil_;
    Label &gems_, &plainGems_;
    Label &name_, &builders_, &shield_;
    RunningNumber trophies_, level_, exp_;
    ProgressBar& expBar_;
    Widget& league_;
};
