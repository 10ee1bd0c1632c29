#pragma once

#include <array>
#include <vector>

#include "common/grid.h"

struct Build_Model;

// Which wall stands on which cell.
class WallMap {
public:
    explicit WallMap(const Build_Model& model, int except = 0);
    void put(MapPoint cell, int wall);
    int at(MapPoint cell) const;  // server index; 0: none

    // How a wall there joins its neighbours: 1 towards y - 1, 2 towards x - 1, 3 both, 0 none.
    int joint(MapPoint cell) const;

private:
    std::array<int, static_cast<std::size_t>(gridWidth) * gridWidth> walls_{};
};

// The walls in line with a cell, without a gap and the nearest first: `before` towards smaller x or y, `after` towards
// larger. The line runs along x where a neighbour stands there, otherwise along y.
struct WallRow {
    std::vector<int> before, after;
};
WallRow getInlineWall(const WallMap& walls, MapPoint cell);
