/*
 * Makes one well-advanced account in steps that build on each other: furnish comes first, and only
 * then is its village grown and filled.
 */
#pragma once

#include "devtools/grown_village.h"
#include "player/army/research.h"
#include "server/store/account_json.h"
#include "server/village/start_village.h"

// A player who has come far: every building, full stores, all kinds of troops and spells.
inline Account fullAccount() {
    Account account{.id = 1000, .account = "full", .name = "夜雨声烦", .level = 60, .exp = 1, .trophy = 2600};
    // A fixed time, so that the account doesn't depend on the day of the test.
    furnish(account, 1'700'000'000);
    Village& village = account.village;
    growVillage(village);
    for (p_technology& technology : village.labMgr.technologyList) technology.level = 3;
    // Five of each kind of troop and, below, one of each spell, at the level 3 that research has
    // just been set to.
    for (const int type : researchable(BARRACK)) addTroops(village.armyCampMgr.troopList, type, 5, 3);
    for (const int type : researchable(SPELL_FACTORY)) addTroops(village.spellFactory.spellCompletedList, type, 1, 3);
    account.clan_troop = {{.type = 1, .num = 8, .level = 2}, {.type = 3, .num = 4, .level = 3}};
    return account;
}
