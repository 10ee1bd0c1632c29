#pragma once

#include "battle/unit/soldier_base.h"

// A hero on the field. Most skills run beside him (hero_skills.h); the kinds below change his own blows.
class BattleHero : public SoldierBase {
public:
    using SoldierBase::SoldierBase;
    void initSkill() override;
    void playHeroSkill() override;

protected:
    void tell(SkillTurned::Phase phase) { tell(phase, position); }
    void tell(SkillTurned::Phase phase, Offset at);

    const HeroSkillRow* heroSkillData = nullptr;
};

class Soldier27 : public BattleHero {  // gathers strength for a heavier blow
public:
    using BattleHero::BattleHero;
    void playHeroSkill() override { isCharging_ = heroSkillData != nullptr; }
    void tick(double dt) override;
    void hash(StateHash& hash) const override;

protected:
    void actTo(Offset point) override;
    bool strikesCharged() const override { return skillAction_; }
    void targetLoseLife(BattleTarget& target) override;

private:
    bool isCharging_ = false, skillIsReady_ = false, skillAction_ = false;
    double skillTimer_ = 0;
};

class Soldier21 : public BattleHero {  // shoots at one or two more for a while
public:
    using BattleHero::BattleHero;
    void playHeroSkill() override;
    void tick(double dt) override;
    void hash(StateHash& hash) const override;

protected:
    void actAniEnd() override;

private:
    BattleTarget* getSecsondTarget(const BattleTarget* alsoNot) const;

    void endSkill() override;

    double openFor_ = 0;  // seconds
};

class Soldier23 : public BattleHero {  // his next shot freezes all around
public:
    using BattleHero::BattleHero;
    void playHeroSkill() override;
    void land(const SoldierShot& shot) override;
    void hash(StateHash& hash) const override;

private:
    void endSkill() override;

    bool openSkill_ = false;
};
