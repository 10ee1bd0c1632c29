#include "scene/map/map_selection.h"

#include <gtest/gtest.h>

namespace {

struct MapSelectionTest : testing::Test {
    MapOccupancy standing;
    MapSelection selection{standing};

    void SetUp() override {
        standing.cover(hall, 1);
        standing.cover(mine, 2);
        for (int x = 20; x <= 22; ++x) standing.cover({{x, 10}, 1}, x);
    }
    void pick(std::int64_t building, const Footprint& place) { selection.choose(building, place); }
    void pickRow() {
        pick(21, {{21, 10}, 1});
        selection.chooseRow({wall(20), wall(22)});
    }
    static HeldBuilding wall(int x) { return {x, 1, {x, 10}, {x, 10}, {x, 10}}; }

    const Footprint hall{{10, 10}, 4}, mine{{14, 10}, 3};
};

}  // namespace

TEST_F(MapSelectionTest, ATapMeansTheBuildingUnderTheFingerUnlessTheMapMoves) {
    EXPECT_FALSE(selection.press({9, 9}));
    EXPECT_EQ(selection.ready(), 1);
    selection.mapMoved();
    EXPECT_EQ(selection.ready(), MapOccupancy::none);
}

TEST_F(MapSelectionTest, ADraggedBuildingComesDownOnItsLastFreeCell) {
    pick(1, hall);
    ASSERT_TRUE(selection.press({10, 10}));
    EXPECT_TRUE(selection.drag({10, 20}));
    EXPECT_TRUE(selection.canStand());
    EXPECT_TRUE(selection.drag({14, 11})) << "onto the mine";
    EXPECT_FALSE(selection.canStand());
    selection.release();

    const auto dropped = selection.drop();
    EXPECT_TRUE(dropped.moved);
    EXPECT_EQ(dropped.buildings.front().rest, (MapPoint{10, 20}));
    EXPECT_EQ(standing.at({10, 20}), 1);
    EXPECT_EQ(standing.at({10, 10}), MapOccupancy::none);
    EXPECT_EQ(selection.state(), MapSelection::Idle);
}

TEST_F(MapSelectionTest, OutsideTheGridItFloatsAndCanBeCaughtAgain) {
    pick(2, mine);
    selection.press({14, 10});
    EXPECT_TRUE(selection.drag({41, 10}));
    EXPECT_TRUE(selection.outside());
    selection.release();
    EXPECT_FALSE(selection.press({14, 10}));
    EXPECT_TRUE(selection.press({43, 10}, true));
    EXPECT_FALSE(selection.drop().moved);
    EXPECT_EQ(standing.at({14, 10}), 2);
}

TEST_F(MapSelectionTest, WhatIsPutBackOrOnlyLookedAtHasNotMoved) {
    pick(1, hall);
    selection.press({10, 10});
    selection.drag({10, 20});
    selection.drag({10, 10});
    EXPECT_FALSE(selection.drop().moved);
    selection.choose(3, mine, true);
    EXPECT_TRUE(selection.press({14, 10})) << "an obstacle holds the finger";
    EXPECT_FALSE(selection.drag({20, 20})) << "and stays where it is";
}

TEST_F(MapSelectionTest, ANewBuildingBlocksNothingUntilItStands) {
    selection.place(4, {12, 10});
    EXPECT_FALSE(selection.canStand());
    EXPECT_TRUE(selection.press({12, 10}));
    EXPECT_TRUE(selection.drag({30, 30}));
    EXPECT_TRUE(selection.canStand());
    EXPECT_FALSE(selection.drag({2, 30})) << "its corner would leave the grid";
    EXPECT_EQ(standing.at({30, 30}), MapOccupancy::none);
}

TEST_F(MapSelectionTest, ARowMovesAsAWholeOrNotAtAll) {
    pickRow();
    selection.press({22, 10});
    selection.drag({12, 11});  // its left end would stand beside the mine, its right end in it
    selection.drag({12, 10});
    EXPECT_FALSE(selection.canStand());
    auto dropped = selection.drop();
    EXPECT_FALSE(dropped.moved);
    for (int x = 20; x <= 22; ++x) EXPECT_EQ(standing.at({x, 10}), x);

    pickRow();
    selection.press({20, 10});
    selection.drag({30, 30});
    dropped = selection.drop();
    EXPECT_TRUE(dropped.moved);
    EXPECT_EQ(standing.at({29, 30}), 20);
    EXPECT_EQ(standing.at({31, 30}), 22);
}

TEST_F(MapSelectionTest, FourTurnsBringARowBack) {
    pickRow();
    selection.rotateAllWall();
    EXPECT_EQ(selection.held()[1].cell, (MapPoint{21, 9}));
    EXPECT_EQ(selection.held()[2].cell, (MapPoint{21, 11}));
    for (int i = 0; i < 3; ++i) selection.rotateAllWall();
    EXPECT_EQ(selection.held()[1].cell, (MapPoint{20, 10}));
    EXPECT_TRUE(selection.drop().moved);
}
