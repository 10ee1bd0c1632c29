#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/layout/bind.h"

// A figure of a building or unit: its text, how full its bar is, and how full the next level would make it.
struct FigureBar {
    std::string desc;
    double progress = 0;                 // per cent
    std::optional<double> nextProgress;  // none: no next level is shown
    std::string icon;
};

double percentOf(long long part, long long whole);                                              // 0 if `whole` is 0
FigureBar shareBar(std::string_view label, long long held, long long limit, std::string icon);  // "容量:5/20"
FigureBar growthBar(std::string_view label, long long now, long long next, long long top,
                    std::string icon);  // "容量:20+5"

// The bars of a layout that uses "figure_bar", numbered from 1. Those without a figure are hidden; the others stand in
// the middle of their panel.
class FigureBars {
public:
    FigureBars(const Bind& bind, std::string_view panel, int count);
    void show(const std::vector<FigureBar>& figures);

private:
    struct Slot {
        Widget& frame;
        class ImageView& icon;
        class ProgressBar &now, &next;
        class Label& text;
    };
    Widget& panel_;
    Vec2 top_;
    std::vector<Slot> slots_;
};
