/*
 * Lists, for a village and the parts it is made of, which members are saved and under which names.
 * Each overload of eachField calls `field` once per member with a name and the member itself; it
 * doesn't descend into parts such as a barrack's queue, which have overloads of their own. The
 * names belong to the saved form: a changed one no longer matches what was saved under the old.
 */
#pragma once

#include "player/village.h"

// What is saved of a village. Sums that follow from the buildings are left out.

void eachField(const Boost& boost, auto&& field) {
    field("serverId", boost.serverId);
    field("lastTime", boost.lastTime);
    field("value", boost.value);
    field("startTime", boost.startTime);
}
void eachField(const BuildRecord& record, auto&& field) {
    field("serverId", record.serverId);
    field("bId", record.bId);
    field("pos", record.pos);
    field("lev", record.lev);
    field("upgradeTime", record.upgradeTime);
    field("removeTime", record.removeTime);
    field("gold", record.gold);
    field("water", record.water);
    field("oil", record.oil);
    field("unstocked", record.unstocked);
    field("state", record.state);
    field("bulletCount", record.bulletCount);
}
void eachField(const ProductionQueue& queue, auto&& field) {
    field("startTime", queue.startTime);
    field("entries", queue.entries);
}
void eachField(const Barrack& barrack, auto&& field) {
    field("serverID", barrack.serverID);
    field("troopQueue", barrack.troopQueue);
}
// Flattens the village: "buildings" and "technologies" stand side by side though they live in
// different managers, so a member can move between these without a change to the saved form.
void eachField(const Village& village, auto&& field) {
    field("serverTick", village.serverTick);
    field("gem", village.gem);
    field("items", village.items);
    field("heroes", village.heroes);
    field("equips", village.equips);
    field("buildings", village.buildModel.buildList);
    field("tombstones", village.buildModel.tombList);
    field("nextBuildServerId", village.buildModel.nextBuildServerId);
    field("boosts", village.accelerateTimerList);
    field("technologies", village.labMgr.technologyList);
    field("researched", village.labMgr.upgradeType);
    field("researchStart", village.labMgr.startTime);
    field("researchEnd", village.labMgr.endTime);
    field("troops", village.armyCampMgr.troopList);
    field("barracks", village.barrackMgr.barrackList);
    field("brewing", village.spellFactory.spellCreatingList);
    field("spells", village.spellFactory.spellCompletedList);
}
