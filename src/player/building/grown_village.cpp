/*
 * Lays out a full village on an empty map and puts it in place of the old buildings. A Plan sets
 * the town hall in the middle, then closed wall rings, then the other buildings from large to
 * small, each as near to the middle as it fits, and at last the walls left over. If that fails
 * with free lanes between the buildings, a fresh Plan tries without them. The village is changed
 * after a plan has succeeded, so an exception from planning leaves it as it was.
 */
#include "player/building/grown_village.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <tuple>
#include <vector>

#include "common/level_row.h"
#include "player/building/building_rules.h"
#include "player/building/map_occupancy.h"
#include "player/building/storage_rules.h"
#include "player/village.h"

namespace {

constexpr int middle = gridWidth / 2;
constexpr int campsBeginAt = 22;  // army camps stand outside this square: what lies in it needs the walls more

int topLevel(int type, int townHallLevel) {
    if (type == TOWN_HALL) return townHallLevel;
    int level = 1;
    // Stops below the first level that needs a higher town hall, or at the last row. The result is
    // at least 1, even if level 1 needs more.
    for (const BuildRow* row; (row = g_CSVHashConfig.build.find(levelRow(type, level + 1))); ++level)
        if (row->NeedCampLevel > townHallLevel) break;
    return level;
}

// The type must have a row for level 1; buildingsAllowed filters out those without one.
const BuildRow& designOf(int type) { return *g_CSVHashConfig.build.find(levelRow(type, 1)); }
int sideOf(int type) { return designOf(type).CoverRect; }

// The cells along the edge of a square around the middle of the map, in one walk. Its side is even.
std::vector<MapPoint> ring(int side) {
    std::vector<MapPoint> cells;
    MapPoint cell{middle - side / 2 + 1, middle - side / 2 + 1};
    // Four runs of side - 1 steps, so that no corner comes twice: a side of 4 gives 12 cells.
    for (const MapPoint step : {MapPoint{1, 0}, {0, 1}, {-1, 0}, {0, -1}})
        for (int i = 1; i < side; ++i) {
            cells.push_back(cell);
            cell = {cell.x + step.x, cell.y + step.y};
        }
    return cells;
}

// The sides of the closed rings that this many walls make, from the inside out.
std::vector<int> wallRings(int walls) {
    constexpr int innermost = 12, apart = 8, widest = 34;  // a building of three cells fits between two
    const auto length = [](int side) { return 4 * (side - 1); };
    std::vector<int> sides;
    // A ring is closed here only if the walls also suffice for the next one. The rest make the
    // outermost: 125 walls give a ring of 12 for 44, and the remaining 81 a ring of 20 for 76,
    // with 5 left over.
    for (int side = innermost; walls >= length(side) + length(side + apart); side += apart) {
        sides.push_back(side);
        walls -= length(side);
    }
    // The largest even side that the walls can close, up to the cap.
    if (walls > 0) sides.push_back(std::min((walls / 4 + 1) / 2 * 2, widest));
    return sides;
}

// The large ones first, since the small ones fill the gaps; of one size, defences and storages get the middle.
std::vector<int> buildingsAllowed(int townHallLevel) {
    std::vector<int> types;
    for (const auto& limit : g_CSVConfig.buildlimit)
        if (limit.id != TOWN_HALL && limit.id != WALL && g_CSVHashConfig.build.find(levelRow(limit.id, 1)))
            types.insert(types.end(), static_cast<std::size_t>(limit.at(townHallLevel)), limit.id);
    std::ranges::sort(types, {}, [](int type) {
        const bool guarded = resourceOfStorage(type) || designOf(type).Type == DEFENCE_CATEGORY;
        // Sorts ascending, hence the minus and the negation. The type comes last, so that the
        // order is the same on every run.
        return std::tuple(-sideOf(type), !guarded, type);
    });
    return types;
}

class Plan {
public:
    // `lane`: free cells between two buildings.
    Plan(const Build_Model& before, int townHallLevel, int lane) : level_(townHallLevel), lane_(lane) {
        // The hall keeps its index and new buildings count on from the old next one, so no index
        // used before is given to another building.
        model.nextBuildServerId = std::max(1, before.nextBuildServerId);
        const BuildRecord* hall = before.firstOf(TOWN_HALL);
        // The anchor is the highest corner, so half a side is added to centre the hall.
        const int reach = sideOf(TOWN_HALL) / 2;
        stand(hall ? hall->serverId : model.nextBuildServerId++, TOWN_HALL, {middle + reach, middle + reach});
    }

    // False when something finds no room.
    bool buildAll() {
        const std::vector<int> rings = wallRings(wallsLeft_);
        // The rings come before the buildings, which must then find room around them.
        for (const int side : rings) addWalls(side);
        for (const int type : buildingsAllowed(level_))
            if (!add(type)) return false;
        // What is left goes on squares from the outermost ring outwards, two cells wider each
        // time.
        for (int side = rings.empty() ? 2 : rings.back(); side <= gridWidth; side += 2) addWalls(side);
        return wallsLeft_ == 0;
    }

    Build_Model model;

private:
    // Puts a building as near to the middle as there is room for it.
    bool add(int type) {
        const int side = sideOf(type);
        for (int square = type == ARMY_CAMP ? campsBeginAt : 2; square <= gridWidth + side; square += 2)
            for (const MapPoint centre : ring(square)) {
                const MapPoint anchor{centre.x + side / 2, centre.y + side / 2};
                // Two maps are asked: the true cells, walls included, and the cells widened by the
                // lane, where walls are absent. So a building may touch a wall but not another
                // building. With a lane of 1, a building of 3 at 10 blocks 7 to 10, and the next
                // can stand at 14, leaving 11 free.
                if (!standing_.canStand({anchor, side}) || !withLanes_.canStand({anchor, side + lane_})) continue;
                stand(model.nextBuildServerId++, type, anchor);
                return true;
            }
        return false;
    }

    void addWalls(int side) {
        for (const MapPoint cell : ring(side)) {
            if (wallsLeft_ == 0 || !standing_.canStand({cell, 1})) continue;
            stand(model.nextBuildServerId++, WALL, cell);
            --wallsLeft_;
        }
    }

    void stand(int id, int type, MapPoint anchor) {
        BuildRecord& record = model.buildList[id];
        record = {.serverId = id, .bId = type, .pos = getNumByMapPoint(anchor.x, anchor.y)};
        // The level must be set before configData is used below, since ammunition and holding come
        // from that level's row.
        record.lev = topLevel(type, level_);
        record.bulletCount = ammunitionOf(*record.configData());
        if (const int resource = resourceOfProducer(type)) record.stock(resource) = holdingOf(*record.configData()) / 2;
        standing_.cover({anchor, sideOf(type)}, id);
        if (type != WALL) withLanes_.cover({anchor, sideOf(type) + lane_}, id);
    }

    int level_, lane_;
    // Reads level_, so it must stay declared after it.
    int wallsLeft_ = g_CSVHashConfig.buildlimit.find(WALL)->at(level_);
    MapOccupancy standing_, withLanes_;
};

Build_Model grownBuildings(const Build_Model& before, int townHallLevel) {
    for (const int lane : {1, 0})
        if (Plan plan(before, townHallLevel, lane); plan.buildAll()) return std::move(plan.model);
    throw std::runtime_error("what the town hall allows finds no room on the map");
}

}  // namespace

void growVillage(Village& village, int townHallLevel) {
    if (!g_CSVHashConfig.build.find(levelRow(TOWN_HALL, townHallLevel)))
        throw std::runtime_error("there is no town hall of level " + std::to_string(townHallLevel));
    Build_Model grown = grownBuildings(village.buildModel, townHallLevel);
    // The list and the next index are replaced; the rest of the building model stays.
    village.buildModel.buildList = std::move(grown.buildList);
    village.buildModel.nextBuildServerId = grown.nextBuildServerId;
    resetPlayerResourse(village);
    // Comes after the reset, so that the goods are given to the new buildings' stores.
    for (const int resource : {GOLD, WATER, OIL}) allocResourse(village, {resource, 2'000'000});
    village.gem = 5000;
}
