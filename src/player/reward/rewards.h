#pragma once

class Handlers;
class Player;

// All subjects of this folder at once.
void registerRewardHandlers(Handlers& handlers, Player& player);
void askForRewards(Player& player);           // after the login: all that the badges of the HUD count
int getUntakeAwardNum(const Player& player);  // of achievements, daily tasks and main missions
