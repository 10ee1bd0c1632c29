/*
 * Moves one figure and times its action in steps of `cardStep`. `attack` starts a run if a melee
 * target is out of reach, or else the action itself; `tick` then carries it on and returns the
 * moment at which the blow leaves or lands. The figure doesn't touch its targets: the caller turns
 * these moments into wounds, and asks `hasFallen` once a step.
 */
#include "scene/card/card_soldier.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "config/tables.h"
#include "scene/card/card_field.h"

namespace {

// This makes 3.3 points a step.
constexpr double speed = 100;  // points a second
constexpr float meleeReach = 50, elbowRoom = 28;

// Straight before the target. Where somebody stands there, a little round it: figures stay where they struck, and would
// otherwise hide each other.
Vec2 placeToStrikeFrom(Vec2 from, Vec2 target, std::span<const Vec2> taken) {
    // One point inside the reach, so that a figure standing there can strike the same target again
    // without a run.
    constexpr float turn = 0.7f, radius = meleeReach - 1;  // radians; points
    const float straight = std::atan2(from.y - target.y, from.x - target.x);
    const auto placeAt = [target](float angle) { return target + Vec2{std::cos(angle), std::sin(angle)} * radius; };
    // Tries straight ahead, then about 40 degrees to either side, up to 120. Neighbouring places
    // lie some 33.6 points apart (2 * 49 * sin 0.35), which is more than the elbow room of 28.
    for (const float turns : {0.f, 1.f, -1.f, 2.f, -2.f, 3.f, -3.f}) {
        const Vec2 place = placeAt(straight + turns * turn);
        if (std::ranges::none_of(taken, [place](Vec2 other) { return distanceBetween(place, other) < elbowRoom; }))
            return place;
    }
    // With all seven places taken, figures overlap rather than go without their blow.
    return placeAt(straight);
}

}  // namespace

CardSoldierBase::CardSoldierBase(int number, int figureId, int side, int slot, Vec2 place, int standFacing)
    : serial(number),
      sId(figureId),
      camp(side),
      pos(slot),
      position(place),
      lastPosition(place),
      facing(standFacing),
      guaType(standFacing) {
    // Without a row it keeps the default life of 100.
    if (const MonsterRow* monster = g_CSVHashConfig.monster.find(sId)) setLife(monster->hp, monster->hp);
}

// Replaces a walk that is under way. An empty path counts as walking too, until the next tick ends
// it.
void CardSoldierBase::startMove(const std::vector<Vec2>& path, int standFacing) {
    pathList.assign(path.begin(), path.end());
    if (standFacing) guaType = standFacing;
    state = State::Walking;
}

void CardSoldierBase::attack(CardAction given, Vec2 targetPos, std::span<const Vec2> taken) {
    action = std::move(given);
    state = State::Acting;
    targetPos_ = targetPos;
    // Only a melee blow out of reach needs the run; everything else begins on the spot.
    if (action.kind != CardAction::Melee || distanceBetween(position, targetPos) < meleeReach) return actTarget();
    strikesFrom_ = placeToStrikeFrom(position, targetPos, taken);
    facing = countStandNum(position, strikesFrom_);
    movement = Movement::Run;
}

Vec2 CardSoldierBase::destination() const {
    return state == State::Acting && movement == Movement::Run ? strikesFrom_ : position;
}

void CardSoldierBase::actTarget() {
    // On the target's own spot there is no direction to turn to, and the facing stays.
    if (targetPos_ != position) facing = countStandNum(position, targetPos_);
    movement = Movement::Act;
    untilMoment_ = actSeconds;
    ++actions;
}

CardSoldierBase::Moment CardSoldierBase::tick() {
    lastPosition = position;
    if (state == State::Walking) walk();
    if (state != State::Acting) return Moment::None;
    if (movement == Movement::Run) {
        moveTowards(strikesFrom_, speed * cardStep);
        // The blow begins in the step of arrival, but its time runs only from the next.
        if (position == strikesFrom_) actTarget();
        return Moment::None;
    }
    // An act of 0.42 seconds ends at the 13th step, a flight of 0.24 at the 8th.
    untilMoment_ -= cardStep;
    if (untilMoment_ > 0) return Moment::None;
    // During a flight the figure is still Acting but already stands, so `movement` tells which of
    // the two waits has ended.
    const bool strikes = movement == Movement::Act;
    movement = Movement::Stand;
    if (strikes && action.kind == CardAction::Projectile) {
        untilMoment_ = flightSeconds;
        return Moment::Struck;
    }
    state = State::Idle;
    return strikes ? Moment::StruckAndLanded : Moment::Landed;
}

void CardSoldierBase::walk() {
    // What is left of a step after a corner goes into the next stretch: with 3.3 points and a
    // corner 2 away, 1.3 are walked beyond it.
    for (double reach = speed * cardStep; reach > 0 && !pathList.empty();) {
        const Vec2 next = pathList.front();
        if (next != position) facing = countStandNum(position, next);
        reach = moveTowards(next, reach);
        if (position == next) pathList.pop_front();
    }
    movement = pathList.empty() ? Movement::Stand : Movement::Run;
    if (!pathList.empty()) return;
    facing = guaType;
    state = State::Idle;
}

// Returns what is left of the reach.
double CardSoldierBase::moveTowards(Vec2 goal, double reach) {
    const double distance = distanceBetween(position, goal);
    // Sets the goal itself on arrival, so the callers can compare positions exactly. A distance of
    // 0 takes this branch too and is never divided by.
    position = distance <= reach ? goal : position + (goal - position) * static_cast<float>(reach / distance);
    return std::max(0.0, reach - distance);
}

void CardSoldierBase::addLife(int value) {
    // Added in 64 bits, as the sum could overflow an int before it is capped.
    life = static_cast<int>(std::min<std::int64_t>(allLife, std::int64_t{life} + value));
}

void CardSoldierBase::loseLife(int value) {
    // Only a figure that still has life starts the count, so more blows on a fallen one don't keep
    // it on the field.
    if (life > 0) untilFall_ = numberSeconds;
    life = std::max(0, life - value);
}

// Counts down only at life 0, and turns true at the 16th step after the wound (0.5 / 0.033).
// Healing before then keeps the figure standing. One that is hidden already doesn't fall again.
bool CardSoldierBase::hasFallen() {
    if (life > 0 || !isShown) return false;
    untilFall_ -= cardStep;
    isShown = untilFall_ > 0;
    return !isShown;
}

void CardSoldierBase::setLife(int now, int most) {
    // A negative life counts as 0, and a figure without life isn't shown.
    life = std::max(0, now);
    allLife = most > 0 ? most : life;
    isShown = life > 0;
}
