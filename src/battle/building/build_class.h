#pragma once

#include <memory>
#include <vector>

#include "battle/battle_target.h"
#include "battle/loot.h"
#include "common/game_types.h"
#include "common/grid.h"
#include "config/tables.h"

class SoldierBase;
class StateHash;
struct BuildRecord;

constexpr double buildRangeRate = 38;  // pixels a cell

// How a defence or trap attacks; a building without these figures never does.
struct AttackStats {
    double ack = 0;
    double attackSpeed = 0;  // seconds from one attack to the next; of a trap, from its trigger to its blast
    double strikeTime = 0;   // until the shot leaves
    double effectTime = 0;
    double attackRange = 0;  // of its splash
    double moveSpeed = 0, weaponSpeed = 0;
    int attackType = 0;  // hits 1 ground, 2 air, 3 both
};
AttackStats attackStatsOf(const SoldierRow& row);

struct BuildShot {
    int id = 0;
    SoldierBase* target = nullptr;
    Offset from, pos;   // where it has left; where it flies to
    Offset at, lastAt;  // of shots that follow their target: now and a step ago
    Offset sPos;        // where the target stood when it left
    double damage = 0;
    double left = 0, flight = 0;  // seconds; of shots that follow nobody
};

// A building in a fight. Only defences and traps attack. Kinds that differ in more than their
// figures override the steps of an attack (defence_kinds.h).
class Build_Class : public BattleTarget {
public:
    enum State { Searching, Attacking, Destroyed };

    Build_Class(BattleField& field, const BuildRecord& record, const BuildRow& row);

    Fighter name() const override { return {Fighter::Building, serverId}; }
    Offset getPosition() const override { return footOf_; }
    Offset getBuildCenterPos() const { return centre_; }
    void loseLife(double damage) override;
    void freeze(double seconds);
    bool isFrozen() const { return frozenTime > 0; }
    bool isSpent() const;                                    // sprung or ruined before the fight began
    virtual Offset lastPosition() const { return footOf_; }  // a step ago; only flying traps move
    void showBuildForInvisible();
    void addBuildAttr(const HeroCommandRow& command);  // adds what a hero gives to the buildings that he leads
    bool isInTheWay() const { return lives() && !hidden && buildData.Type < TRAP_CATEGORY; }
    bool isCategory(int category) const { return buildData.Type == category; }
    bool counts() const { return buildData.Type < WALL_CATEGORY; }  // towards the destruction of the village

    void step(double dt);
    virtual void startFighting() { tickTimer = 0; }
    virtual void reportAtEnd() {}
    virtual void hash(StateHash& hash) const;

    const BuildRow& buildData;
    const int serverId, buildId, lev;
    const MapPoint anchor;
    std::vector<MapPoint> rangePosList;  // path cells that it blocks

    State battleState = Searching;
    bool hidden = false;
    int aniType = 0;  // its facing
    int bulletCount = 0;
    Loot lastResourse;  // what can still be taken from it
    SoldierBase* targetSoldier = nullptr;
    std::vector<BuildShot> attackDataList;  // in flight

protected:
    virtual void tick(double dt);
    virtual void findTarget();
    virtual void countTheTime(double dt);
    virtual void startAttack();
    virtual void getAttackWeapon();       // the shot leaves
    virtual void weaponMoved(double dt);  // all that is in flight
    virtual void attackEnd(const BuildShot& shot);
    virtual void targetLoseLife(SoldierBase& unit, double damage);

    bool countDistance(double distance) const;
    bool fights() const;
    bool hits(const SoldierBase& unit) const;
    void loseLifeByRange(Offset point);
    void bindAttackData(int band);
    void launch(double damage);
    void flyTimed(double dt);

    AttackStats attack;
    double attackingTime = 0, frozenTime = 0;
    double launchIn = 0;  // seconds until the shot leaves; 0: none is being prepared
    int tickTimer = 0;
    double leastRange = 0, greatestRange = 0, inVisibleValue = 0;

private:
    const Offset footOf_, centre_;
    const bool isBroke_;
};

// Makes the kind of building that attacks as this type does.
std::unique_ptr<Build_Class> buildCreateFun(BattleField& field, const BuildRecord& record, const BuildRow& row);
