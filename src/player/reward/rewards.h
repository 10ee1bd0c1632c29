#pragma once

class Handlers;
class Player;

// All subjects of this folder at once.
void registerRewardHandlers(Handlers& handlers, Player& player);
void askForMissions(Player& player);          // achievements, daily tasks and main missions
int getUntakeAwardNum(const Player& player);  // of all three
