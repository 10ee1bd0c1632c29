/*
 * Turns a battle and its operations into the messages for the server. Single operations are sent
 * as text, while the state of the fight is gathered from the battle, its tally and its field. The
 * sync message and the final result start from the same function, so both count stars, damage and
 * losses alike, and the result then adds duration, fallen troops, heroes and loot.
 */
#include "battle/battle_result.h"

#include <algorithm>
#include <cmath>

#include "battle/building/build_class.h"
#include "battle/unit/soldier_base.h"

namespace {

std::vector<p_troop_info> listOf(const std::map<int, p_troop_info>& lost) {
    std::vector<p_troop_info> list;
    for (const auto& [key, troop] : lost) list.push_back(troop);
    return list;
}

p_hero_life lifeOf(std::int64_t id, const SoldierBase& hero) {
    // Life is fractional in the fight but whole in the message. Rounding up keeps a hero with 0.2
    // left at 1, so 0 is told only of a hero who has no life left, and the maximum turns a value
    // below 0 into 0.
    return {.hero_id = id, .hp = static_cast<int>(std::ceil(std::max(0.0, hero.curLife)))};
}

// The fields that the sync message and the result share.
template <class Message>
Message told(Battle& battle, std::int64_t key) {
    Message message;
    message.key = key;
    message.star = battle.battleStar();
    message.damage = battle.battleBroke();
    message.build_damage = countBuildBroke(battle.field());
    message.tombstone = battle.tally.countTomb();
    for (const auto& [type, count] : battle.tally.desList) message.destroy_lst.push_back({.type = type, .num = count});
    return message;
}

}  // namespace

c2s_fight_op fightOp(const Operation& operation, std::optional<std::int64_t> key) {
    return {.op = textOf(operation), .key = key};
}

std::optional<c2s_dungeon_fight_op> dungeonFightOp(const Operation& operation, std::optional<std::int64_t> key) {
    constexpr int fixedTime = 900;
    // Reports and hero skills have no counterpart in an expedition, so the caller gets nothing to
    // send for them.
    if (isReport(operation.deed) || std::holds_alternative<PlayHeroSkill>(operation.deed)) return std::nullopt;
    // The operation's own time is replaced by the fixed one, so the text has the usual form but
    // says nothing about when it happened.
    return c2s_dungeon_fight_op{.op = textOf({operation.deed, fixedTime}), .key = key};
}

c2s_dungeon_fight_result dungeonFightResult(const Battle& battle, std::optional<std::int64_t> key) {
    return {.star = battle.battleStar(), .hero_lst = attackingHeroes(battle), .key = key};
}

c2s_sync_fight_scence synBattleInfo(Battle& battle, std::int64_t key) {
    return told<c2s_sync_fight_scence>(battle, key);
}

c2s_fight_result fightResult(Battle& battle, std::int64_t key) {
    auto result = told<c2s_fight_result>(battle, key);
    const Loot& loot = battle.field().getResourseList;
    result.duration = battle.duration();
    result.defender_clan_troops = listOf(battle.tally.lostCampList);
    result.station_troops = listOf(battle.tally.lostSlaveList);
    result.attck_hero_lst = attackingHeroes(battle);
    result.defence_hero_lst = defendingHeroes(battle);
    result.loot_gold = loot.gold;
    result.loot_water = loot.water;
    result.loot_oil = loot.oil;
    return result;
}

std::vector<p_hero_life> attackingHeroes(const Battle& battle) {
    std::vector<p_hero_life> list;
    // The setup lists every hero the attacker brought. Those without a unit on the field are left
    // out, not told with a life of 0.
    for (const auto& [id, record] : battle.field().setup.attacker.heroes)
        if (const SoldierBase* hero = battle.heroOnField(id)) list.push_back(lifeOf(id, *hero));
    return list;
}

std::vector<p_hero_life> defendingHeroes(const Battle& battle) {
    std::vector<p_hero_life> list;
    for (const auto& [id, hero] : battle.field().defaneHeroList) list.push_back(lifeOf(id, *hero));
    return list;
}
