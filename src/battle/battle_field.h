#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "battle/battle_effect.h"
#include "battle/battle_event.h"
#include "battle/battle_setup.h"
#include "battle/order/operation.h"
#include "battle/order/spread_places.h"
#include "battle/unit/leadership.h"
#include "battle/unit/unit_types.h"
#include "pather/battle_map.h"
#include "pather/pather.h"

class Build_Class;
class SoldierBase;
class StateHash;
struct SoldierShot;

// Who fights and where, and what they leave for the next step to do. All of them stay in memory to the end of the
// fight: a pointer from one to another never dangles, dead is a state.
class BattleField {
public:
    explicit BattleField(const BattleSetup& setup);
    ~BattleField();

    const BattleSetup setup;
    std::map<int, std::unique_ptr<Build_Class>> buildItemList;  // by server index
    std::vector<SoldierBase*> soldierList, campSoldierList;     // attackers and defenders on the field, by creation
    const std::vector<SoldierBase*>& enemiesOf(int camp) const {
        return camp == ATTACKERS ? campSoldierList : soldierList;
    }
    const std::vector<SoldierBase*>& friendsOf(int camp) const {
        return camp == ATTACKERS ? soldierList : campSoldierList;
    }
    std::map<std::int64_t, SoldierBase*> defaneHeroList;  // the village's heroes by id
    SoldierBase* unit(int number) const;

    // Null for a unit type without figures.
    SoldierBase* addSoldierByXY(MapPoint cell, int type, int camp, int level);
    SoldierBase* addSoldier(Offset point, int type, int camp, int level);  // beside those that have just come there
    Build_Class* checkFirstTargetBuild(MapPoint pathCell) const;           // standing and shown
    bool isWall(MapPoint pathCell) const;
    bool lifeSoldierCount() const;  // any attacker alive?

    std::vector<MapPoint> wayBetween(MapPoint from, MapPoint to);      // from the next cell on
    const std::vector<p_troop_info>& garrisonOf(int buildType) const;  // only conquests meet stationed troops

    void changeBattleMapData(const Build_Class& building);  // after it has fallen or shown itself
    void changeViewSoldierData(MapPoint from, MapPoint to, int camp, bool flying);  // {} for nowhere
    void resetPatherByTick(SoldierBase& unit);
    int getRandom(int low, int high);
    int nextId() { return ++ids_; }  // for a shot or a spell
    void say(BattleEvent event) { events.push_back(event); }
    void buildLoseLife(const Build_Class& building, const Loot& loot);
    void report(Deed deed);  // of the fight itself; takes its place among the player's operations

    void hash(StateHash& hash) const;

    BattleMap battlePatherData;
    std::vector<SoldierShot> shots;                      // of units; a building keeps its own
    std::vector<std::unique_ptr<BattleEffect>> effects;  // by the order in which they began
    std::vector<BattleEvent> events;
    Loot getResourseList;  // taken so far

    // Left for the next step
    std::vector<Deed> reports;
    std::vector<Build_Class*> buildShowList, buildDeadList;
    std::vector<SoldierBase*> waitAddSoldier, soldierPatherList;

private:
    void addBuilding(const BuildRecord& record);
    void stationHeroes();

    const Leadership soldierAttrList_, buildAttrList_;
    std::vector<std::unique_ptr<SoldierBase>> units_;
    std::vector<Build_Class*> tinyMapBuildList_;  // by path cell
    Pather pather_{{}, {fineGridWidth, fineGridWidth}};
    SpreadPlaces ownPlaces_;
    std::uint64_t draws_ = 0;
    int ids_ = 0;
};
