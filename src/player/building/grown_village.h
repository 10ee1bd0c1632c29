#pragma once

struct Village;

// A village as it is after months of play: every building and wall that a town hall of this level allows, each at its
// highest level, with well-filled stores and goods in the mines. For tours, tests and measurements.
void growVillage(Village& village, int townHallLevel = 10);
