#include "soldier/unit_rows.h"

#include "common/constants_battle.h"
#include "common/level_row.h"
#include "config/tables.h"
#include "core/log.h"

const SoldierRow* soldierRow(int type, int level) {
    const SoldierRow* row = g_CSVHashConfig.soldier.find(levelRow(type, level));
    return row ? row : g_CSVHashConfig.soldier.find(type * 1000 + 1);
}

bool isUnit(int type, int level) {
    if (soldierRow(type, level)) return true;
    devLog("no soldier {} of level {}: neither row {} nor {}", type, level, levelRow(type, level), type * 1000 + 1);
    return false;
}

std::string unitFigure(int type, int level) {
    if (const auto* row = g_CSVHashConfig.soldierAction.find(levelRow(type, level))) return row->ExportJson;
    const auto* hero = g_CSVHashConfig.hero.find(type);
    return hero ? hero->ExportJson : "";
}

double walkingSpeed(int type, int level) {
    constexpr int usual = 12;
    const SoldierRow* row = soldierRow(type, level);
    return jq_config_soldier_move_speed * (row && row->move_speed > 0 ? row->move_speed : usual);
}

bool flies(int type, int level) {
    const SoldierRow* row = soldierRow(type, level);
    return row && row->type == 2;
}
