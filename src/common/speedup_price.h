#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "common/game_types.h"

// An event that the server has opened for a time. Some events change the price of production boosts.
struct Activity {
    std::int64_t start = 0, finish = 0;
    std::optional<int> parameter;  // the price of one boost, in activities with ids from 200 up
};
using OpenActivities = std::map<int, Activity>;
constexpr int firstBoostActivity = 200, lastBoostActivity = 204;  // each for one kind of building

// Gems for one production boost of a building.
int get_by_speedup_dem(int buildType, const OpenActivities& open);             // barracks
int get_fs_speedup_dem(int buildType, const OpenActivities& open);             // spell factory
int get_zy_speedup_dem(int level, int buildType, const OpenActivities& open);  // producers
