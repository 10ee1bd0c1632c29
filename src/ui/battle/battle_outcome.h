#pragma once

#include <vector>

#include "battle/battle_setup.h"
#include "battle/loot.h"
#include "hero/hero.h"
#include "messages/dungeon.h"
#include "player/building/storage_rules.h"

constexpr bool bringsLoot(BATTLE_TYPE type) { return type <= BATTLE_TYPE::Revenge; }

// How a fight has ended for the player who led it.
struct BattleOutcome {
    BATTLE_TYPE type = BATTLE_TYPE::Raid;
    bool forFriend = false;        // fought to free a friend from his master
    int stars = 0, destroyed = 0;  // percent
    Loot loot;                     // what came of it, as of all gains
    int trophies = 0;              // below 0: lost
    int leagueTrophies = 0;        // all that he has now
    Loot bonus;                    // of his league
    Purse lost{};                  // for want of room in the storages
    Troops used;                   // troops and spells

    // Of an expedition.
    std::vector<Hero> heroes;  // who fought, as they were before they got the experience
    s2c_dungeon_result rewards;
};
