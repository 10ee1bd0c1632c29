/*
 * Ties a defending hero to a building. station has to place him first, as tick does nothing while
 * stayHero_ is null. After that tick moves him and now and then calls lead, which rouses him or
 * sends him home, judging by the range around the hall and not around the hero.
 */
#include "battle/building/hero_hall.h"

#include <algorithm>

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"

SoldierBase* HeroHall::station(const p_battle_hero& hero) {
    // Anchor (5, 7) gives path cell (8, 14). The lower limit is for an anchor.x of 1, which would
    // give 0.
    heroPos_ = {std::max(1, 2 * anchor.x - 2), 2 * anchor.y};
    stayHero_ = field.addSoldierByXY(heroPos_, hero.hero_typeid, DEFENDERS, hero.level);
    if (!stayHero_) return nullptr;
    stayHero_->becomeHero(hero);
    stayHero_->hall = this;
    return stayHero_;
}

void HeroHall::startFighting() {
    Build_Class::startFighting();
    heroTick_ = 1;
    if (stayHero_) stayHero_->initSkill();
}

// The hero fights on when his hall is frozen or destroyed.
void HeroHall::tick(double dt) {
    constexpr int stepsBetweenLooks = 5;
    if (!stayHero_ || stayHero_->state == SoldierBase::Gone) return;
    stayHero_->tick(dt);
    // The count runs from 1, so the fourth tick reaches 5 and looks.
    if (++heroTick_ < stepsBetweenLooks) return;
    heroTick_ = 1;
    if (stayHero_->lives() && !stayHero_->isJumping()) lead();
}

bool HeroHall::guards(const SoldierBase& unit) const {
    return countDistance(distance(getBuildCenterPos(), unit.getPosition()));
}

void HeroHall::lead() {
    constexpr double besideHall = 55;
    const bool isCalled =
        std::ranges::any_of(field.soldierList, [this](const SoldierBase* unit) { return guards(*unit); });
    if (!stayHero_->targetSoldier && isCalled) stayHero_->start();
    const SoldierBase* target = stayHero_->targetSoldier;
    const bool isAway = distance(getBuildCenterPos(), stayHero_->getPosition()) > besideHall;
    // With a living target he turns back once it has left the guarded ground; a dead one sends him
    // nowhere. Without a target he must be idle and more than 55 pixels away, so he doesn't set
    // out again when already home.
    if (target ? target->lives() && !guards(*target) : stayHero_->state == SoldierBase::Idle && isAway)
        stayHero_->goHome(heroPos_);
}

void HeroHall::hash(StateHash& hash) const {
    Build_Class::hash(hash);
    hash(heroTick_, stayHero_ ? stayHero_->number : -1);
}
