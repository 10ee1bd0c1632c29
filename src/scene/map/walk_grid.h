#pragma once

#include <map>
#include <vector>

#include "pather/pather.h"

class Random;
struct BuildRecord;
struct Build_Model;

// Where people walk in a village.
class WalkGrid {
public:
    explicit WalkGrid(const Build_Model& model) { setPatherGrid(model); }

    void setPatherGrid(const Build_Model& model);  // after buildings have come, gone or moved

    bool isWall(MapPoint pathCell) const { return pather_.isWall(fromZero(pathCell)); }
    MapPoint getRandomWalkNum(int building, Random& random) const;  // a place beside it; off the grid if it is gone
    std::vector<MapPoint> path(MapPoint from, MapPoint to);         // without the cell it starts on; empty: no way

private:
    void layFloor(const BuildRecord& record);

    std::map<int, std::vector<MapPoint>> beside_;  // by building; the nearest to the viewer first
    Pather pather_{{}, {}};
};
