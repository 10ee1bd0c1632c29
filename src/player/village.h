#pragma once

#include "common/missing.h"
#include "common/speedup_price.h"
#include "hero/hero.h"
#include "hero/items.h"
#include "player/army/army.h"
#include "player/army/research.h"
#include "player/building/boosts.h"
#include "player/building/building.h"

// What an account owns in its village. The client's player and the server's account are both built on it, and
// everything that changes it is a function that both call: the client to show it at once, the server to decide.
struct Village {
    std::int64_t serverTick = 0;       // server time in seconds
    int gold = 0, water = 0, oil = 0;  // the sum of what lies in the town hall and the storages
    int gem = 0;
    GoodsMgr items;
    HeroDataMgr heroes;
    EquipMgr equips;
    OpenActivities activeOpenState;

    Build_Model buildModel;
    Boosts accelerateTimerList;
    LabMgr labMgr;
    ArmyCampMgr armyCampMgr;
    BarrackMgr barrackMgr;
    SpellFactory spellFactory;

    std::int64_t milliseconds() const { return serverTick * 1000; }
};

int held(const Village& village, int resource);
bool isPurseFull(const Village& village, int resource);
Missing checkResourseEnough(const Village& village, Cost cost);
void costResourse(Village& village, Cost cost);   // gems too
Missing spend(Village& village, Cost price);      // pays, or says what is missing
void allocResourse(Village& village, Cost gain);  // what the storages can't hold is lost
void resetPlayerResourse(Village& village);
