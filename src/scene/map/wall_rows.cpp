#include "scene/map/wall_rows.h"

#include "player/building/building.h"

WallMap::WallMap(const Build_Model& model, int except) {
    for (const auto& [id, record] : model.buildList)
        if (record.bId == WALL && id != except && record.pos >= 1 && record.pos <= gridWidth * gridWidth)
            walls_[record.pos - 1] = id;
}

void WallMap::put(MapPoint cell, int wall) {
    if (onGrid(cell)) walls_[getNumByMapPoint(cell.x, cell.y) - 1] = wall;
}

int WallMap::at(MapPoint cell) const { return onGrid(cell) ? walls_[getNumByMapPoint(cell.x, cell.y) - 1] : 0; }

int WallMap::joint(MapPoint cell) const {
    return (at({cell.x, cell.y - 1}) ? 1 : 0) + (at({cell.x - 1, cell.y}) ? 2 : 0);
}

namespace {

std::vector<int> wallsFrom(const WallMap& walls, MapPoint cell, MapPoint step) {
    std::vector<int> found;
    for (cell = {cell.x + step.x, cell.y + step.y}; walls.at(cell); cell = {cell.x + step.x, cell.y + step.y})
        found.push_back(walls.at(cell));
    return found;
}

}  // namespace

WallRow getInlineWall(const WallMap& walls, MapPoint cell) {
    const bool alongX = walls.at({cell.x - 1, cell.y}) || walls.at({cell.x + 1, cell.y});
    const MapPoint step = alongX ? MapPoint{1, 0} : MapPoint{0, 1};
    return {wallsFrom(walls, cell, {-step.x, -step.y}), wallsFrom(walls, cell, step)};
}
