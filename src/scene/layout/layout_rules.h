#pragma once

#include <vector>

#include "player/building/layouts.h"

// Why a layout can't be copied or put into use.
enum class LayoutFault { None, Unplaced, UnderObstacle, UnderTombstone };

// By the rules of the slot that it is to stand in: obstacles and tombstones lie only in the village.
LayoutFault checkFormationState(const Build_Model& village, const Layout& layout, int slot);

// The cells from a wall towards a finger, along the line of the grid that leads there best; nearest first.
std::vector<MapPoint> wallPath(MapPoint wall, MapPoint finger);
