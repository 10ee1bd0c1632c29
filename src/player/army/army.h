#pragma once

#include <map>
#include <vector>

#include "messages/common.h"
#include "player/army/production_queue.h"

struct Village;

// The army of an account and the buildings that make and house it: barracks, camps, spell factory.

using Troops = std::vector<p_troop_info>;  // one entry for each type, ascending

struct Barrack {
    int serverID = 0;
    ProductionQueue troopQueue;
};

struct BarrackMgr {
    std::map<int, Barrack> barrackList;  // by server index
    Barrack* getBarrack(int serverId);
    const Barrack* getBarrack(int serverId) const { return const_cast<BarrackMgr*>(this)->getBarrack(serverId); }
};

struct ArmyCampMgr {
    Troops troopList;                    // the whole army
    std::map<int, Troops> armyCampList;  // who stands at which camp; only the client keeps it, to show them
};

struct SpellFactory {
    ProductionQueue spellCreatingList;
    Troops spellCompletedList;  // ready to be cast
};

// Of a barracks or the spell factory; null for any other building.
ProductionQueue* queueOf(Village& village, int building);
const ProductionQueue* queueOf(const Village& village, int building);

int numOf(const Troops& troops, int type);
void addTroops(Troops& troops, int type, int count, int level);
int takeTroops(Troops& troops, int type, int count);  // returns how many were taken

int housingOf(const Village& village, int type);  // of one unit
int housingOf(const Village& village, const Troops& troops);
int campCapacity(const Village& village, int serverId);  // 0 while the camp is under construction
int getTotalTroopCapacity(const Village& village);
int getCurTroopCapacity(const Village& village);
