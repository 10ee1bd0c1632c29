#pragma once

#include "common/missing.h"
#include "messages/activity.h"

class Handlers;
class Player;

// The chests that are opened for gems; one is free every two days.
enum class Chests { One = 1, Ten = 2 };
constexpr int heroGood = 3;      // the `type` of a good that is a hero; all others are items
constexpr int drawsToRare = 10;  // every tenth single chest holds something rare, and so does one of ten

int chestPrice(Chests chests);
bool isLotteryFree(const Player& player);
Missing canDraw(const Player& player, Chests chests);  // Busy while a draw is on its way
Missing drawChests(Player& player, Chests chests);

struct ChestsOpened {
    s2c_lottery reply;
};

void registerLotteryHandlers(Handlers& handlers, Player& player);
