#pragma once

#include "player/building/building.h"

namespace server {

// A village of this town-hall level, after one of the expeditions; each `variant` looks different. It has what every
// player has and expeditions may lack: a clan castle, a hero hall, camps and mines.
BuildList plannedVillage(int townHallLevel, int variant);

const BuildRow* bestRow(int buildType, int townHallLevel);  // the highest level that it allows; null for none

}  // namespace server
