#include "scene/map/walk_grid.h"

#include <algorithm>

#include "core/random.h"
#include "player/building/building.h"

namespace {

constexpr MapPoint gridSize{fineGridWidth, fineGridWidth};

}  // namespace

WalkGrid::Floor WalkGrid::at(MapPoint cell) const {
    return onGrid(cell, fineGridWidth) ? static_cast<Floor>(floors_[indexOf(cell, fineGridWidth)]) : Built;
}

void WalkGrid::setPatherGrid(const Build_Model& model) {
    floors_.assign(static_cast<std::size_t>(fineGridWidth) * fineGridWidth, Open);
    beside_.clear();
    for (const auto& [id, record] : model.buildList) layFloor(record);
    around_.resetMap(floors_, gridSize);
    std::string withoutWalls = floors_;
    std::ranges::replace(withoutWalls, char(Wall), char(Open));
    overWalls_.resetMap(withoutWalls, gridSize);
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
                floors_[indexOf(cell, fineGridWidth)] = record.bId == WALL ? Wall : Built;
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
    for (Pather* pather : {&around_, &overWalls_}) {
        const auto points = pather->getPoints({from.x - 1, from.y - 1}, {to.x - 1, to.y - 1});
        if (points.empty()) continue;
        std::vector<MapPoint> way;
        for (const auto& point : points.subspan(1)) way.push_back({point.x + 1, point.y + 1});
        return way;
    }
    return {};
}
