/*
 * Lays walls from the warehouse along a finger's path and takes them back when the path changes.
 * `startsAt` has to agree before a stroke is made, as the constructor reads the held wall's cell.
 * Each `drawTo` works out the whole path again and applies only the difference, to draft and map
 * alike.
 */
#include "scene/layout/wall_drawing.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "scene/layout/layout_draft.h"
#include "scene/layout/layout_rules.h"
#include "scene/map/village_map.h"

bool WallDrawing::startsAt(const VillageMap& map, MapPoint cell) {
    const BuildRecord* chosen = map.model().find(static_cast<int>(map.selection.chosen()));
    if (!chosen || chosen->bId != WALL || map.selection.isRow() || !map.selection.canStand()) return false;
    const MapPoint wall = map.selection.held().front().cell;
    // A sum of 1 admits the four cells that share an edge with the wall; a diagonal one gives 2.
    return std::abs(cell.x - wall.x) + std::abs(cell.y - wall.y) == 1 && map.standing.canStand({cell, 1});
}

WallDrawing::WallDrawing(VillageMap& map, LayoutDraft& draft, int key)
    : map_(map), draft_(draft), key_(key), from_(map.selection.held().front().cell) {}

bool WallDrawing::drawTo(MapPoint finger) {
    if (!onGrid(finger) || std::exchange(finger_, finger) == finger) return false;
    const std::vector<MapPoint> path = wallPath(from_, finger);
    // A copy, since the loop erases from the list and the end compares with it.
    const auto before = buildWallList_;
    for (const auto& [wall, cell] : before) {
        if (std::ranges::find(path, cell) != path.end()) continue;
        draft_.takeOff(wall);
        map_.removeBuild(wall);
        buildWallList_.erase(wall);
    }
    for (const MapPoint cell : path) {
        if (!map_.standing.canStand({cell, 1})) continue;
        const int wall = draft_.getServerIdByType(key_);
        // 0 means that no wall is left for this key; those already laid stay.
        if (!wall) break;
        map_.addBuild(draft_.place(wall, cell));
        buildWallList_[wall] = cell;
    }
    if (buildWallList_ == before) return false;
    map_.resetBlock();
    return true;
}
