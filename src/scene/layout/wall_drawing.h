#pragma once

#include <map>

#include "common/grid.h"

class LayoutDraft;
class VillageMap;

// One stroke of a finger away from the selected wall. Walls of its level come out of the warehouse onto the free cells
// of the stroke, and go back when the finger does.
class WallDrawing {
public:
    // A stroke begins on a free cell directly beside a single selected wall that may stand where it is.
    static bool startsAt(const VillageMap& map, MapPoint cell);

    WallDrawing(VillageMap& map, LayoutDraft& draft, int key);
    bool drawTo(MapPoint finger);  // true: walls have come or gone

private:
    VillageMap& map_;
    LayoutDraft& draft_;
    int key_;  // of the warehouse
    MapPoint from_, finger_;
    std::map<int, MapPoint> buildWallList_;  // what this stroke has laid
};
