/*
 * Drives a flying healer through picking a patient, flying within reach and healing in a rhythm.
 * start() picks and approaches, tick() switches between the states, and heal() begins a strike
 * that the inherited endStrike() finishes in actAniEnd(). The shot released there heals an area
 * when it lands, after which resetPather() ends the round.
 */
#include "battle/unit/healer.h"

#include <cmath>

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/state_hash.h"

const std::vector<SoldierBase*>& Soldier8::ownSide() const { return field.friendsOf(campType); }

// The nearest wounded ground unit, or the nearest ground unit if nobody is wounded.
SoldierBase* Soldier8::getTargetSoldierForAngel() const {
    SoldierBase* found = nullptr;
    double nearest = HUGE_VAL;
    bool isWounded = false;
    for (SoldierBase* unit : ownSide()) {
        if (!unit->lives() || unit->flies()) continue;
        const bool wounded = unit->curLife < unit->allLife;
        const double away = distance(position, unit->getPosition());
        // Being wounded goes before being near: a wounded unit far away replaces a healthy one
        // close by, and never the reverse.
        if (wounded < isWounded || (wounded == isWounded && away >= nearest)) continue;
        found = unit;
        nearest = away;
        isWounded = wounded;
    }
    return found;
}

void Soldier8::start() {
    // A patient who still lacks life is kept, even if another wounded unit is nearer by now.
    if (!patient_ || !patient_->lives() || patient_->curLife >= patient_->allLife)
        patient_ = getTargetSoldierForAngel();
    if (!patient_) {
        state = Idle;
        return;
    }
    const Offset there = patient_->getPosition();
    const double away = distance(position, there);
    if (away < reach() + 1) return startAttack();
    state = Moving;
    // The goal lies on the straight line to the patient, at reach from him: 10 away with a reach
    // of 4, it is 4 short of him. `away` can't be zero here, as the check above has returned by
    // then.
    moveTo(there + (position - there) * (reach() / away));
}

void Soldier8::startAttack() {
    state = Attacking;
    // The first heal waits for a full pause, unlike the base class, which strikes at once.
    attackingTime = 0;
    stop();
}

void Soldier8::tick(double dt) {
    if (isDying()) return SoldierBase::tick(dt);
    move(dt);
    endStrike(dt);
    enterCell(pathCellAt(position));
    const bool cares = patient_ && patient_->lives();
    if (state == Attacking)
        heal(dt);
    else if (state == Moving && !cares)
        state = Idle;
    else if (state == Moving && distance(position, patient_->getPosition()) <= reach())
        startAttack();
    else if (state == Idle)
        resetPather();
}

void Soldier8::heal(double dt) {
    attackingTime += dt;
    if (attackingTime < attackSpeed) return;
    attackingTime = 0;
    // The extra 1 lets a patient stray a little before the healer gives up on him.
    if (!patient_ || !patient_->lives() || distance(position, patient_->getPosition()) > reach() + 1) {
        state = Idle;
        return;
    }
    // endStrike() asks getAttackTarget() for a living target, so the patient must be entered there
    // before the strike.
    targetSoldier = patient_;
    actTo(patient_->getPosition());
}

void Soldier8::actAniEnd() {
    // The centre is fixed when the shot leaves; a patient who walks on may be out of the area when
    // it lands.
    centre_ = targetSoldier->getPosition();
    shoot(*targetSoldier, targetPos);
}

void Soldier8::attackRangeFun(BattleTarget&, Offset) {
    for (SoldierBase* unit : ownSide())
        if (!unit->flies() && distance(centre_, unit->getPosition()) <= weaponRange * soldierRangeRate)
            unit->addLife(attackValue);
    resetPather();
}

void Soldier8::hash(StateHash& hash) const {
    SoldierBase::hash(hash);
    hash(patient_ ? patient_->number : -1);
}
