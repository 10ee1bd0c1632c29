#pragma once

#include "battle/building/build_class.h"

// A trap lies hidden until somebody it can hit comes near, and goes off once.
class Build_Bomb : public Build_Class {
public:
    using Build_Class::Build_Class;

protected:
    void countTheTime(double dt) override;
    void targetLoseLife(SoldierBase& unit, double damage) override;
    virtual void startAttack_Bomb();
};

class Build_Bomb_TH : public Build_Bomb {  // flings away whom it kills; the strong stay where they are
public:
    using Build_Bomb::Build_Bomb;

protected:
    void targetLoseLife(SoldierBase& unit, double damage) override;
};

class Build_Bomb_KZZD : public Build_Bomb {  // air bomb: flies to the unit that woke it, then bursts
public:
    Build_Bomb_KZZD(BattleField& field, const BuildRecord& record, const BuildRow& row);
    void tick(double dt) override;
    Offset getPosition() const override { return at_; }
    Offset lastPosition() const override { return lastAt_; }
    void hash(StateHash& hash) const override;

protected:
    void findTarget() override;
    void startAttack_Bomb() override;
    virtual double touch() const { return attack.attackRange / 4; }  // near enough, in pixels

private:
    void fly(double dt);

    Offset at_, lastAt_, aim_;
    bool isMoving_ = false;
};

class Build_Bomb_SKDL : public Build_Bomb_KZZD {  // homing mine: hurts only the unit that woke it
public:
    using Build_Bomb_KZZD::Build_Bomb_KZZD;

protected:
    void startAttack_Bomb() override;
    double touch() const override { return 5; }
};
