#pragma once

#include "engine/layout/bind.h"

class Label;
class Player;

// What the player has to spend, at the top of the shop's windows. Oil is shown once there is some.
class PurseFigures {
public:
    explicit PurseFigures(const Bind& bind);
    void show(const Player& player);

private:
    Label &gold_, &water_, &oil_, &gem_;
    Widget& oilPanel_;
};
