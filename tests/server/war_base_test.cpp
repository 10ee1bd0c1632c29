/*
 * Checks where warBaseOf puts a village's buildings: on their own cells while no war layout is in
 * use, otherwise where the layout says, with others moved out of the way.
 */
#include "server/village/war_base.h"

#include <gtest/gtest.h>

#include "support/design_tables.h"

TEST(WarBase, FollowsTheWarLayoutAndFindsRoomForWhatWasBuiltSince) {
    loadDesignTables();
    Build_Model village;
    village.buildList = {{1, {.serverId = 1, .bId = TOWN_HALL, .pos = getNumByMapPoint(20, 20), .lev = 1}},
                         {2, {.serverId = 2, .bId = WALL, .pos = getNumByMapPoint(10, 10), .lev = 1}},
                         {3, {.serverId = 3, .bId = 901, .pos = getNumByMapPoint(30, 30), .lev = 1}}};
    Build_Edit_Model layouts;
    layouts.formationList[4] = {{1, {1, 10, 10}}, {9, {9, 30, 5}}};  // 9 was cancelled
    const auto cellOf = [&](int id) { return getMapPointByNum(server::warBaseOf(village, layouts).at(id).pos); };

    EXPECT_EQ(cellOf(1), (MapPoint{20, 20})) << "no war layout is in use";
    // Building 3, of type 901, is left out.
    EXPECT_EQ(server::warBaseOf(village, layouts).size(), 2u);
    layouts.activeClan = 4;
    EXPECT_EQ(cellOf(1), (MapPoint{10, 10}));
    // The layout has no place for wall 2, and the town hall now stands on its cell (10, 10), so it
    // moves to (11, 10).
    EXPECT_EQ(cellOf(2), (MapPoint{11, 10}));
    EXPECT_EQ(server::warBaseOf(village, layouts).size(), 2u);
}
