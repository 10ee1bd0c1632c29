/*
 * Finds an account's buildings by index or by type, looks up their design rows, and turns records
 * into messages and back. Decoding passes the level and the amounts through the sane helpers. The
 * seconds left of a job and the unstocked part travel in neither direction, so a freshly decoded
 * record has no running job.
 */
#include "player/building/building.h"

#include <algorithm>

#include "common/level_row.h"
#include "common/sane.h"

const BuildRow* BuildRecord::configData() const {
    const auto& rows = g_CSVHashConfig.build;
    const BuildRow* found = rows.find(levelRow(bId, lev));
    // This isn't limited to level 0: whichever level lacks a row borrows that of the next one. The
    // result is null when both are absent.
    return found ? found : rows.find(levelRow(bId, lev + 1));
}

BuildRecord* Build_Model::getBuildByServerID(int serverId) {
    const auto found = buildList.find(serverId);
    return found == buildList.end() ? nullptr : &found->second;
}

const BuildRecord* Build_Model::firstOf(int buildType) const {
    // The map is sorted by server index, so with several of a type this finds the lowest index.
    const auto found = std::ranges::find(buildList, buildType, [](const auto& entry) { return entry.second.bId; });
    return found == buildList.end() ? nullptr : &found->second;
}

int Build_Model::levelOf(int buildType) const {
    const BuildRecord* record = firstOf(buildType);
    return record ? record->lev : 0;
}

bool isHidden(int buildType) {
    const BuildRow* row = g_CSVHashConfig.build.find(levelRow(buildType, 1));
    return row && row->isDisplay > 0;
}

BuildRecord x_cf_decode_p_building_info(const p_building_info& building) {
    BuildRecord record;
    record.serverId = building.index;
    record.bId = building.type;
    record.pos = getNumByMapPoint(building.pos_x, building.pos_y);
    record.lev = saneLevel(building.level);
    record.gold = saneAmount(building.gold);
    record.water = saneAmount(building.water);
    record.oil = saneAmount(building.oil);
    record.state = building.status;
    record.bulletCount = saneAmount(building.energy);
    return record;
}

p_building_info x_cf_encode_p_building_info(const BuildRecord& record) {
    const MapPoint at = getMapPointByNum(record.pos);
    return {.type = record.bId,
            .index = record.serverId,
            .pos_x = at.x,
            .pos_y = at.y,
            .level = record.lev,
            .status = record.state,
            .gold = record.gold,
            .water = record.water,
            .oil = record.oil,
            .energy = record.bulletCount};
}
