/*
 * Works out the stages of a war, the stock and reward of a base and the contents of a war castle
 * from the arguments and the design settings, keeping no state of its own.
 */
#include "guild/war/war_rules.h"

#include <algorithm>
#include <cmath>

#include "config/design_config.h"

namespace {

// Rounds down before multiplying, so results are whole multiples of unit: fight power 105 with a
// share of 0.45 and a unit of 100 gives 47.25, then 47, then 4700.
int shareOf(int fightPower, double share, int unit) { return static_cast<int>(std::floor(fightPower * share)) * unit; }

}  // namespace

// Two stages of equal length follow the match: with stages of 100 and a reckoning of 50, a match
// at 1000 gives 1100, 1200 and 1250.
std::int64_t battleDayStart(std::int64_t matched) { return matched + g_DesignConfig.clan_war_duration_time_each_stage; }

std::int64_t battleDayEnd(std::int64_t matched) {
    return battleDayStart(matched) + g_DesignConfig.clan_war_duration_time_each_stage;
}

std::int64_t reckoningEnd(std::int64_t matched) {
    return battleDayEnd(matched) + g_DesignConfig.clan_war_duration_time_calculate;
}

WarReward stockOfBase(int fightPower) {
    const int goldAndWater = shareOf(fightPower, 0.45, 100);
    return {goldAndWater, goldAndWater, shareOf(fightPower, 0.025, 10)};
}

WarReward rewardForBase(int fightPower) {
    const int goldAndWater = shareOf(fightPower, 0.09, 1000);
    return {goldAndWater, goldAndWater, shareOf(fightPower, 0.09, 10)};
}

void addToWarCastle(std::vector<p_donated_troop>& castle, const p_donated_troop& troop) {
    const auto same = std::ranges::find_if(castle, [&](const p_donated_troop& held) {
        return held.type == troop.type && held.level == troop.level && held.donate_role_id == troop.donate_role_id;
    });
    if (same == castle.end())
        castle.push_back(troop);
    else
        same->num += troop.num;
}

void kickFromWarCastle(std::vector<p_donated_troop>& castle, int type, int level) {
    const auto first = std::ranges::find_if(
        castle, [&](const p_donated_troop& held) { return held.type == type && held.level == level; });
    // Only one record goes; the same type and level from a later donor stays.
    if (first != castle.end()) castle.erase(first);
}

int unitsGivenBy(const std::vector<p_donated_troop>& castle, std::int64_t donor) {
    int units = 0;
    for (const p_donated_troop& troop : castle)
        if (troop.donate_role_id == donor) units += troop.num;
    return units;
}
