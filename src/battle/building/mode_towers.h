#pragma once

#include <array>

#include "battle/building/build_class.h"

// Towers with two ways to attack, and with ammunition. They reserve what a shot will take from its target, so that
// nobody wastes one on a unit that is as good as dead.
class ModeTower : public Build_Class {
public:
    ModeTower(BattleField& field, const BuildRecord& record, const BuildRow& row);
    void reportAtEnd() override;

    const int weaponType;  // 1 or 2

protected:
    bool shootAtTarget(double damage);
};

class Build_XLN : public ModeTower {  // crossbow tower: hits all, or the ground from farther away
public:
    using ModeTower::ModeTower;

protected:
    void getAttackWeapon() override { shootAtTarget(attack.ack); }
};

class Build_DYZT : public ModeTower {  // fire tower: five flames, or one that grows
public:
    using ModeTower::ModeTower;
    void tick(double dt) override;
    void hash(StateHash& hash) const override;
    int ackLev() const;  // how far the single flame has grown, 1 to 3

protected:
    void findTarget() override;
    void countTheTime(double dt) override;
    void attackEnd(const BuildShot& shot) override;

private:
    bool mayAttack(const SoldierBase& unit) const;
    void attackType_1();  // the volley
    double damage() const;

    std::vector<SoldierBase*> targetList_;
    double ackLevTime_ = 0;  // seconds on the present target
};
