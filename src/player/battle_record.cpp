/*
 * Turns one side of a battle, as the message describes it, into the record that battles take.
 * Plain fields and lists are carried over as they are, the mixed troop list is split into troops
 * and spells, and buildings and heroes are keyed for lookup.
 */
#include "player/battle_record.h"

#include "core/log.h"

BattleRecord x_cf_decode_p_role_battle_info(const p_role_battle_info& side) {
    BattleRecord record{.role_id = side.role_id,
                        .role_name = side.role_name,
                        .clan = {side.clan_id, side.clan_name, side.clan_flag},
                        .trophies = side.trophies,
                        .house_level = side.house_level,
                        .clanTroops = side.clan_troop_lst,
                        .stationTroops = side.station_troops,
                        .tombstones = side.tombstone_lst};
    for (const auto& troop : side.troop_lst) {
        if (isTroop(troop.type) || isSpell(troop.type))
            addTroops(isTroop(troop.type) ? record.troops : record.spells, troop.type, troop.num, troop.level);
        else
            devLog("left out of a fight: type {} is neither troop nor spell", troop.type);
    }
    // Keyed by index, so a later building with the same index replaces the earlier one.
    for (const auto& building : side.buildings)
        record.buildings[building.index] = x_cf_decode_p_building_info(building);
    for (const auto& hero : side.hero_lst) record.heroes[hero.hero_id] = hero;
    return record;
}
