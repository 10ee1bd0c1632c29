#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "common/grid.h"

// A square building's place: the anchor is its corner with the largest x and y.
struct Footprint {
    MapPoint anchor;
    int side = 1;

    bool contains(MapPoint cell) const {
        return cell.x <= anchor.x && cell.y <= anchor.y && cell.x > anchor.x - side && cell.y > anchor.y - side;
    }
    bool fitsGrid() const { return onGrid(anchor) && anchor.x >= side && anchor.y >= side; }
};

// Which building covers each cell of the village. What is being placed or selected is not in it, so it never stands in
// its own way.
class MapOccupancy {
public:
    static constexpr std::int64_t none = -1;

    std::int64_t at(MapPoint cell) const { return onGrid(cell) ? cells_[index(cell)] : none; }
    void cover(const Footprint& place, std::int64_t building) { set(place, building); }
    void free(const Footprint& place) { set(place, none); }
    void remove(std::int64_t building) { std::ranges::replace(cells_, building, none); }  // wherever it stands
    void clear() { cells_.fill(none); }
    bool canStand(const Footprint& place) const;

    // The building that a finger on a cell means: the one on it, or else beside it. Cells at the grid's edge are exact.
    std::int64_t touched(MapPoint cell) const;

    MapOccupancy() { clear(); }

private:
    static std::size_t index(MapPoint cell) { return static_cast<std::size_t>((cell.y - 1) * gridWidth + cell.x - 1); }
    void set(const Footprint& place, std::int64_t building);

    std::array<std::int64_t, static_cast<std::size_t>(gridWidth) * gridWidth> cells_;
};

// Whether a finger grabs the building at `place` to drag it: small ones one cell around, large ones where they are easy
// to miss, and never through another building.
bool grabs(MapPoint cell, const Footprint& place, std::int64_t building, const MapOccupancy& standing);
