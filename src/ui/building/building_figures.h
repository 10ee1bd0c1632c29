#pragma once

#include <string>
#include <vector>

#include "ui/common/pieces/figure_bars.h"

class Player;
struct BuildRecord;

struct FigureLine {
    std::string name, desc;
};

// What the building window says about a building: as it is, or what its next level brings.
struct BuildingFigures {
    std::vector<FigureBar> bars;
    std::vector<FigureLine> lines;  // of defences and traps
    bool described = false;         // false: its design rows are missing, and nothing can be said
};
BuildingFigures figuresOf(const Player& player, const BuildRecord& record, bool nextLevel);

int getClanArmyCapacity(const Player& player);  // housing of the troops in the clan castle

// Buildings that the next town-hall level allows for the first time, or more of.
struct UnlockEntry {
    int type = 0;
    std::string desc;  // "新" or "X2"
};
std::vector<UnlockEntry> unlockedAbove(int townHallLevel);
