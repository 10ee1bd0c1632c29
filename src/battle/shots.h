#pragma once

#include <vector>

#include "battle/battle_event.h"

class BattleField;

// A shot of a unit or a building, for drawing it between the last two steps. Its way is a straight line; arcs and the
// height of a unit's hand are up to the view.
struct ShotInFlight {
    int id = 0;
    Fighter who, target;
    Offset from, to;  // `to` moves with the target of a shot that follows it
    Offset lastAt, at;
    double lastShare = 0, share = 0;  // of its way
};

void listShots(const BattleField& field, std::vector<ShotInFlight>& shots);  // replaces what the list held
