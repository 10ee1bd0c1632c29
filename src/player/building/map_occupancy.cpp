/*
 * Writes square buildings into a grid of cells and answers from it which building a cell belongs
 * to, where another one fits and which one a finger means. Covering and freeing both end in set(),
 * and the questions read the cells without changing them. Cells count from 1, and at() answers
 * none for a cell off the grid.
 */
#include "player/building/map_occupancy.h"

#include "player/building/building.h"

namespace {

template <class Function>
void eachCell(const Footprint& place, Function function) {
    // The anchor is the far corner, so a side of 3 at (10, 10) covers 8 to 10 on both axes.
    for (int y = place.anchor.y - place.side + 1; y <= place.anchor.y; ++y)
        for (int x = place.anchor.x - place.side + 1; x <= place.anchor.x; ++x) function(MapPoint{x, y});
}

}  // namespace

Footprint placeOf(const BuildRecord& record) {
    const BuildRow* row = record.configData();
    const MapPoint cell = getMapPointByNum(record.pos);
    return {onGrid(cell) ? cell : MapPoint{gridWidth, gridWidth}, row ? std::max(1, row->CoverRect) : 1};
}

bool isObstacle(const BuildRecord& record) {
    const BuildRow* row = record.configData();
    return row && row->Type == OBSTACLE_CATEGORY;
}

void MapOccupancy::set(const Footprint& place, std::int64_t building) {
    eachCell(place, [&](MapPoint cell) {
        if (onGrid(cell, width_)) cells_[index(cell)] = building;
    });
}

bool MapOccupancy::canStand(const Footprint& place) const {
    bool free = place.fits(width_);
    // fits() has to come first: at() answers none off the grid, so cells out there would pass as
    // free.
    if (free) eachCell(place, [&](MapPoint cell) { free = free && at(cell) == none; });
    return free;
}

std::int64_t MapOccupancy::touched(MapPoint cell) const {
    if (at(cell) != none) return at(cell);
    if (cell.x <= 1 || cell.y <= 1 || cell.x >= width_ || cell.y >= width_) return none;
    constexpr MapPoint around[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {-1, 1}, {1, 0}, {0, 1}, {1, 1}};
    for (const MapPoint step : around)
        if (const auto building = at({cell.x + step.x, cell.y + step.y}); building != none) return building;
    return none;
}

bool grabs(MapPoint cell, const Footprint& place, std::int64_t building, const MapOccupancy& standing) {
    if (place.contains(cell)) return true;
    const auto other = standing.at(cell);
    const int width = standing.width();
    if (!onGrid(cell, width) || (other != MapOccupancy::none && other != building) || place.anchor.x == width)
        return false;
    // A side of 3 at (10, 10) becomes 5 at (11, 11) and reaches 7 to 11. A side of 4 just shifts
    // by one, which adds cells along its largest x and y.
    const Footprint larger{{place.anchor.x + 1, place.anchor.y + 1}, place.side <= 3 ? place.side + 2 : place.side};
    return larger.contains(cell);
}
