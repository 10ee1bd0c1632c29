/*
 * Tests whether a layout may stand in a slot, and finds the cells for a line of walls.
 */
#include "scene/layout/layout_rules.h"

#include <algorithm>
#include <cstdlib>

#include "player/building/map_occupancy.h"

namespace {

LayoutFault faultAt(const Build_Model& village, const MapOccupancy& obstacles, const Footprint& place) {
    if (!obstacles.canStand(place)) return LayoutFault::UnderObstacle;
    const auto liesThere = [&](const p_tombstone& tomb) { return place.contains({tomb.pos_x, tomb.pos_y}); };
    return std::ranges::any_of(village.tombList, liesThere) ? LayoutFault::UnderTombstone : LayoutFault::None;
}

}  // namespace

LayoutFault checkFormationState(const Build_Model& village, const Layout& layout, int slot) {
    // Unplaced buildings are reported before anything on the ground, and in every slot. The rest
    // applies to village slots alone.
    if (countUnplaced(village, layout) > 0) return LayoutFault::Unplaced;
    if (!isVillageLayout(slot)) return LayoutFault::None;
    MapOccupancy obstacles;
    // Only obstacles are covered, so two buildings of the layout that overlap aren't noticed here.
    for (const auto& [id, record] : village.buildList)
        if (isObstacle(record)) obstacles.cover(placeOf(record), id);
    for (const auto& [id, entry] : layout) {
        const BuildRecord* record = village.find(id);
        if (!record || isObstacle(*record)) continue;
        const LayoutFault fault = faultAt(village, obstacles, {{entry.pos_x, entry.pos_y}, placeOf(*record).side});
        if (fault != LayoutFault::None) return fault;
    }
    return LayoutFault::None;
}

// On the screen, x - y grows to the right and x + y downwards. The path ends straight above or below the finger.
std::vector<MapPoint> wallPath(MapPoint wall, MapPoint finger) {
    // Each step changes x - y by one, so the difference is also the number of cells. From a wall
    // at 10,10 to a finger at 13,9 it is 4, and the sum 22 isn't below 20, so the step is 1,0 and
    // the path runs from 11,10 to 14,10. It is empty when the finger is straight above or below.
    const int toTheRight = (finger.x - finger.y) - (wall.x - wall.y);
    const bool higher = finger.x + finger.y < wall.x + wall.y;
    const MapPoint rightwards = higher ? MapPoint{0, -1} : MapPoint{1, 0};
    const MapPoint leftwards = higher ? MapPoint{-1, 0} : MapPoint{0, 1};
    const MapPoint step = toTheRight >= 0 ? rightwards : leftwards;
    std::vector<MapPoint> path;
    for (int i = 1; i <= std::abs(toTheRight); ++i) {
        const MapPoint cell{wall.x + i * step.x, wall.y + i * step.y};
        // The path is cut short at the edge of the grid.
        if (!onGrid(cell)) break;
        path.push_back(cell);
    }
    return path;
}
