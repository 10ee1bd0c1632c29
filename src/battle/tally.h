#pragma once

#include <map>
#include <vector>

#include "messages/fight.h"

class Build_Class;
class SoldierBase;
class BattleField;

// What a fight has cost, as the server wants to know it.
struct Tally {
    std::map<int, p_troop_info> lostCampList;   // fallen clan troops of the defender, by type and level
    std::map<int, p_troop_info> lostSlaveList;  // fallen stationed troops
    std::map<int, int> desList;                 // fallen buildings of the kinds that missions count
    std::vector<p_tombstone> tombList;          // of the attacker's troops
    std::size_t reportedTombs = 0;

    void countLoss(BattleField& field, const SoldierBase& unit);
    void countFallen(const Build_Class& building);
    std::vector<p_tombstone> countTomb();  // those since the last time
};

// The life that is left, in percent, of each building that holds resources.
std::vector<p_building_damage> countBuildBroke(const BattleField& field);
