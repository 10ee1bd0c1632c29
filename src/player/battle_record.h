#pragma once

#include "messages/fight.h"
#include "player/army/army.h"
#include "player/building/building.h"

// One side of a battle, as battles and recordings take it.
struct BattleRecord {
    std::int64_t role_id = 0;  // 0: nobody attacks
    std::string role_name;
    p_clan_brief clan;
    int trophies = 0, house_level = 0;
    Troops troops, spells;
    std::vector<p_troop_info> clanTroops;  // released in this order
    std::vector<p_troop_info> stationTroops;
    BuildList buildings;  // traps, too
    std::map<std::int64_t, p_battle_hero> heroes;
    std::vector<p_tombstone> tombstones;
};

BattleRecord x_cf_decode_p_role_battle_info(const p_role_battle_info& side);
