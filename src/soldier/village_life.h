#pragma once

#include <functional>

#include "player/events.h"
#include "soldier/builders.h"
#include "soldier/camp_troops.h"
#include "soldier/guard_heroes.h"
#include "soldier/villagers.h"

// Everybody who lives in a village. It follows the account by itself; the scene gives it time and events:
//     life.emplace(art, random, player, VillageGround::Points{...}, true);
//     life->follow(event);      // of this player
//     life->mainTick(seconds);  // each frame
class VillageLife {
public:
    VillageLife(MapArt& art, Random& random, const Player& player, VillageGround::Points points, bool own);

    void mainTick(double seconds, bool mayTalk = true);
    void follow(const Event& event);
    void removeAllVillagers() { villagers_.removeAllVillagers(); }  // a fight begins

    std::function<void()> struck;                              // a builder's hammer
    std::function<void(int building, int facing)> playGuaAni;  // a defence looks around
    std::function<void(int building)>& noBuilder() { return builders_.noBuilder; }

private:
    void lookAround();
    void walkCycle();
    void turnWeapon();

    VillageGround ground_;
    const bool own_;
    CampTroops troops_;
    Builders builders_;
    Villagers villagers_;
    GuardHeroes heroes_;
    double soldierTick_ = 0;
    bool stale_ = true;  // something in the account has changed
};
