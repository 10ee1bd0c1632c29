#pragma once

#include <memory>
#include <string_view>

#include "battle/battle_event.h"
#include "soldier/unit_view.h"

class FightEffects;
class SoldierBase;

float bodyHeight(int unitType);  // of its middle above the ground: shots leave and hit it there

// Functions of their own, as a shot may land after the unit that fired it has gone.
void showLanding(FightEffects& effects, const SoldierBase& shooter, Vec2 at);
void showSkillBeat(FightEffects& effects, const SoldierBase& hero, Vec2 at);

// A soldier or hero of a fight as it is seen and heard: it follows its `SoldierBase`, and is told what happens to it.
class FightingUnit {
public:
    FightingUnit(FightEffects& effects, const SoldierBase& unit);
    ~FightingUnit();

    void draw(float between, double seconds);  // each frame; `between` the last two steps, 0 to 1
    bool isGone() const;

    void arrive();
    void strike(const Struck& blow);
    void hit();
    void healed();
    void die(bool isFlung);
    void beginSkill();
    void endSkill();
    void standStill();  // the fight is over

private:
    void place(float between);
    void animate();
    void play(std::string_view movement, int facing, bool again = false);
    void showTint();
    void showLife();

    FightEffects& effects_;
    const SoldierBase& unit_;
    UnitView view_;
    Vec2 feet_;
    const float body_;
    std::string_view movement_;
    int facing_ = 6;
    std::shared_ptr<Figure> aura_, boost_, healing_;  // they go where it goes
    double time_ = 0, hitAt_, healedAt_;              // seconds since it came
    double blowLandsIn_ = 0;
    Vec2 blowAt_;
    bool isFlung_ = false, isStiff_ = false, rests_ = false;
};
