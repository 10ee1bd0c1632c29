#pragma once

#include "server/world.h"

// The accounts that the server plays itself, so that one player alone has somebody to meet: isNeighbour(id). They act
// through World::act, never build, and are refilled whenever their time passes.
namespace server {

// Makes those neighbours, their clans and the tutorial's targets that the world lacks. They come out the same every
// time, so none is saved before something happens to it.
void settleNeighbours(World& world);

std::int64_t neighbourOf(int townHallLevel, int which);  // which: 0 to 4 are in the clans 1 to 5, 5 is in none

// His hero as he guards the village: stronger than abroad and with cards, or heroes alone would win every raid on it.
Hero neighboursGuard(const Village& village, Hero hero);

}  // namespace server
