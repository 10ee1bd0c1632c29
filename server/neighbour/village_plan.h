#pragma once

#include "player/building/building.h"

namespace server {

// The village of neighbour number `which` of this town-hall level, after one of the expeditions. Each has more defences
// than the one before, and all have what expeditions may lack: a clan castle, a hero hall, camps and mines.
BuildList plannedVillage(int townHallLevel, int which);

const BuildRow* bestRow(int buildType, int townHallLevel);  // the highest level that it allows; null for none

}  // namespace server
