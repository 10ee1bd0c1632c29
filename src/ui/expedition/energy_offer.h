#pragma once

class Game;

// Offers a bar of energy for gems, or says why there is none to buy.
void buyEnergyMessageBox(Game& game);
