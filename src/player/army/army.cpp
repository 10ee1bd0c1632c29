/*
 * Keeps the arithmetic on troop lists and housing space, and the lookup of a building's production
 * queue. addTroops and takeTroops keep a list at one entry for each type, in ascending order and
 * without empty entries. Housing space is the common measure: camp rows supply it and soldier rows
 * use it up, so capacity and occupation can be compared directly.
 */
#include "player/army/army.h"

#include <algorithm>
#include <ranges>

#include "common/sane.h"
#include "player/building/storage_rules.h"
#include "player/village.h"

Barrack* BarrackMgr::getBarrack(int serverId) {
    const auto found = barrackList.find(serverId);
    return found == barrackList.end() ? nullptr : &found->second;
}

ProductionQueue* queueOf(Village& village, int building) {
    const BuildRecord* record = village.buildModel.find(building);
    if (record && record->bId == SPELL_FACTORY) return &village.spellFactory.spellCreatingList;
    Barrack* barrack = village.barrackMgr.getBarrack(building);
    return barrack ? &barrack->troopQueue : nullptr;
}

const ProductionQueue* queueOf(const Village& village, int building) {
    return queueOf(const_cast<Village&>(village), building);
}

int numOf(const Troops& troops, int type) {
    const auto entry = std::ranges::find(troops, type, &p_troop_info::type);
    return entry == troops.end() ? 0 : entry->num;
}

void addTroops(Troops& troops, int type, int count, int level) {
    if (count <= 0) return;
    // The place found is also the place to insert, so the list must already be ascending by type.
    // An entry that exists keeps its level; `level` counts for a new one alone.
    const auto entry = std::ranges::lower_bound(troops, type, {}, &p_troop_info::type);
    if (entry != troops.end() && entry->type == type)
        entry->num = saneCount(std::int64_t{entry->num} + count);
    else
        troops.insert(entry, {type, saneCount(count), level});
}

int takeTroops(Troops& troops, int type, int count) {
    const auto entry = std::ranges::find(troops, type, &p_troop_info::type);
    if (entry == troops.end() || count <= 0) return 0;
    // Taking 5 from an entry of 3 takes 3 and removes the entry.
    const int taken = std::min(count, entry->num);
    entry->num -= taken;
    if (entry->num == 0) troops.erase(entry);
    return taken;
}

int housingOf(const Village& village, int type) {
    const SoldierRow* row = getSoldierInfo(village.labMgr, type);
    return row ? row->housing_space : 0;
}

int housingOf(const Village& village, const Troops& troops) {
    int housing = 0;
    for (const auto& troop : troops) housing += housingOf(village, troop.type) * saneCount(troop.num);
    return housing;
}

int campCapacity(const Village& village, int serverId) {
    const BuildRecord* camp = village.buildModel.find(serverId);
    // An unknown index, another kind of building or a camp at level 0 yields 0, so
    // getTotalTroopCapacity can ask about every building.
    const BuildRow* row = camp && camp->bId == ARMY_CAMP && camp->lev > 0 ? camp->configData() : nullptr;
    return row ? functionValue(*row, TroopHousing) : 0;
}

int getTotalTroopCapacity(const Village& village) {
    int capacity = 0;
    for (const int id : std::views::keys(village.buildModel.buildList)) capacity += campCapacity(village, id);
    return capacity;
}

int getCurTroopCapacity(const Village& village) { return housingOf(village, village.armyCampMgr.troopList); }
