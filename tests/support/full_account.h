#pragma once

#include <algorithm>

#include "common/level_row.h"
#include "player/building_rules.h"
#include "player/research.h"
#include "player/storage_rules.h"
#include "server/account_json.h"
#include "server/start_village.h"

// A player who has come far: the highest town hall, some of every building at its top level, full stores, all troops.
inline Account fullAccount() {
    Account account{.id = 1000, .account = "full", .name = "夜雨声烦", .level = 60, .exp = 1, .trophy = 2600};
    furnish(account, 1'700'000'000);
    Village& village = account.village;
    Build_Model& model = village.buildModel;
    for (auto& [id, record] : model.buildList)
        if (const BuildRow* top = getMaxLevelConfigByBuildType(record.bId)) record.lev = std::min(top->Level, 10);
    for (const BuildLimitRow& limit : g_CSVConfig.buildlimit) {
        const BuildRow* row = g_CSVHashConfig.build.find(levelRow(limit.id, 1));
        const int wanted = std::min(limit.at(10), 2);
        for (int stands = getBuildCountAndMax(model, limit.id).count; row && stands < wanted; ++stands) {
            BuildRecord record{.serverId = model.nextBuildServerId++, .bId = limit.id, .lev = getMaxLevelConfigByBuildType(limit.id)->Level};
            for (int cell = 1; cell <= gridWidth * gridWidth && record.pos == noCell; ++cell)
                if (fits(model.buildList, *row, cell)) record.pos = cell;
            if (record.pos != noCell) model.buildList[record.serverId] = record;
        }
    }
    for (p_technology& technology : village.labMgr.technologyList) technology.level = 3;
    const Purse room = getAllRam(model.buildList);
    for (const int resource : {GOLD, WATER, OIL}) allocResourse(village, {resource, room[resource - GOLD] * 3 / 4});
    allocResourse(village, {GEM, 50'000});
    for (const int type : researchable(BARRACK)) addTroops(village.armyCampMgr.troopList, type, 5, 3);
    for (const int type : researchable(SPELL_FACTORY)) addTroops(village.spellFactory.spellCompletedList, type, 1, 3);
    account.clan_troop = {{.type = 1, .num = 8, .level = 2}, {.type = 3, .num = 4, .level = 3}};
    return account;
}
