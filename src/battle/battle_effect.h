#pragma once

#include "common/grid.h"

class BattleField;
class Build_Class;
class SoldierBase;
class StateHash;

// What goes on in a fight by itself once it has begun: a spell, a hero's skill.
class BattleEffect {
public:
    explicit BattleEffect(BattleField& battle) : field(battle) {}
    BattleEffect(const BattleEffect&) = delete;
    virtual ~BattleEffect() = default;
    virtual bool tick(double dt) = 0;  // false: it is over
    virtual void hash(StateHash& hash) const = 0;

protected:
    BattleField& field;
};

// When an effect acts: `left` more times, each after a pause, the first time too.
struct Beats {
    double pause = 0;
    int left = 0;
    double time = 0;

    bool due(double dt) {
        if (left <= 0 || (time += dt) < pause) return false;
        time -= pause;
        --left;
        return true;
    }
};

// A square of village cells around a point, 2 x reach - 1 wide.
class CellSquare {
public:
    CellSquare(Offset point, int reach);
    bool has(const SoldierBase& unit) const;
    bool touches(const Build_Class& building) const;

private:
    MapPoint centre_;
    int reach_;
};

// A bolt on its way down: in `in` seconds it strikes all around the place where it falls.
struct Bolt {
    Offset at;
    double in = 0;
};
Offset nearPoint(BattleField& field, Offset point, int tenthsOfCell);

// These hit the enemies of `camp`: their units, and for the attackers the buildings too.
enum class Walls { Hit, Spared };
void strikeAround(BattleField& field, int camp, const CellSquare& square, double damage, Walls walls = Walls::Hit);
void freezeAround(BattleField& field, int camp, const CellSquare& square, double seconds);
