#pragma once

#include <map>
#include <vector>

#include "messages/common.h"
#include "player/army/production_queue.h"

struct Village;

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
    std::map<int, Troops> armyCampList;  // who stands at which camp; only for show, so only the client keeps it
};

struct SpellFactory {
    ProductionQueue spellCreatingList;
    Troops spellCompletedList;  // ready to be cast
};

int numOf(const Troops& troops, int type);
void addTroops(Troops& troops, int type, int count, int level);
int takeTroops(Troops& troops, int type, int count);  // how many there were

int housingOf(const Village& village, int type);  // of one unit
int housingOf(const Village& village, const Troops& troops);
int campCapacity(const Village& village, int serverId);  // 0 while the camp is built
int getTotalTroopCapacity(const Village& village);
int getCurTroopCapacity(const Village& village);
