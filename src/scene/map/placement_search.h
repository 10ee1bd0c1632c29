#pragma once

#include "scene/map/map_occupancy.h"

// Where a new building may stand, nearest to the village's middle; near the right corner when there is no room left.
MapPoint checkCanBuild(const MapOccupancy& standing, int side);

// Off the grid when every neighbour is taken.
MapPoint freeNeighbour(const MapOccupancy& standing, MapPoint cell);

// Walls are laid one after the other: the next one is proposed where the last two lead to. At the left and right edge
// the line turns along it.
class WallLine {
public:
    MapPoint next(const MapOccupancy& standing, MapPoint placed);

private:
    MapPoint last_;
};
