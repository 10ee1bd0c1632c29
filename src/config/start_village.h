#pragma once
#include <array>
#include <vector>

class Files;

// What a new account begins with. The guide relies on it: the first purchase must be payable, the third must not.
struct StartBuildingRow {
    int id = 0;                     // server index
    int building = 0;               // type
    int level = 0;
    int x = 0, y = 0;               // anchor cell
    int broken = 0;

    void read(auto& column) {
        column("id", id)("building", building)("level", level)("x", x)("y", y)("broken", broken);
    }
};

std::vector<StartBuildingRow> readStartVillage(const Files& files);

constexpr int startGold = 1000, startWater = 750, startOil = 0, startGems = 500;
constexpr int startHero = 50;
constexpr std::array<std::array<int, 2>, 2> startTroops{{{1, 10}, {2, 5}}};      // type, number
constexpr std::array<int, 3> startResearch{1, 2, 3};                             // known at level 1; the rest waits for the laboratory
