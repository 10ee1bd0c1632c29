#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "common/grid.h"

// Shortest paths over the free cells of a grid, straight and diagonal, never cutting a corner. A walker may start or
// end inside a blocked cell (a builder at work, a troop that leaves its barracks). Columns and rows count from 0 here.
class Pather {
public:
    Pather(std::string_view map, MapPoint size) { resetMap(map, size); }  // a character a cell, 'A' is free

    void resetMap(std::string_view map, MapPoint size);

    // Start first, goal last; empty when there is none or a point lies off the map. Valid until the next search.
    std::span<const MapPoint> getPoints(MapPoint start, MapPoint goal);

private:
    struct Cell {
        std::uint32_t search = 0;  // the search that the rest belongs to: nothing has to be cleared in between
        std::int32_t cost = 0;
        std::int32_t from = -1;
        bool done = false;
    };

    bool inside(MapPoint point) const { return point.x >= 0 && point.y >= 0 && point.x < size_.x && point.y < size_.y; }
    bool search(int start, int goal);
    void visitNeighbours(int cell, int goal, int cost);
    void visit(int cell, MapPoint at, int from, int cost);
    int promised(int cost, MapPoint at) const;
    void collect(int goal);

    MapPoint size_;
    int stride_ = 0;  // with a blocked border, so that neighbours need no bounds
    std::vector<std::uint8_t> free_;
    std::vector<Cell> cells_;
    std::array<std::vector<int>, 16> open_;  // cells to visit, by the least length of a path through them
    std::vector<MapPoint> points_;
    std::uint32_t searches_ = 0;
    MapPoint goal_;
};
