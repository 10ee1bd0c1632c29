#pragma once

#include <map>
#include <span>

#include "common/level_row.h"
#include "player/building/layouts.h"

// Buildings of one kind and level share a card of the warehouse.
inline int warehouseKey(const BuildRecord& record) { return levelRow(record.bId, record.lev); }

// A layout while it is edited. It works on copies of the village's records, so nothing in the village changes. Whatever
// the village has and the map lacks is in the warehouse: no building can be lost, or be in both.
class LayoutDraft {
public:
    // What the stored layout lacks, or puts where something stands already, starts in the warehouse.
    LayoutDraft(const Build_Model& village, const Layout& stored, int slot);

    int slot() const { return slot_; }
    const Build_Model& onMap() const { return onMap_; }  // for a village slot, with the obstacles
    Layout sceneBuildList() const { return defaultFormation(onMap_.buildList); }
    std::map<int, int> warehouse() const;  // how many of each key
    int getServerIdByType(int key) const;  // the first of them in the warehouse; 0: none is left

    const BuildRecord& place(int building, MapPoint cell);  // out of the warehouse
    void move(std::span<const p_building_pos> places);
    void takeOff(int building) { onMap_.buildList.erase(building); }
    void removeAll();
    void lookAgain() { arrange(sceneBuildList()); }  // the village has other buildings now

    c2s_edit_layout changesTo(const Layout& stored) const;

private:
    void arrange(const Layout& layout);
    bool isInWarehouse(const BuildRecord& record) const;

    const Build_Model& village_;
    int slot_;
    Build_Model onMap_;
    bool removeAllFlag_ = false;
};
