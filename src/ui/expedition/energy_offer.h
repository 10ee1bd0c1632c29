#pragma once

#include "player/expedition/expeditions.h"

class Game;

// Offers a bar of energy for gems, or says why there is none to buy.
void buyEnergyMessageBox(Game& game);

void tellRefusal(Game& game, CAN_ENTER_DUNGEON refusal);  // a tip, or the offer of energy
