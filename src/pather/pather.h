#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "common/grid.h"

// The cells of a map count from 1, those of a search from 0.
constexpr MapPoint fromZero(MapPoint cell) { return {cell.x - 1, cell.y - 1}; }
constexpr MapPoint fromOne(MapPoint cell) { return {cell.x + 1, cell.y + 1}; }

// Shortest paths over a grid, straight and diagonal, never cutting a corner. They lead over walls only where there is
// no way around. Who stands on a floor leaves it by a short way, and a path may end at the edge of one, but none
// crosses it.
class Pather {
public:
    enum Ground : std::uint8_t { Free, Wall, Floor };  // a floor is all that nobody walks through

    Pather(std::string_view map, MapPoint size) { resetMap(map, size); }

    void resetMap(std::string_view map,
                  MapPoint size);  // a character a cell: 'A' is free, as is what the map leaves out
    void setCell(MapPoint cell, Ground ground) { ground_[indexOf(cell)] = ground; }
    bool isWall(MapPoint cell) const { return inside(cell) && ground_[indexOf(cell)] == Wall; }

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
    std::size_t indexOf(MapPoint cell) const { return static_cast<std::size_t>((cell.y + 1) * stride_ + cell.x + 1); }
    Ground groundAt(int cell) const { return ground_[static_cast<std::size_t>(cell)]; }
    bool search(int start, int goal, Ground closed);
    void visitNeighbours(int cell, int goal, int cost);
    void visit(int cell, MapPoint at, int from, int cost);
    int promised(int cost, MapPoint at) const;
    std::size_t bucketOf(int length) const { return static_cast<std::size_t>(length / 2) % open_.size(); }
    void collect(int goal);

    MapPoint size_;
    int stride_ = 0;  // with a blocked border, so that neighbours need no bounds
    std::vector<Ground> ground_;
    std::vector<Cell> cells_;
    std::array<std::vector<int>, 64> open_;  // cells to visit, by the least length of a path through them
    std::vector<MapPoint> points_;
    std::uint32_t searches_ = 0;
    MapPoint goal_;
    Ground closed_ = Floor;  // what nobody enters in this search
};
