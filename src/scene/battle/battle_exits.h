#pragma once

#include "battle/battle_setup.h"

class Game;

// Where the scene of a fight leads.

void leaveBattle(Game& game, BATTLE_TYPE type);     // home; after a fight of a clan war and its replay, back to the war
void findNextTarget(Game& game, BATTLE_TYPE type);  // in place of the village that is being scouted
