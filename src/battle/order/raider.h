#pragma once

#include "battle/battle.h"

constexpr int mapEdges = 4;

// Fights a battle to its end in place of a player: the whole army comes down along one edge of the village, the sturdy
// ones first; spells go where the army is, and heroes use their skills when they are hurt. Heroes that would cost gems
// stay at home.
void raidFrom(Battle& battle, int edge);
