/*
 * Wakes a trap, lets its delay run and spends it in a single blast. The base trap bursts at its
 * building's centre. The flying ones have a phase in between, where tick calls fly until the bomb
 * is near enough to its aim, and the delay starts after that. targetLoseLife is where heroes and
 * some strong units are treated apart.
 */
#include "battle/building/traps.h"

#include <cmath>

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"

void Build_Bomb::countTheTime(double dt) {
    attackingTime += dt;
    if (attackingTime < attack.attackSpeed) return;
    // Set before the blast, so the trap already counts as destroyed while its hits are dealt.
    battleState = Destroyed;
    field.say(Landed{name(), getPosition()});
    startAttack_Bomb();
}

void Build_Bomb::startAttack_Bomb() { loseLifeByRange(getBuildCenterPos()); }

void Build_Bomb::targetLoseLife(SoldierBase& unit, double damage) { unit.loseLife(damage * (unit.isHero ? 1.5 : 1)); }

void Build_Bomb_TH::targetLoseLife(SoldierBase& unit, double damage) {
    const bool standsFirm = unit.isHero || unit.sId == IRON_KNIGHT || unit.sId == SPLITTER;
    unit.loseLife(standsFirm ? damage / 2 : damage, !standsFirm);
}

Build_Bomb_KZZD::Build_Bomb_KZZD(BattleField& battle, const BuildRecord& record, const BuildRow& row)
    : Build_Bomb(battle, record, row), at_(Build_Class::getPosition()), lastAt_(at_) {}

// Frost doesn't stop a flying trap.
void Build_Bomb_KZZD::tick(double dt) {
    lastAt_ = at_;
    if (isSpent() || !fights()) return;
    if (isMoving_) return fly(dt);
    if (battleState == Searching) findTarget();
    if (battleState == Attacking) countTheTime(dt);
}

void Build_Bomb_KZZD::findTarget() {
    if (!hidden) return;
    for (SoldierBase* unit : field.soldierList) {
        if (!hits(*unit) || unit->sId == SWOOPER || unit->isDying() ||
            distance(at_, unit->getPosition()) > inVisibleValue)
            continue;
        showBuildForInvisible();
        targetSoldier = unit;
        aim_ = unit->getPosition();
        isMoving_ = true;
        return;
    }
}

void Build_Bomb_KZZD::fly(double dt) {
    // Once the target is dead the bomb flies on to where it last saw it.
    if (targetSoldier->lives()) aim_ = targetSoldier->getPosition();
    const Offset way = aim_ - at_;
    const double length = distance(at_, aim_), step = attack.moveSpeed * dt;
    // touches is judged from the place before this step. At a length of 0 arrives holds, which
    // keeps the next line from dividing by zero. With 30 to go and a step of 10 the bomb covers a
    // third of the way.
    const bool arrives = step >= length, touches = std::abs(way.x) < touch() && std::abs(way.y) < touch();
    at_ = arrives ? aim_ : at_ + way * (step / length);
    if (!arrives && !touches) return;
    isMoving_ = false;
    battleState = Attacking;
}

void Build_Bomb_KZZD::startAttack_Bomb() { loseLifeByRange(at_); }

void Build_Bomb_KZZD::hash(StateHash& hash) const {
    Build_Class::hash(hash);
    hash(at_, isMoving_);
}

void Build_Bomb_SKDL::startAttack_Bomb() {
    // Passes over the range search but not targetLoseLife, so a hero still takes one and a half
    // times the damage.
    if (targetSoldier->lives()) targetLoseLife(*targetSoldier, attack.ack);
}
