/*
 * Lists which hero's command row applies to each troop or building type; the two public functions
 * differ only in the column of types that they read. The rows stay in the config tables, which
 * must outlive the result.
 */
#include "battle/unit/leadership.h"

#include "common/level_row.h"

namespace {

Leadership led(const std::map<std::int64_t, p_battle_hero>& heroes, std::vector<int> HeroCommandRow::* types) {
    Leadership list;
    for (const auto& [id, hero] : heroes) {
        const HeroRow* row = g_CSVHashConfig.hero.find(hero.hero_typeid);
        const HeroCommandRow* command =
            row ? g_CSVHashConfig.hero_command.find(levelRow(row->hero_type, hero.grade)) : nullptr;
        if (!command) continue;
        // The heroes come by rising id, so a later one overwrites an earlier one.
        for (const int type : command->*types) list[type] = command;
    }
    return list;
}

}  // namespace

Leadership soldierAttrListOf(const std::map<std::int64_t, p_battle_hero>& attackers) {
    return led(attackers, &HeroCommandRow::armytype);
}

Leadership buildAttrListOf(const std::map<std::int64_t, p_battle_hero>& defenders) {
    return led(defenders, &HeroCommandRow::d_armytype);
}
