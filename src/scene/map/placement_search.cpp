/*
 * Proposes free cells: in growing square rings around the middle for a building, or beside the
 * last placed cell for a line of walls. Nothing is reserved by a proposal.
 */
#include "scene/map/placement_search.h"

#include <cmath>

MapPoint checkCanBuild(const MapOccupancy& standing, int side) {
    constexpr MapPoint middle{20, 20}, noRoom{40, 10};
    for (int reach = 1; reach <= gridWidth / 2; ++reach)
        for (int y = middle.y - reach; y <= middle.y + reach; ++y)
            for (int x = middle.x - reach; x <= middle.x + reach; ++x) {
                // Cells inside the rim had their turn at a smaller reach.
                const bool onRim = std::abs(x - middle.x) == reach || std::abs(y - middle.y) == reach;
                if (onRim && standing.canStand({{x, y}, side})) return {x, y};
            }
    return noRoom;
}

MapPoint freeNeighbour(const MapOccupancy& standing, MapPoint cell) {
    for (const MapPoint next : {MapPoint{cell.x - 1, cell.y}, MapPoint{cell.x + 1, cell.y},
                                MapPoint{cell.x, cell.y + 1}, MapPoint{cell.x, cell.y - 1}})
        if (standing.canStand({next, 1})) return next;
    return {};
}

MapPoint WallLine::next(const MapOccupancy& standing, MapPoint placed) {
    const MapPoint step{placed.x - last_.x, placed.y - last_.y};
    const bool inLine = onGrid(last_) && std::abs(step.x) + std::abs(step.y) == 1;
    last_ = placed;
    MapPoint next{placed.x + step.x, placed.y + step.y};
    if (inLine && atSide_ == Ends) return next;
    // A line from (2, 20) to (1, 20) would go on at (0, 20); it turns to (1, 19), and with the
    // next wall it runs along the edge.
    if (next.x < 1) next = {1, placed.y - 1};
    if (next.x > gridWidth) next = {gridWidth, placed.y + 1};
    return inLine && onGrid(next) ? next : freeNeighbour(standing, placed);
}
