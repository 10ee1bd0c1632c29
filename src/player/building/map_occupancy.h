#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "common/grid.h"

struct BuildRecord;

// A square building's place: the anchor is its corner with the largest x and y.
struct Footprint {
    MapPoint anchor;
    int side = 1;

    bool contains(MapPoint cell) const {
        return cell.x <= anchor.x && cell.y <= anchor.y && cell.x > anchor.x - side && cell.y > anchor.y - side;
    }
    bool fits(int width) const { return onGrid(anchor, width) && anchor.x >= side && anchor.y >= side; }
};

Footprint placeOf(const BuildRecord& record);  // a building whose cell is off the grid stands in its last corner
bool isObstacle(const BuildRecord& record);

// Which building covers each cell of a square map. What is being placed or selected is not in it, so it never stands in
// its own way.
class MapOccupancy {
public:
    static constexpr std::int64_t none = -1;

    explicit MapOccupancy(int width = gridWidth)
        : width_(width), cells_(static_cast<std::size_t>(width) * width, none) {}

    int width() const { return width_; }
    std::int64_t at(MapPoint cell) const { return onGrid(cell, width_) ? cells_[index(cell)] : none; }
    void cover(const Footprint& place, std::int64_t building) { set(place, building); }
    void free(const Footprint& place) { set(place, none); }
    void remove(std::int64_t building) { std::ranges::replace(cells_, building, none); }  // wherever it stands
    void clear() { std::ranges::fill(cells_, none); }
    bool canStand(const Footprint& place) const;

    // The building that a finger on a cell means: the one on it, or else one beside it. A cell at the grid's edge means
    // only the building on it.
    std::int64_t touched(MapPoint cell) const;

private:
    std::size_t index(MapPoint cell) const { return static_cast<std::size_t>((cell.y - 1) * width_ + cell.x - 1); }
    void set(const Footprint& place, std::int64_t building);

    int width_;
    std::vector<std::int64_t> cells_;
};

// Whether a finger grabs the building at `place` to drag it: small ones one cell around, large ones where they are easy
// to miss, and never through another building.
bool grabs(MapPoint cell, const Footprint& place, std::int64_t building, const MapOccupancy& standing);
