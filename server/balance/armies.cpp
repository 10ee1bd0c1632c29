#include "server/balance/armies.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "battle/unit/unit_types.h"
#include "common/level_row.h"
#include "hero/hero_config.h"
#include "player/building/storage_rules.h"
#include "server/neighbour/village_plan.h"

namespace server::balance {
namespace {

int countOf(int buildType, int townHall) { return g_CSVHashConfig.buildlimit.find(buildType)->at(townHall); }

// The sum of one function over all buildings of a type that the town hall allows.
int totalOf(int buildType, int function, int townHall) {
    const BuildRow* row = bestRow(buildType, townHall);
    return row ? functionValue(*row, function) * countOf(buildType, townHall) : 0;
}

// A type that an expedition unlocks needs the laboratory, and the town hall which that expedition asks for.
bool isActive(int type, int townHall) {
    const ExpeditionRow* gate =
        g_CSVHashConfig.expedition.find(g_CSVHashConfig.lab.find(levelRow(type, 1))->dungeon_id);
    return !gate || (bestRow(LABORATORY, townHall) && gate->require_halltown <= townHall);
}

std::vector<int> madeAt(int buildType, int townHall) {
    std::vector<int> types;
    if (const BuildRow* row = bestRow(buildType, townHall))
        for (const int type : unitsMade(*row))
            if (isActive(type, townHall)) types.push_back(type);
    return types;
}

// The level that the player has researched: he goes on while a step costs at most half of what his storages hold.
int levelOf(int type, int townHall) {
    int level = 1;
    while (const LabRow* next =
               bestRow(LABORATORY, townHall) ? g_CSVHashConfig.lab.find(levelRow(type, level + 1)) : nullptr) {
        const int stores = next->cost_type == OIL ? totalOf(OIL_STORAGE, OilPurse, townHall)
                                                  : totalOf(WATER_STORAGE, WaterPurse, townHall);
        if (next->cost_value > stores / 2) break;
        ++level;
    }
    return level;
}

Troops troopsOf(int townHall, const Mix& mix) {
    const int camps = totalOf(ARMY_CAMP, TroopHousing, townHall);
    int room = camps,
        weights = std::accumulate(mix.begin(), mix.end(), 0, [](int sum, Share it) { return sum + it.weight; });
    Troops troops;
    // From the last types, which are the largest, to the first, which fill the rest.
    for (auto share = mix.rbegin(); share != mix.rend(); ++share) {
        const int level = levelOf(share->type, townHall);
        const int housing = g_CSVHashConfig.soldier.find(levelRow(share->type, level))->housing_space;
        const int count = std::min(room / housing, (room * share->weight / weights + housing / 2) / housing);
        if (count > 0) addTroops(troops, share->type, count, level);
        room -= count * housing;
        weights -= share->weight;
    }
    return troops;
}

p_battle_hero heroOf(int id, int townHall) {
    constexpr int firstHero = 50, levelsEach = 4, townHallsAColour = 4;
    const int level = 1 + (townHall - 1) * levelsEach, color = 1 + townHall / townHallsAColour;
    const int type = firstHero + id - 1 + 10 * (color - 1);
    const HeroAttributes figures = GetAttributeRealistic(type, level, color, 0).value();
    return {.hero_id = id,
            .hero_typeid = type,
            .hp = figures.hp,
            .attack = figures.damage,
            .level = level,
            .color = color,
            .move_speed = figures.move_speed};
}

}  // namespace

std::vector<int> troopsOpenAt(int townHall) {
    std::vector<int> types = madeAt(BARRACK, townHall);
    for (const int type : madeAt(DARK_BARRACKS, townHall)) types.push_back(type);
    return types;
}

Mix usualMix(int townHall) {
    Mix mix;
    for (const int type : troopsOpenAt(townHall))
        mix.push_back({type, type == WALL_BREAKER || type == ROBBER ? 1 : type == GIANT ? 5 : 3});
    return mix;
}

BattleRecord armyOf(int townHall, const Mix& mix) {
    BattleRecord army{.house_level = townHall, .troops = troopsOf(townHall, mix)};
    const std::vector<int> spells = madeAt(SPELL_FACTORY, townHall);
    for (std::size_t i = 0; !spells.empty() && std::cmp_less(i, totalOf(SPELL_FACTORY, SpellsHeld, townHall)); ++i)
        addTroops(army.spells, spells[i % spells.size()], 1, levelOf(spells[i % spells.size()], townHall));
    for (int id = 1; id <= countOf(HERO_HALL, townHall); ++id) army.heroes[id] = heroOf(id, townHall);
    return army;
}

}  // namespace server::balance
