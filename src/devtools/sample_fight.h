#pragma once

#include "battle/battle_data.h"

// A recorded raid with every kind of troop, hero and spell, some 200 units in all, against everything that a town hall
// allows. It needs no server: for pictures and measurements.
ReplayData sampleFight(int townHallLevel = 10);
