#include "battle/battle_setup.h"

#include <algorithm>
#include <cmath>

BuildList expeditionVillage(int dungeonId) {
    constexpr int bullets = 5000;
    const auto* village = g_CSVHashConfig.jq_fb_map.find(dungeonId);
    if (!village) village = g_CSVHashConfig.jq_fb_map.find(1);
    BuildList buildings;
    if (!village) return buildings;
    for (const auto& [row, cell] : village->buildInfo) {
        const int id = static_cast<int>(buildings.size()) + 1;
        buildings[id] = {.serverId = id, .bId = row / 100, .pos = cell, .lev = row % 100, .bulletCount = bullets};
    }
    return buildings;
}

TrophyStakes trophyStakes(BATTLE_TYPE battleType, int attackersTrophies, int defendersTrophies) {
    constexpr int evenStake = 30, most = 45;
    constexpr double trophiesAStep = 35;
    if (battleType >= BATTLE_TYPE::Expedition) return {};
    const auto stake = [](double ahead) {
        return static_cast<int>(std::clamp(std::floor(evenStake - ahead / trophiesAStep), 1.0, double{most}));
    };
    const double ahead = double(attackersTrophies) - defendersTrophies;
    return {stake(ahead), stake(-ahead)};
}

int trophiesWon(TrophyStakes stakes, int stars) { return stars > 0 ? stakes.win * stars / 3 : -stakes.loss; }
