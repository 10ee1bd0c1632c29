#include "scene/map/walk_grid.h"

#include <algorithm>

#include "core/random.h"
#include "player/building/building.h"

void WalkGrid::setPatherGrid(const Build_Model& model) {
    pather_.resetMap({}, {fineGridWidth, fineGridWidth});
    beside_.clear();
    for (const auto& [id, record] : model.buildList) layFloor(record);
}

// The floor lies in the middle of the plot; what is left around it is where people stand.
void WalkGrid::layFloor(const BuildRecord& record) {
    const BuildRow* row = record.configData();
    const MapPoint anchor = getMapPointByNum(record.pos);
    if (!row || !onGrid(anchor)) return;
    const int plot = 2 * row->CoverRect, margin = (plot - row->FloorArea) / 2;
    const auto isFloor = [&](int fromCorner) { return fromCorner >= margin && fromCorner < margin + row->FloorArea; };
    auto& beside = beside_[record.serverId];
    for (int i = 0; i < plot; ++i)
        for (int j = 0; j < plot; ++j) {
            const MapPoint cell{2 * anchor.x - i, 2 * anchor.y - j};
            if (!onGrid(cell, fineGridWidth)) continue;
            if (isFloor(i) && isFloor(j))
                pather_.setCell(fromZero(cell), record.bId == WALL ? Pather::Wall : Pather::Floor);
            else
                beside.push_back(cell);
        }
    // Every other row first: a crowd stands loosely.
    std::ranges::sort(beside, std::greater{}, [](MapPoint cell) {
        const int row = cell.x + cell.y;
        return std::pair(row % 2 == 0, row);
    });
    beside.resize(std::min(beside.size(), static_cast<std::size_t>(row->CoverRect * row->CoverRect)));
    if (beside.empty()) beside.push_back({std::min(2 * anchor.x + 1, fineGridWidth), 2 * anchor.y});
}

MapPoint WalkGrid::getRandomWalkNum(int building, Random& random) const {
    const auto known = beside_.find(building);
    if (known == beside_.end()) return {};
    return random.pick(known->second);
}

std::vector<MapPoint> WalkGrid::path(MapPoint from, MapPoint to) {
    std::vector<MapPoint> way;
    for (const MapPoint cell : pather_.getPoints(fromZero(from), fromZero(to))) way.push_back(fromOne(cell));
    if (!way.empty()) way.erase(way.begin());
    return way;
}
