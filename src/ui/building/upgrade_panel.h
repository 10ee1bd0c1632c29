#pragma once

#include <vector>

#include "engine/layout/bind.h"

class Button;
class ImageView;
class Label;
struct UpgradeOffer;

// The lower left of the building window: what the next level asks for, its price and time, and the button.
class UpgradePanel {
public:
    explicit UpgradePanel(const Bind& bind);

    void show(const UpgradeOffer& offer);
    void hide();
    float height() const;  // that it takes now

    Button& button;

private:
    struct Line {
        Label& words;
        ImageView& mark;
        void show(const std::string& text, bool met);
        void hide();
    };
    void showNeeds(const UpgradeOffer& offer);

    Widget &panel_, &needs_;
    Label &time_, &townHall_;
    Widget& linesPanel_;
    Vec2 linesTop_;
    std::vector<Line> lines_;
};
