/*
 * Holds the positions of one layout as copies of the village's records, and can tell what has
 * changed against the stored one. The warehouse isn't kept as a list: it is worked out from the
 * village and the map on each call, so the two can't drift apart.
 */
#include "scene/layout/layout_draft.h"

#include "player/building/map_occupancy.h"

LayoutDraft::LayoutDraft(const Build_Model& village, const Layout& stored, int slot) : village_(village), slot_(slot) {
    arrange(stored);
}

void LayoutDraft::arrange(const Layout& layout) {
    onMap_.buildList.clear();
    MapOccupancy standing;
    // Obstacles cover their ground first, so an entry of the layout that overlaps one is skipped
    // and its building stays in the warehouse. Of two entries that overlap, the earlier one keeps
    // the place.
    for (const auto& [id, record] : village_.buildList) {
        if (!isObstacle(record) || !isVillageLayout(slot_)) continue;
        onMap_.buildList[id] = record;
        standing.cover(placeOf(record), id);
    }
    for (const auto& [id, entry] : layout) {
        const BuildRecord* record = village_.find(id);
        if (!record || !isInWarehouse(*record)) continue;
        const Footprint plot{{entry.pos_x, entry.pos_y}, placeOf(*record).side};
        if (!standing.canStand(plot)) continue;
        place(id, plot.anchor);
        standing.cover(plot, id);
    }
}

bool LayoutDraft::isInWarehouse(const BuildRecord& record) const {
    return !onMap_.find(record.serverId) && record.configData() && !isObstacle(record);
}

std::map<int, int> LayoutDraft::warehouse() const {
    std::map<int, int> counts;
    for (const auto& [id, record] : village_.buildList)
        if (isInWarehouse(record)) ++counts[warehouseKey(record)];
    return counts;
}

int LayoutDraft::getServerIdByType(int key) const {
    for (const auto& [id, record] : village_.buildList)
        if (warehouseKey(record) == key && isInWarehouse(record)) return id;
    return 0;
}

const BuildRecord& LayoutDraft::place(int building, MapPoint cell) {
    // The building must exist in the village, or at() throws. A copy that is on the map already is
    // replaced.
    BuildRecord& record = onMap_.buildList[building] = village_.buildList.at(building);
    record.pos = getNumByMapPoint(cell.x, cell.y);
    return record;
}

void LayoutDraft::move(std::span<const p_building_pos> places) {
    for (const auto& place : places)
        if (BuildRecord* record = onMap_.find(place.index)) record->pos = getNumByMapPoint(place.pos_x, place.pos_y);
}

void LayoutDraft::removeAll() {
    removeAllFlag_ = true;
    arrange({});
}

// If A was moved, B put away and C left alone, pos holds A and index_list holds B. After removeAll
// the edit asks for a reset instead, so every placed building is sent, even one back on its old
// cell.
c2s_edit_layout LayoutDraft::changesTo(const Layout& stored) const {
    c2s_edit_layout edit{.layout_index = slot_};
    if (removeAllFlag_) edit.reset = true;
    for (const auto& [id, entry] : sceneBuildList()) {
        const auto before = stored.find(id);
        if (removeAllFlag_ || before == stored.end() || before->second != entry) edit.pos.push_back(entry);
    }
    for (const auto& [id, record] : village_.buildList)
        if (!removeAllFlag_ && isInWarehouse(record) && stored.contains(id)) edit.index_list.push_back(id);
    return edit;
}
