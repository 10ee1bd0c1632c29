#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "pather/pather.h"

class Random;
struct BuildRecord;
struct Build_Model;

// Where people walk in a village: around the floors of buildings, and over walls only when there is no way around.
class WalkGrid {
public:
    explicit WalkGrid(const Build_Model& model) { setPatherGrid(model); }

    void setPatherGrid(const Build_Model& model);  // after buildings have come, gone or moved

    bool isWall(MapPoint pathCell) const { return at(pathCell) == Wall; }
    MapPoint getRandomWalkNum(int building, Random& random) const;  // a place beside it; off the grid if it is gone
    std::vector<MapPoint> path(MapPoint from, MapPoint to);         // without the cell it starts on; empty: no way

private:
    enum Floor : char { Open = 'A', Built = 'F', Wall = 'W' };

    Floor at(MapPoint cell) const;
    void layFloor(const BuildRecord& record);

    std::string floors_;
    std::map<int, std::vector<MapPoint>> beside_;  // by building; the nearest to the viewer first
    Pather around_{{}, {}}, overWalls_{{}, {}};
};
