#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "common/grid.h"
#include "pather/flow_field.h"

// The cells of a map count from 1, those of a search from 0.
constexpr MapPoint fromZero(MapPoint cell) { return {cell.x - 1, cell.y - 1}; }
constexpr MapPoint fromOne(MapPoint cell) { return {cell.x + 1, cell.y + 1}; }

// Shortest paths over a grid, straight and diagonal, never cutting a corner. They lead over walls only where there is
// no way around. Who stands on a floor leaves it by a short way, and a path may end at the edge of one, but none
// crosses it.
class Pather {
public:
    // A floor is all that nobody walks through. Entering a wall costs as much as this many cells.
    enum Ground : std::int8_t { Floor = FlowField::blocked, Free = 0, Wall = 9 };

    Pather(std::string_view map, MapPoint size) { resetMap(map, size); }

    // The map has a character for each cell: 'A' is free, as is what it leaves out.
    void resetMap(std::string_view map, MapPoint size);
    void setCell(MapPoint cell, Ground ground) { ground_[indexOf(cell)] = ground; }
    bool isWall(MapPoint cell) const { return inside(cell) && ground_[indexOf(cell)] == Wall; }

    // Start first, goal last; empty when there is none or a point lies off the map. Valid until the next search.
    std::span<const MapPoint> getPoints(MapPoint start, MapPoint goal);

private:
    bool inside(MapPoint point) const { return point.x >= 0 && point.y >= 0 && point.x < size_.x && point.y < size_.y; }
    std::size_t indexOf(MapPoint cell) const { return static_cast<std::size_t>((cell.y + 1) * stride_ + cell.x + 1); }

    MapPoint size_;
    int stride_ = 0;
    FlowField::Ground ground_;
    FlowField ways_;
    std::vector<MapPoint> points_;
};
