/*
 * Works out two results of a fight from its figures alone: the bonus loot by league and the time
 * that a hero needs to heal. Neither keeps any state; the first reads the table below, the second
 * may read a building's table row.
 */
#include "battle/rewards.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>

namespace {

struct LeagueBonus {
    int below, goldAndWater, oil;
};
// `below` is an exclusive bound and the rows must rise by it, since the first match counts.
constexpr std::array<LeagueBonus, 16> bonuses{{{499, 600, 0},
                                               {599, 800, 0},
                                               {799, 1000, 0},
                                               {999, 2000, 0},
                                               {1199, 3000, 0},
                                               {1399, 4000, 0},
                                               {1599, 8000, 0},
                                               {1799, 11000, 0},
                                               {1999, 14000, 0},
                                               {2199, 35000, 100},
                                               {2399, 50000, 200},
                                               {2599, 65000, 300},
                                               {2799, 100000, 500},
                                               {2999, 120000, 700},
                                               {3199, 140000, 900},
                                               {INT_MAX, 180000, 1200}}};

}  // namespace

Loot leagueBonus(BATTLE_TYPE battleType, int trophies, int stars) {
    if (!movesTrophies(battleType) || stars <= 0 || trophies < firstLeagueBonus) return {};
    // The search leaves out the last row, so that its end is still a valid row. 1199 trophies are
    // not below 1199 and get the row with 4000; two stars halve that to 2000.
    const LeagueBonus& row =
        *std::find_if(bonuses.begin(), bonuses.end() - 1, [&](const LeagueBonus& it) { return trophies < it.below; });
    const int divisor = stars == 1 ? 4 : stars == 2 ? 2 : 1;
    return {row.goldAndWater / divisor, row.goldAndWater / divisor, row.oil / divisor};
}

int heroHealTime(int level, double life, double fullLife, const BuildRecord* hall) {
    if (life >= fullLife || fullLife <= 0) return 0;
    const int perLevel = level <= 10 ? 1 : level <= 30 ? 50 : 270;
    // The full time shrinks with the share of life that is lost: level 20 at half life needs 50 *
    // 20 * 0.5 = 500 seconds. A life below zero counts as zero.
    const double seconds = double(perLevel) * level * (fullLife - std::max(0.0, life)) / fullLife;
    const BuildRow* row = hall ? hall->configData() : nullptr;
    // Without a hall, or with too short a list in its row, the time stays at 100 percent.
    const int percent = row && row->funtion1.size() > 1 ? row->funtion1[1] : 100;
    return static_cast<int>(std::ceil(seconds * percent / 100));
}
