#pragma once

class Handlers;
class Player;

// Everything that this folder has, at once.
void registerRewardHandlers(Handlers& handlers, Player& player);
int getUntakeAwardNum(const Player& player);  // achievements, daily tasks and main missions
