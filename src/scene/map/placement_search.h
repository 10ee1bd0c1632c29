#pragma once

#include "player/building/map_occupancy.h"

// Where a new building may stand, nearest to the village's middle; near the right corner when there is no room left.
MapPoint checkCanBuild(const MapOccupancy& standing, int side);

// Off the grid when every neighbour is taken.
MapPoint freeNeighbour(const MapOccupancy& standing, MapPoint cell);

// Walls are laid one after the other: the next one is proposed where the last two lead to. Off the grid when there
// is no such cell.
class WallLine {
public:
    enum AtSide { Turns, Ends };  // what the line does at the grid's left and right edge
    explicit WallLine(AtSide atSide = Turns) : atSide_(atSide) {}

    MapPoint next(const MapOccupancy& standing, MapPoint placed);

private:
    AtSide atSide_;
    MapPoint last_;
};
