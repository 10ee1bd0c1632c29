#pragma once

#include <map>
#include <set>

#include "player/events.h"
#include "soldier/person.h"

// The army, standing and strolling around its camps. New troops walk in, donated ones walk off.
class CampTroops {
public:
    explicit CampTroops(VillageGround& ground);

    void appendMapSoldier(const SoldiersArrive& arrival);
    void removeMapSoldier(const SoldiersLeave& departure);
    void soldierLevelChange(int type, int level);
    void moved(const std::set<int>& buildings);  // camps: their troops follow
    void walkSome(int count);                    // of each camp
    void step(double seconds);

private:
    Person& add(int camp, int type, int level);
    void sendToCastle(const SoldiersArrive& arrival);
    void strollAgain();

    VillageGround& ground_;
    std::map<int, People> mapSoldierList_;  // by camp
    People removeSoldierList_;              // on their way off the map or into the clan castle
    std::set<int> resettled_;               // camps whose troops shall stroll there, a few in each frame
};
