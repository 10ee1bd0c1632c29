/*
 * Keeps the running boosts by the building's server id, counts them down and reckons the work they
 * get done.
 */
#include "player/building/boosts.h"

#include <algorithm>

void analysisAccelerate(Boosts& boosts, int serverId, int buildType, std::int64_t startTime,
                        std::int64_t secondsPassed) {
    const auto [seconds, rate] = boostKind(buildType);
    // The cap matters when secondsPassed is negative: the boost then gets its full time, not more.
    const std::int64_t left = std::min<std::int64_t>(seconds - secondsPassed, seconds);
    if (left > 0) boosts[serverId] = {serverId, static_cast<int>(left), rate, startTime};
}

void accelerateTick(Boosts& boosts, int seconds) {
    for (auto& [id, boost] : boosts) boost.lastTime -= seconds;
    std::erase_if(boosts, [](const auto& entry) { return entry.second.lastTime <= 0; });
}

const Boost* boostOf(const Boosts& boosts, int serverId) {
    const auto found = boosts.find(serverId);
    return found == boosts.end() ? nullptr : &found->second;
}

long long workSeconds(const Boosts& boosts, int serverId, int seconds) {
    const Boost* boost = boostOf(boosts, serverId);
    // Boosted seconds count `value` times: 100 seconds at 4 with 30 left give 100 + 3 * 30 = 190.
    return boost ? seconds + (boost->value - 1LL) * std::min(seconds, boost->lastTime) : seconds;
}
