#pragma once

#include <cstdint>
#include <span>

#include "common/game_types.h"

struct Hero;
struct Village;

// What client and server both know of the card arena. A player's arena level is the points that he has won there.

constexpr int arenaFightsADay = 5;

int arenaPrice(int arenaLevel);  // iron for another opponent, honour for other goods in the shop
inline Cost priceOfOpponent(int arenaLevel) { return {GOLD, arenaPrice(arenaLevel)}; }
int expectedHonour(int arenaLevel, int opponentsLevel);  // for a victory: 9 to 45

int CalculateLeadership(int color, int grade);
int fightPowerOf(const Village& village);                                        // of all his heroes
int fightPowerOf(const Village& village, std::span<const std::int64_t> heroes);  // unknown heroes add nothing
