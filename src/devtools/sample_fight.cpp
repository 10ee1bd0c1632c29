/*
 * Makes up two sides for a town hall level, plays one whole battle between them and returns it as
 * replay data. The attacker's heroes and troops are ordered first, then nine seconds pass, then
 * come the hero skills and one spell a second until the battle is run to its end. The replay takes
 * both sides from the battle's setup, the orders from its log and the seed that the battle itself
 * was given, so these belong together.
 */
#include "devtools/sample_fight.h"

#include <algorithm>

#include "battle/battle.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "player/building/grown_village.h"
#include "player/village.h"

namespace {

constexpr int seed = 7, stepsASecond = 30;

// The key of a row is type * 1000 + level: hero 51 at level 30 is looked up as 51030. Without such
// a row the hero comes back with default values only.
p_battle_hero heroOf(int type, int level) {
    const HeroProRow* figures = g_CSVHashConfig.heroPro.find(type * 1000 + level);
    if (!figures) return {};
    return {.hero_id = type,
            .hero_typeid = type,
            .hp = figures->hp,
            .attack = figures->damage,
            .level = level,
            .color = 1,
            .move_speed = figures->move_speed};
}

BattleRecord defenderOf(int townHall) {
    Village village;
    growVillage(village, townHall);
    BattleRecord side{.role_id = 2, .role_name = "铁壁山庄", .trophies = 260 * townHall, .house_level = townHall};
    side.buildings = village.buildModel.buildList;
    side.clanTroops = {{ARCHER, 6, 2}, {FOOT_SOLDIER, 6, 2}, {DRAGON, 1, 1}};
    int guard = 50;
    for (auto& [id, record] : side.buildings) {
        record.bulletCount = 1000;
        if (record.bId != HERO_HALL) continue;
        // The number is raised before use, so the first hero hall met gets hero 51 and the next
        // one 52. The build_idx below ties each hero to his hall.
        p_battle_hero hero = heroOf(++guard, 3 * townHall);
        hero.build_idx = id;
        side.heroes[hero.hero_id] = hero;
    }
    return side;
}

BattleRecord attackerOf(int townHall) {
    // Town halls up to 5 give level 1, 6 to 8 give level 2, and from 9 on it stays at 3.
    const int level = std::clamp(townHall / 3, 1, 3);
    BattleRecord side{.role_id = 1, .role_name = "远征军", .trophies = 240 * townHall, .house_level = townHall};
    side.clan = {.clan_id = 1, .clan_name = "天下第一联盟", .clan_flag = 3};
    for (int type = FOOT_SOLDIER; type <= IRON_KNIGHT; ++type)
        side.troops.push_back({type, type <= ARCHER ? 56 : type <= WALL_BREAKER ? 12 : 4, level});
    for (const int type : {SWOOPER, WALL_JUMPER, STONE_GUARD, SPLITTER, SUMMONER, TOWER_HUNTER})
        side.troops.push_back({type, 4, level});
    for (int spell = firstSpell; spell < firstSpell + 5; ++spell) side.spells.push_back({spell, 1, 1});
    side.clanTroops = {{GIANT, 3, 1}};
    for (int type = 50; type <= 58; ++type) side.heroes[type] = heroOf(type, 3 * townHall);
    return side;
}

// Open ground all along the map's two left edges.
std::vector<MapPoint> landings(const Battle& battle) {
    std::vector<MapPoint> cells;
    // As 7 and 50 share no factor, the 50 steps reach each offset from 2 to 51 once, but
    // scattered: 2, 9, 16 and so on. Units sent one after the other thus land apart.
    for (int step = 0; step < 50; ++step) {
        const int along = 2 + step * 7 % 50;
        for (const MapPoint cell : {MapPoint{along, fineGridWidth}, MapPoint{1, fineGridWidth - along}})
            if (battle.army().isOpenGround(cell)) cells.push_back(cell);
    }
    return cells;
}

void sendArmy(Battle& battle, const BattleRecord& army) {
    const std::vector<MapPoint> cells = landings(battle);
    // Must come before next(), which takes a remainder by the number of cells.
    if (cells.empty()) return;
    auto next = [&cells, number = std::size_t{0}]() mutable { return cells[number++ % cells.size()]; };
    for (const auto& [id, hero] : army.heroes) battle.add({PlaceHero{.hero = id, .cell = next()}});
    battle.add({PlaceClanTroops{next()}});
    // Goes from the back of the list, so the types that attackerOf() adds last land before the
    // crowds of foot soldiers.
    for (auto troop = army.troops.rbegin(); troop != army.troops.rend(); ++troop)
        for (int i = 0; i < troop->num; ++i) battle.add({PlaceTroop{.type = troop->type, .cell = next()}});
}

// Casts a spell on one of the attackers, or ahead of him if it hurts.
void cast(Battle& battle, int spell) {
    const auto& attackers = battle.field().soldierList;
    if (attackers.empty()) return;
    const SoldierBase& unit = *attackers[static_cast<std::size_t>(spell) * 7 % attackers.size()];
    const bool hurts = spell == firstSpell || spell == firstSpell + 4;
    battle.add({CastSpell{.type = spell, .point = hurts ? unit.position + Offset{220, 0} : unit.position}});
}

void run(Battle& battle, int seconds) {
    for (int step = 0; step < seconds * stepsASecond; ++step) battle.step();
}

}  // namespace

ReplayData sampleFight(int townHallLevel) {
    Battle battle({.attacker = attackerOf(townHallLevel), .defender = defenderOf(townHallLevel), .seed = seed});
    const BattleSetup& setup = battle.setup();
    sendArmy(battle, setup.attacker);
    run(battle, 9);
    for (const auto& [id, hero] : setup.attacker.heroes) battle.add({PlayHeroSkill{id}});
    for (const p_troop_info& spell : setup.attacker.spells) {
        run(battle, 1);
        cast(battle, spell.type);
    }
    battle.runToEnd();
    return {.attacker = setup.attacker,
            .defender = setup.defender,
            .op_data = textOf(battle.log()),
            .duration = battle.duration(),
            .rand_seed = seed};
}
