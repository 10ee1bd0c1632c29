#pragma once

#include <string>
#include <vector>

#include "devtools/scenes/building_yard.h"

// The field of a card battle as the map editor prints it. A wall marks where the player's cards start, three kinds of
// trap the three waves; everything else is scenery.
std::vector<std::string> fieldLines(const std::vector<YardBuilding>& buildings);  // by start, waves and scenery
std::string fieldRow(const std::vector<YardBuilding>& buildings);                 // a line for card_field.csv

std::vector<int> fieldMarkers();
