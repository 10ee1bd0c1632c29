/*
 * Rebuilds a village around its town hall from the limits and levels in the config tables.
 * `Builder` clears out the other buildings, then finds a free place for each new one and enters it
 * in `standing_`, which later searches ask. Buildings go in before walls, so walls take only cells
 * that are left. Resources and gems are added at the end.
 */
#include "devtools/grown_village.h"

#include <algorithm>
#include <cmath>

#include "common/level_row.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "player/village.h"
#include "scene/map/map_occupancy.h"

namespace {

constexpr MapPoint middle{21, 21};

// Climbs while a next level exists and the town hall allows it. If levels 2, 3 and 4 need town
// halls 3, 5 and 11, a town hall of 10 gives 3. Level 1 is the least, even without a row for it.
int topLevel(int type, int townHallLevel) {
    int level = 1;
    for (const BuildRow* row; (row = g_CSVHashConfig.build.find(levelRow(type, level + 1))); ++level)
        if (row->NeedCampLevel > townHallLevel) break;
    return level;
}

class Builder {
public:
    Builder(Village& village, int townHallLevel) : village_(village), level_(townHallLevel) {
        std::erase_if(village.buildModel.buildList, [](const auto& entry) { return entry.second.bId != TOWN_HALL; });
        for (auto& [id, record] : village.buildModel.buildList) stand(record, {23, 23});
    }

    // As near to the middle as it goes, with a lane around it.
    void add(int type, int side) {
        // Searches square rings around the middle, from the nearest outwards; `i` runs along all
        // four sides at once. The first ring starts at 20, 20. If no ring has room, nothing is
        // added, since the record is made only once a place is found.
        for (int reach = 1; reach < gridWidth; ++reach)
            for (int i = -reach; i <= reach; ++i)
                for (const MapPoint step : {MapPoint{i, -reach}, {i, reach}, {-reach, i}, {reach, i}}) {
                    // One cell more than the building needs makes the lane: a side of 3 asks for 4
                    // by 4 cells.
                    const Footprint place{{middle.x + step.x, middle.y + step.y}, side + 1};
                    if (place.anchor.x < 36 && place.anchor.y < 36 && standing_.canStand(place))
                        return stand(record(type), place.anchor);
                }
    }
    void addWalls(int count) {
        // Goes along the four sides of one square together. Each pass can use up to four walls, so
        // `count` is checked again for each cell. Corners come up twice, as 3, 3 does in the first
        // pass; the second time the cell is already covered.
        for (int low = 3, high = 37, i = low; i <= high && count > 0; ++i)
            for (const MapPoint cell : {MapPoint{i, low}, {i, high}, {low, i}, {high, i}})
                if (count > 0 && standing_.canStand({cell, 1})) {
                    stand(record(WALL), cell);
                    --count;
                }
    }

private:
    BuildRecord& record(int type) {
        Build_Model& model = village_.buildModel;
        const int id = std::max(1, model.nextBuildServerId++);
        return model.buildList[id] = {.serverId = id, .bId = type};
    }
    void stand(BuildRecord& record, MapPoint anchor) {
        record.pos = getNumByMapPoint(anchor.x, anchor.y);
        record.lev = topLevel(record.bId, level_);
        record.bulletCount = ammunitionOf(*record.configData());
        const int resource = resourceOfProducer(record.bId);
        // Producers start half full.
        if (resource) record.stock(resource) = holdingOf(*record.configData()) / 2;
        // Must cover the same extra cell that `add` asked for, or the lanes would be built over.
        // Walls get none, so they can touch.
        standing_.cover({anchor, record.configData()->CoverRect + (record.bId == WALL ? 0 : 1)}, record.serverId);
    }

    Village& village_;
    int level_;
    MapOccupancy standing_;
};

}  // namespace

// One of each comes first: not all find room.
void growVillage(Village& village, int townHallLevel) {
    Builder builder(village, townHallLevel);
    constexpr int mostOfAKind = 7;
    // Each round adds at most one of a kind, the large ones first while there are still wide gaps.
    // A limit of 3 is met in rounds 0 to 2; limits above 7 are not used up.
    for (int i = 0; i < mostOfAKind; ++i)
        for (const int side : {5, 4, 3, 2, 1})
            for (const auto& limit : g_CSVConfig.buildlimit) {
                const BuildRow* row = g_CSVHashConfig.build.find(levelRow(limit.id, 1));
                // The town hall already stands, and the walls come after everything else.
                const bool special = limit.id == TOWN_HALL || limit.id == WALL;
                if (!special && row && row->CoverRect == side && i < limit.at(townHallLevel))
                    builder.add(limit.id, side);
            }
    builder.addWalls(g_CSVHashConfig.buildlimit.find(WALL)->at(townHallLevel));
    for (const int resource : {GOLD, WATER, OIL}) allocResourse(village, {resource, 2'000'000});
    village.gem = 5000;
}
