#pragma once

#include <cstdint>
#include <map>

#include "common/game_types.h"

// A producer or army building that works faster for a while.
struct Boost {
    int serverId = 0;
    int lastTime = 0;            // seconds left
    int value = 1;               // how many times as fast
    std::int64_t startTime = 0;  // server time
};
using Boosts = std::map<int, Boost>;  // by server index; a boost that is over is taken out

struct BoostKind {
    int seconds = 0, rate = 1;  // 0 for buildings that can't be boosted
};
constexpr BoostKind boostKind(int buildType) {
    switch (buildType) {
        case BARRACK:
        case DARK_BARRACKS:
        case SPELL_FACTORY: return {7200, 4};
        case GOLD_MINE:
        case WATER_COLLECTOR:
        case OIL_DRILL: return {86400, 2};
        default: return {};
    }
}

void analysisAccelerate(Boosts& boosts, int serverId, int buildType, std::int64_t startTime,
                        std::int64_t secondsPassed = 0);
void accelerateTick(Boosts& boosts, int seconds);
const Boost* boostOf(const Boosts& boosts, int serverId);

// The work that a building has done in so many seconds: a boosted second counts several times.
long long workSeconds(const Boosts& boosts, int serverId, int seconds);
