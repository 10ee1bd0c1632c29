#pragma once

#include <utility>

#include "common/missing.h"
#include "player/building/building.h"

// What may be built, upgraded and removed, for how much and how long. Each check answers with what is missing: the
// windows grey their buttons by it, the commands stop at it, the server refuses with it.

constexpr int getSecByDHMS(const std::array<int, 4>& time) {
    return time[0] * 86400 + time[1] * 3600 + time[2] * 60 + time[3];
}

const BuildRow* nextRow(const BuildRecord& record);  // null at the top level
int getBuildUpgradeTime(int rowId);                  // -1 without the row
// The price of reaching the row's level. Walls may be paid with gold or water, whichever `moneyType` names.
Cost priceOf(const BuildRow& row, int moneyType = 0);
Cost removalPriceOf(const BuildRow& row);
Cost builderHutPrice(int hutsStanding);         // in gems
Cost repairPriceOf(const BuildRecord& record);  // a tower pays only for the shots that it lacks
int ammunitionOf(const BuildRow& row);          // 0 for a building that needs none

struct WorkerCount {
    int free = 0, all = 0;
};
WorkerCount getWorkerCount(const BuildList& buildings);

struct ShortestJob {
    int serverId = 0, seconds = 0;  // 0 when no job runs
};
ShortestJob getMinTimeUpdateBuild(const BuildList& buildings);

struct BuildCount {
    int count = 0, max = 0;
};
BuildCount getBuildCountAndMax(const Build_Model& model, int buildType);

bool overlap(const BuildRow& a, int posA, const BuildRow& b, int posB);  // false for a place off the grid
bool standsOnGrid(const BuildRow& row, int pos);
// Every cell is free and on the grid.
bool fits(const BuildList& buildings, const BuildRow& row, int pos, int exceptServerId = 0);

// Asks for a building of this type and level that works: while it is upgraded, it doesn't count.
Missing checkStanding(const Build_Model& model, int buildType, int leastLevel);

// These don't check the price: `spend` does.
Missing checkBuild(const Build_Model& model, int buildType);  // one more of this type, wherever it goes
Missing checkBuildUpgrade(const Build_Model& model, const BuildRecord& record);
Missing checkRemoval(const Build_Model& model, const BuildRecord& record);
Missing checkBuilder(const Build_Model& model, int buildType);  // a builder hut needs no builder

// Walls from here on are left alone when a whole row is upgraded.
constexpr int topWallLevel = 11;
