#pragma once

#include "battle/unit/soldier_base.h"

// Troops that do more than their figures say.

class Soldier3 : public SoldierBase {  // robs: twice the damage to what holds resources
public:
    using SoldierBase::SoldierBase;

protected:
    void targetLoseLife(BattleTarget& target) override;
};

class Soldier5 : public SoldierBase {  // blows itself up, best at a wall
public:
    using SoldierBase::SoldierBase;

protected:
    void startAttack() override;
    void actTo(Offset point) override;
    void targetLoseLife(BattleTarget& target) override;
    void attackRangeFun(BattleTarget& target, Offset aim) override;
};

class Soldier6 : public SoldierBase {  // lets its bomb fall right under it
public:
    using SoldierBase::SoldierBase;

protected:
    void actAniEnd() override;
};

class Soldier12 : public SoldierBase {  // jumps over every wall
public:
    Soldier12(BattleField& field, int number, int type, int level, int camp, const SoldierRow& row);
    void addBuff(Buff buff) override;
};

class Soldier16 : public SoldierBase {  // calls others to its side
public:
    using SoldierBase::SoldierBase;
    void tick(double dt) override;
    void hash(StateHash& hash) const override;

protected:
    void actAniEnd() override;

private:
    double skillTime_ = 0;
    std::vector<const SoldierBase*> summoned_;
};
