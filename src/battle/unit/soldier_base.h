#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "battle/battle_target.h"
#include "battle/unit/unit_types.h"
#include "common/grid.h"
#include "config/tables.h"

class Build_Class;
class HeroHall;
class StateHash;
struct p_battle_hero;

constexpr double soldierRangeRate = 30;  // pixels a cell

enum class ENUM_SOLDIER_STATE { Idle, Moving, Attacking, DeadShooting, Dying, Jumping, Gone, Casting };
enum ENUM_BUFF_TYPE { RageBuff = 1, FrozenBuff, JumpBuff };

struct Buff {
    int kind = 0;
    double damagePercent = 0, speedAdded = 0;  // rage
    double left = 0;                           // seconds
};

// A unit's walk, flight or hop while it lasts. The next one replaces it.
struct Movement {
    Offset from, to;
    double time = 0, length = 0;  // seconds
    enum Kind { Walk, Hop, Thrown } kind = Walk;
};

// A shot of a unit: it lands on whom it was meant for, whatever has become of its shooter.
struct SoldierShot {
    int id = 0;
    class SoldierBase* shooter = nullptr;
    BattleTarget* target = nullptr;
    Offset from, to;
    double time = 0, length = 0;
};

// A unit in a fight: it looks for a target, walks there, strikes and dies. Kinds that differ in more than their figures
// override some of it (soldier_kinds.h).
class SoldierBase : public BattleTarget {
public:
    using enum ENUM_SOLDIER_STATE;

    SoldierBase(BattleField& field, int number, int type, int level, int camp, const SoldierRow& row);

    Fighter name() const override { return {Fighter::Unit, number}; }
    Offset getPosition() const override { return position; }
    void setSpritePos(Offset point) { position = lastPosition = point; }
    void loseLife(double damage) override { loseLife(damage, false); }
    void loseLife(double damage, bool fling);
    void cutFinalLife(double damage) { finalLife -= damage; }
    void addLife(double life);
    virtual void addBuff(Buff buff);
    bool hasBuff(int kind) const;
    bool isDying() const { return state == DeadShooting || state == Dying || state == Gone; }
    bool isJumping() const { return state == Jumping && movement; }
    bool jumpsWalls() const { return !isAttacker() || hasBuff(JumpBuff); }
    bool flies() const { return soldierType == 2; }
    bool isAtWall() const;
    bool isAttacker() const { return campType == ATTACKERS; }

    virtual void start();  // searches a target and sets off
    void resetPather();    // asks for a new search
    void goHome(MapPoint home);
    virtual void tick(double dt);
    virtual void land(const SoldierShot& shot);
    void addAttr(const HeroCommandRow& command);           // adds what a hero gives to the troops that he leads
    void becomeHero(const p_battle_hero& record);          // takes the hero's own figures
    void boost(double damage, double move, double pause);  // each a factor on the plain figure
    virtual void initSkill() {}
    virtual void playHeroSkill() {}
    virtual void hash(StateHash& hash) const;

    const int number, sId, lev, campType;
    SoldierRow configData;  // its own copy: boosts and heroes' figures go in here
    int soldierType = 1;    // 1 walks, 2 flies
    int garrison = 0;       // type of the building that has sent it out; 0: none
    std::int64_t heroId = 0;
    const HeroHall* hall = nullptr;       // that he guards: it leads him, and he heeds nobody out of its range
    const HeroCommandRow* led = nullptr;  // the bonus from the hero who leads its type; null: none
    bool isHero = false, queued = false, isGohome = false;
    double finalLife = 0;  // at 0 the unit will die by mode towers' shots under way: no building aims at it
    ENUM_SOLDIER_STATE state = Idle;
    MapPoint mapPos;                     // where it counts on the cell map; 0, 0: nowhere yet
    MapPoint attackTarget;               // path cell; 0, 0: none
    std::vector<MapPoint> attackPath;    // still to walk
    Build_Class* targetBuild = nullptr;  // either this or `targetSoldier`
    SoldierBase* targetSoldier = nullptr;
    Offset position, targetPos;
    Offset lastPosition;  // a step ago, for who draws in between
    std::optional<Movement> movement;

protected:
    enum Reach { Strikes = 1, Shoots };

    void initData();
    BattleTarget* getAttackTarget() const;
    virtual void startAttack();
    virtual void actTo(Offset point);
    virtual void actAniEnd();  // the blow lands or the shot leaves
    virtual void targetLoseLife(BattleTarget& target);
    virtual void attackRangeFun(BattleTarget& target, Offset aim);
    void strike(BattleTarget& target, Offset aim);
    virtual void endSkill() {}  // also when it dies
    virtual bool strikesCharged() const { return false; }
    void shoot(BattleTarget& target, Offset at);
    bool canHit(const SoldierBase& unit) const { return !unit.flies() || configData.damage_count >= 2; }
    void enterCell(MapPoint cell);
    void moveTo(Offset point);
    void stop() { movement.reset(); }
    virtual void arrived();
    void move(double dt);
    void endStrike(double dt);

    const Reach attackType;
    double speed = 0, attackValue = 0, attackSpeed = 0, attackingTime = 0;
    double weaponRange = 0, weaponSpeed = 0;
    int actDistance = 0;  // reach in path cells
    double strikeIn = 0;  // seconds until the blow lands or the shot leaves; 0: no strike under way
    std::vector<Buff> buffDataList;

private:
    struct Way {
        std::vector<MapPoint> path;  // from the next cell on
        MapPoint target;
    };
    Way findTarget() const;
    int targetCode() const;
    void stopAtWall();
    void startAttackMove();
    void walkOn();
    void startFlyMove();
    void walkHome();
    bool keepsTargetSoldier();
    SoldierBase* enemyOn(MapPoint cell) const;
    bool heeds(const SoldierBase& enemy) const;
    void jumpOver();
    void attackTick(double dt);
    bool buff_thing(double dt);
    void flingAway();
};

// Makes the kind of unit that fights as this type does; null for a type without figures.
std::unique_ptr<SoldierBase> soldierCreateFun(BattleField& field, int number, int type, int level, int camp);
