#pragma once

#include "server/account.h"

// What missions ask for. Trainings, raids and expeditions are counted where they happen; the rest shows in the account.
enum class MissionType { Build = 1, Expedition, Train, Raid, Hero, Equipment };

constexpr int expeditionActivity = 3, raidActivity = 4;

constexpr int tallyOf(MissionType type, int target) {
    return static_cast<int>(type) * 100'000 + target;
}  // target 0: any

inline void count(Account& account, MissionType type, int target, int times = 1) {
    if (times <= 0) return;
    account.tallies[tallyOf(type, 0)] += times;
    if (target) account.tallies[tallyOf(type, target)] += times;
    if (type == MissionType::Expedition) account.activities.counts[expeditionActivity] += times;
    if (type == MissionType::Raid) account.activities.counts[raidActivity] += times;
}

inline int counted(const Account& account, MissionType type, int target) {
    const auto tally = account.tallies.find(tallyOf(type, target));
    return tally == account.tallies.end() ? 0 : tally->second;
}
