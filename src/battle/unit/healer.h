#pragma once

#include "battle/unit/soldier_base.h"

// Heals the ground units of its own side. It flies straight to the unit that it cares for, without a search for a way.
class Soldier8 : public SoldierBase {
public:
    using SoldierBase::SoldierBase;
    void start() override;
    void tick(double dt) override;
    void addBuff(Buff) override {}  // no spell but healing works on it
    void hash(StateHash& hash) const override;

protected:
    void startAttack() override;
    void arrived() override { start(); }
    void actAniEnd() override;
    void attackRangeFun(BattleTarget& target, Offset aim) override;

private:
    const std::vector<SoldierBase*>& ownSide() const;
    SoldierBase* getTargetSoldierForAngel() const;
    double reach() const { return configData.attack_range / 10.0 * 2 * soldierRangeRate; }
    void heal(double dt);

    SoldierBase* patient_ = nullptr;
    Offset centre_;  // of the area that its shot under way will heal
};
