/*
 * Ties heroes to their skills. initSkill() looks up the skill row and must run first, since the
 * other methods find a null row before it. playHeroSkill() then puts an effect into the field or,
 * in the numbered kinds, sets a flag or a timer in the hero himself. Those kinds act from inside
 * the inherited attack: on the damage, on the release of a shot or on its landing.
 */
#include "battle/unit/hero_kinds.h"

#include <cmath>
#include <utility>

#include "battle/battle_field.h"
#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/hero_skills.h"

void BattleHero::initSkill() {
    heroSkillData = skillOfHero(sId);
    constexpr int firstChargedBlow = 10001, lastChargedBlow = 10004;
    const bool startsByItself =
        heroSkillData && heroSkillData->id >= firstChargedBlow && heroSkillData->id <= lastChargedBlow;
    if (startsByItself) playHeroSkill();
}

void BattleHero::playHeroSkill() {
    if (!heroSkillData) return;
    // No effect is made for a skill that works through the hero's blows, so nothing is added then.
    if (auto skill = makeHeroSkill(field, *this, *heroSkillData)) field.effects.push_back(std::move(skill));
}

void BattleHero::tell(SkillTurned::Phase phase, Offset at) { field.say(SkillTurned{phase, name(), at}); }

void Soldier27::tick(double dt) {
    // The timer is raised last in the condition, so time counts only while the hero charges, has
    // no blow ready and is in one of the states up to DeadShooting. The row can't be null here,
    // because isCharging_ is set only if there is one.
    if (isCharging_ && !skillIsReady_ && state <= DeadShooting &&
        (skillTimer_ += dt) >= heroSkillData->beat_time / 1000.0) {
        skillIsReady_ = true;
        skillTimer_ = 0;
    }
    BattleHero::tick(dt);
}

void Soldier27::actTo(Offset point) {
    // The choice is made as the strike begins: a charge that fills up during the swing waits for
    // the next one. It must come before the base call, which reports strikesCharged().
    skillAction_ = skillIsReady_;
    BattleHero::actTo(point);
}

void Soldier27::targetLoseLife(BattleTarget& target) {
    // An effect1 of 50 makes the blow 1.5 times as strong. The flags are cleared at the first
    // target, so in a splash the others take plain damage.
    const double bonus = skillAction_ ? heroSkillData->effect1 / 100.0 : 0;
    if (skillAction_) {
        skillIsReady_ = skillAction_ = false;
        tell(SkillTurned::Beats, targetPos);
    }
    target.loseLife(attackValue * (1 + bonus));
}

void Soldier27::hash(StateHash& hash) const {
    BattleHero::hash(hash);
    hash(skillIsReady_, skillAction_, skillTimer_);
}

void Soldier21::playHeroSkill() {
    if (!heroSkillData) return;
    // The table counts in milliseconds: 5000 opens the skill for 5 seconds.
    openFor_ = heroSkillData->effect3 / 1000.0;
    const double factor = 1 + heroSkillData->effect1 / 100.0;
    boost(1, factor, factor);
    tell(SkillTurned::Begins);
}

void Soldier21::endSkill() {
    // Taking the time and clearing it in one go makes a second call harmless; loseLife() calls
    // this too, whether or not the skill is open.
    if (std::exchange(openFor_, 0) <= 0) return;
    boost(1, 1, 1);
    tell(SkillTurned::Ends);
}

void Soldier21::tick(double dt) {
    if (openFor_ > dt)
        openFor_ -= dt;
    else
        endSkill();
    BattleHero::tick(dt);
}

void Soldier21::actAniEnd() {
    shoot(*getAttackTarget(), targetPos);
    const BattleTarget* last = nullptr;
    // After the main shot, up to effect2 more follow while the skill is open. `last` is passed on
    // so that a building isn't picked twice in a row.
    for (int more = openFor_ > 0 ? heroSkillData->effect2 : 0; more > 0; --more) {
        BattleTarget* other = getSecsondTarget(last);
        if (!other) return;
        shoot(*other, other->getPosition());
        last = other;
    }
}

// The nearest enemy other than the hero's main target. Both further shots may go to one unit, but not to one building.
BattleTarget* Soldier21::getSecsondTarget(const BattleTarget* alsoNot) const {
    BattleTarget* found = nullptr;
    double nearest = HUGE_VAL;
    const auto consider = [&](BattleTarget& target) {
        const double away = distance(position, target.getPosition());
        if (away >= nearest) return;
        nearest = away;
        found = &target;
    };
    for (SoldierBase* unit : field.enemiesOf(campType))
        if (unit->lives() && unit != targetSoldier && canHit(*unit)) consider(*unit);
    // Defenders look no further, as the buildings are their own.
    if (!isAttacker()) return found;
    for (const auto& [id, building] : field.buildItemList) {
        const bool isTaken = building.get() == targetBuild || building.get() == alsoNot;
        if (building->isInTheWay() && !building->isCategory(WALL_CATEGORY) && !isTaken) consider(*building);
    }
    return found;
}

void Soldier21::hash(StateHash& hash) const {
    BattleHero::hash(hash);
    hash(openFor_, attackSpeed);
}

void Soldier23::playHeroSkill() {
    openSkill_ = true;
    tell(SkillTurned::Begins);
}

void Soldier23::endSkill() {
    if (std::exchange(openSkill_, false)) tell(SkillTurned::Ends);
}

void Soldier23::land(const SoldierShot& shot) {
    BattleHero::land(shot);
    // A hero who falls before his shot lands has closed the skill through loseLife(), so that shot
    // freezes nobody.
    if (!openSkill_ || !heroSkillData) return;
    tell(SkillTurned::Beats, shot.to);
    // Closed before the freeze, so that one shot uses the skill up.
    endSkill();
    freezeAround(field, campType, CellSquare(shot.to, reachOfSkill(heroSkillData->range)),
                 heroSkillData->effect3 / 1000.0);
}

void Soldier23::hash(StateHash& hash) const {
    BattleHero::hash(hash);
    hash(openSkill_, campType);
}
