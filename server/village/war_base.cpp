#include "server/village/war_base.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

#include "player/building/building_rules.h"

namespace server {
namespace {

constexpr int cellCount = gridWidth * gridWidth;

class Base {
public:
    bool tryToPlace(const BuildRecord& record, int pos) {
        const BuildRow& row = *record.configData();
        if (!standsOnGrid(row, pos)) return false;
        const std::vector<int> cells = getRangeNumByNumAndRange(pos, row.CoverRect * row.CoverRect);
        if (std::ranges::any_of(cells, [&](int cell) { return taken_[cell]; })) return false;
        for (const int cell : cells) taken_[cell] = true;
        buildings[record.serverId] = record;
        buildings[record.serverId].pos = pos;
        return true;
    }

    BuildList buildings;

private:
    std::vector<bool> taken_ = std::vector<bool>(cellCount + 1);
};

std::vector<int> cellsAround(MapPoint middle) {
    std::vector<int> cells(cellCount);
    std::iota(cells.begin(), cells.end(), 1);
    std::ranges::sort(cells, {}, [middle](int cell) {
        const MapPoint at = getMapPointByNum(cell);
        return std::pair{std::abs(at.x - middle.x) + std::abs(at.y - middle.y), cell};
    });
    return cells;
}

BuildList asInTheVillage(const Build_Model& village) {
    BuildList buildings;
    for (const auto& [id, entry] : defaultFormation(village.buildList)) buildings[id] = *village.find(id);
    return buildings;
}

}  // namespace

BuildList warBaseOf(const Build_Model& village, const Build_Edit_Model& layouts) {
    const BuildList all = asInTheVillage(village);
    const auto saved = layouts.formationList.find(layouts.activeClan);
    if (saved == layouts.formationList.end()) return all;

    Base base;
    for (const auto& [id, entry] : saved->second)
        if (all.contains(id)) base.tryToPlace(all.at(id), getNumByMapPoint(entry.pos_x, entry.pos_y));
    for (const auto& [id, record] : all) {
        if (base.buildings.contains(id)) continue;
        for (const int cell : cellsAround(getMapPointByNum(record.pos)))
            if (base.tryToPlace(record, cell)) break;
    }
    return base.buildings.size() == all.size() ? base.buildings : all;  // the village has room for everything
}

}  // namespace server
