#include "scene/layout/layout_draft.h"

#include <gmock/gmock.h>

#include "scene/layout/layout_rules.h"
#include "scene/map/placement_search.h"
#include "support/design_tables.h"

using testing::ElementsAre;
using testing::IsEmpty;

class LayoutRules : public testing::Test {
protected:
    enum { hall = 1, mine, otherMine, stone };

    LayoutRules() {
        loadDesignTables();
        add(hall, TOWN_HALL, {20, 20});
        add(mine, GOLD_MINE, {10, 10});
        add(otherMine, GOLD_MINE, {14, 10});
        add(stone, 901, {30, 30});
    }
    void add(int id, int type, MapPoint cell) {
        village.buildList[id] = {.serverId = id, .bId = type, .pos = getNumByMapPoint(cell.x, cell.y), .lev = 1};
    }
    Layout withMineAt(MapPoint cell) const {
        Layout layout = defaultFormation(village.buildList);
        layout[mine] = {mine, cell.x, cell.y};
        return layout;
    }

    Build_Model village;
};

TEST_F(LayoutRules, OnlyTheVillageMindsObstaclesAndTombstones) {
    village.tombList = {{1, 4, 34}};
    Layout lacking = withMineAt({5, 5}), withAGhost = withMineAt({5, 5});
    lacking.erase(hall);
    withAGhost[77] = {77, 30, 30};
    struct Case {
        Layout layout;
        LayoutFault atHome, atWar;
    };
    for (const auto& [layout, atHome, atWar] :
         {Case{withMineAt({5, 5}), LayoutFault::None, LayoutFault::None},
          Case{withAGhost, LayoutFault::None, LayoutFault::None},
          Case{lacking, LayoutFault::Unplaced, LayoutFault::Unplaced},
          Case{withMineAt({32, 32}), LayoutFault::UnderObstacle, LayoutFault::None},
          Case{withMineAt({5, 35}), LayoutFault::UnderTombstone, LayoutFault::None}}) {
        EXPECT_EQ(checkFormationState(village, layout, 2), atHome);
        EXPECT_EQ(checkFormationState(village, layout, 5), atWar);
    }
}

TEST_F(LayoutRules, WhatCannotStandStartsInTheWarehouse) {
    struct Case {
        MapPoint cell;
        int slot, stored;
    };
    for (const auto& [cell, slot, stored] : {Case{{5, 5}, 2, 0}, Case{{32, 32}, 2, mine}, Case{{32, 32}, 5, 0},
                                             Case{{15, 11}, 2, otherMine}, Case{{1, 5}, 2, mine}}) {
        const LayoutDraft draft(village, withMineAt(cell), slot);
        EXPECT_EQ(draft.getServerIdByType(levelRow(GOLD_MINE, 1)), stored) << cell.x << " in slot " << slot;
        EXPECT_EQ(draft.warehouse().size(), stored ? 1u : 0u);
        EXPECT_EQ(draft.onMap().find(stone) != nullptr, isVillageLayout(slot));
    }
}

TEST_F(LayoutRules, ASaveNamesWhatHasChangedOrEverythingAfterAClearing) {
    const Layout stored = defaultFormation(village.buildList);
    LayoutDraft draft(village, stored, 2);
    EXPECT_EQ(draft.changesTo(stored), c2s_edit_layout{.layout_index = 2});

    draft.move(std::vector<p_building_pos>{{mine, 5, 5}});
    draft.takeOff(otherMine);
    EXPECT_EQ(draft.changesTo(stored),
              (c2s_edit_layout{.layout_index = 2, .pos = {{mine, 5, 5}}, .index_list = {otherMine}}));

    draft.removeAll();
    draft.place(hall, {20, 20});
    EXPECT_EQ(draft.changesTo(stored), (c2s_edit_layout{.layout_index = 2, .pos = {{hall, 20, 20}}, .reset = true}));
    EXPECT_EQ(draft.warehouse().at(levelRow(GOLD_MINE, 1)), 2);
    EXPECT_EQ(defaultFormation(village.buildList), stored);
}

TEST(WallPath, RunsAlongTheNearestLineOfTheGridAndEndsAtItsSide) {
    using P = MapPoint;
    EXPECT_THAT(wallPath({10, 10}, {12, 10}), ElementsAre(P{11, 10}, P{12, 10}));
    EXPECT_THAT(wallPath({10, 10}, {8, 10}), ElementsAre(P{9, 10}, P{8, 10}));
    EXPECT_THAT(wallPath({10, 10}, {11, 13}), ElementsAre(P{10, 11}, P{10, 12}));
    EXPECT_THAT(wallPath({10, 2}, {12, 1}), ElementsAre(P{11, 2}, P{12, 2}, P{13, 2}));
    EXPECT_THAT(wallPath({39, 10}, {40, 9}), ElementsAre(P{40, 10}));
    EXPECT_THAT(wallPath({10, 10}, {13, 13}), IsEmpty());

    const MapOccupancy empty;
    WallLine line(WallLine::Ends);
    line.next(empty, {39, 10});
    EXPECT_FALSE(onGrid(line.next(empty, {40, 10})));
}
