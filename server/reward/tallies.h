#pragma once

#include <algorithm>
#include <limits>

#include "player/reward/activities.h"
#include "player/reward/main_missions.h"
#include "server/store/account.h"

namespace server {

// What missions, daily tasks and achievements ask for. Buildings, heroes and pieces of a mission show in the account;
// the rest is counted where it happens.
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
    Defence,     // won
    Loot = 201,  // target: the resource; times: the amount
    Destroy,     // target: the building's type
    Spell,       // cast in a fight
    Obstacle,    // cleared
    Harvest,     // times: the gold and water from producers
    Donate,      // times: the housing given
    WarStar,
    Vassal,  // conquered
};
enum EquipmentStepKind { EVOLUTION = 1, STRENGTHENING };

// The key of a tally. Target 0 counts for all targets.
constexpr int tallyOf(MissionType type, int target) { return static_cast<int>(type) * 100'000 + target; }

// Counts a deed, once, for all missions, daily tasks and achievements that ask for it. The player is told of his
// progress by itself.
inline void count(Account& account, MissionType type, int target = 0, int times = 1) {
    if (times <= 0) return;
    const auto raise = [times](int& tally) { tally += std::min(times, std::numeric_limits<int>::max() - tally); };
    raise(account.tallies[tallyOf(type, 0)]);
    if (target) raise(account.tallies[tallyOf(type, target)]);
    if (type == MissionType::Expedition) raise(account.activities.counts[ACTIVITY_EXPEDITION]);
    if (type == MissionType::Raid) raise(account.activities.counts[ACTIVITY_LOOT]);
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
