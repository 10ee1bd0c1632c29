#pragma once

struct Village;

// A village as it is after months of play: all that its town hall allows, walls around it, goods in the mines. For
// pictures and measurements.
void growVillage(Village& village, int townHallLevel = 10);
