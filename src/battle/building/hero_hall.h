#pragma once

#include "battle/building/build_class.h"

struct p_battle_hero;

// A hero guards the ground around his hall: he goes for attackers that come near, and home when they are gone.
class HeroHall : public Build_Class {
public:
    using Build_Class::Build_Class;
    SoldierBase* station(const p_battle_hero& hero);
    void startFighting() override;
    void tick(double dt) override;
    void hash(StateHash& hash) const override;
    bool guards(const SoldierBase& unit) const;  // whether it is near enough

private:
    void lead();

    SoldierBase* stayHero_ = nullptr;
    MapPoint heroPos_;
    int heroTick_ = 1;
};
