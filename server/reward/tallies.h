#pragma once

#include <algorithm>

#include "player/reward/main_missions.h"
#include "server/store/account.h"

namespace server {

// What missions and daily tasks ask for. Buildings, heroes and pieces of a mission show in the account; the rest is
// counted where it happens.
enum class MissionType {
    Build = 1,
    Expedition,
    Train,
    Raid,
    Hero,
    Equipment,
    SignIn = 101,
    Revenge,
    Collect,
    HeroStep,
    EquipmentStep,  // target: EVOLUTION, STRENGTHENING
    WheelTurn,
    Defence  // won
};
enum EquipmentStepKind { EVOLUTION = 1, STRENGTHENING };

constexpr int expeditionActivity = 3, raidActivity = 4;

constexpr int tallyOf(MissionType type, int target) {
    return static_cast<int>(type) * 100'000 + target;
}  // target 0: any

inline void count(Account& account, MissionType type, int target = 0, int times = 1) {
    if (times <= 0) return;
    account.tallies[tallyOf(type, 0)] += times;
    if (target) account.tallies[tallyOf(type, target)] += times;
    if (type == MissionType::Expedition) account.activities.counts[expeditionActivity] += times;
    if (type == MissionType::Raid) account.activities.counts[raidActivity] += times;
}

inline int counted(const std::map<int, int>& tallies, MissionType type, int target) {
    const auto tally = tallies.find(tallyOf(type, target));
    return tally == tallies.end() ? 0 : tally->second;
}
inline int counted(const Account& account, MissionType type, int target) {
    return counted(account.tallies, type, target);
}

// Brings a mission or daily task up to date. True when the player must hear of it.
bool advance(auto& goal, int progress, int needed) {
    const int counter = std::min(progress, needed);
    if (goal.state != MISSION_OPEN || counter == goal.counter) return false;
    goal.counter = counter;
    if (counter >= needed) goal.state = MISSION_AWARD_WAITS;
    return true;
}

}  // namespace server
