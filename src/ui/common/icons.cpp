/*
 * Maps ids from the game's data to picture paths. Most are looked up in the design tables, where a
 * missing row gives an empty string.
 */
#include "ui/common/icons.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/constants_files.h"
#include "common/game_types.h"
#include "common/level_row.h"
#include "config/tables.h"

std::string getBuildingIcon(int type, int level) {
    // Level 0 has the picture of level 1.
    const BuildRow* row = g_CSVHashConfig.build.find(levelRow(type, std::max(level, 1)));
    return row ? "res/ui/newui/" + row->Icon : "";
}

std::string getSoldierIcon(int rowId) {
    const SoldierRow* row = g_CSVHashConfig.soldier.find(rowId);
    return row ? "res/ui/newui/" + row->Icon : "";
}

// Computed from the id without a table: firstSpell gives number 1, the next id 2.
std::string getMagicIcon(int spellId) { return fmt::format("res/magic/magic_icon_{}.png", spellId - firstSpell + 1); }

std::string getUnitIcon(int type, int level) {
    return isSpell(type) ? getMagicIcon(type) : getSoldierIcon(levelRow(type, level));
}

std::string getClanFlagIcon(int flag) {
    const ClanFlagRow* row = g_CSVHashConfig.clanflag.find(flag);
    return row ? row->path : "";
}

std::string getMonsterIcon(int monsterId) {
    const auto* row = g_CSVHashConfig.monster.find(monsterId);
    return row ? row->icon : "";
}

std::string getResourceIcon(int resource) {
    // The range check guards the array index; the array must follow the order of the resource
    // numbers, beginning with GOLD.
    return resource >= GOLD && resource <= GEM ? jq_config_resourse_png[resource - GOLD] : "";
}
