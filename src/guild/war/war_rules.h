#pragma once

#include <cstdint>
#include <vector>

#include "messages/clan.h"

// What client and server both know of clan wars.

enum TblClanWarState { stateIdle, stateSearch, statePrepare, stateFighting, stateFinish, stateSearchFailed };

constexpr bool isWarState(int state) { return state >= stateIdle && state <= stateSearchFailed; }
constexpr bool isMatched(int state) { return state >= statePrepare && state <= stateFinish; }

constexpr int mostStarsOfAnAttack = 3;

// When each stage begins, from the time of the match.
std::int64_t battleDayStart(std::int64_t matched);
std::int64_t battleDayEnd(std::int64_t matched);  // no attack begins after it, but the state is still stateFighting
std::int64_t reckoningEnd(std::int64_t matched);

struct WarReward {
    int gold = 0, water = 0, oil = 0;
    bool operator==(const WarReward&) const = default;
};
WarReward stockOfBase(int fightPower);    // what a scout sees in such a base
WarReward rewardForBase(int fightPower);  // for an attack that wins a star

// A war castle holds one record for each type, level and donor, in the order of arrival.
void addToWarCastle(std::vector<p_donated_troop>& castle, const p_donated_troop& troop);
void kickFromWarCastle(std::vector<p_donated_troop>& castle, int type, int level);  // the first such record, whole
int unitsGivenBy(const std::vector<p_donated_troop>& castle, std::int64_t donor);
