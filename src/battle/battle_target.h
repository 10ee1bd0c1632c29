/*
 * Gives units and buildings a common face for being hit, with their life kept here and the effect
 * of damage left to the derived class.
 */
#pragma once

#include "battle/battle_event.h"

class BattleField;

// Whoever can be hit: units and buildings.
class BattleTarget {
public:
    explicit BattleTarget(BattleField& battle) : field(battle) {}
    BattleTarget(const BattleTarget&) = delete;
    virtual ~BattleTarget() = default;

    virtual Fighter name() const = 0;
    virtual Offset getPosition() const = 0;
    virtual void loseLife(double damage) = 0;
    bool lives() const { return curLife > 0; }

    // Both start at 0, so lives() is false until a derived class sets them.
    double curLife = 0, allLife = 0;

protected:
    BattleField& field;
};
