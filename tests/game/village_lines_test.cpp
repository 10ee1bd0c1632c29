#include <gtest/gtest.h>

#include "player/building/building.h"
#include "scene/map/base_border.h"
#include "scene/map/placement_search.h"
#include "scene/map/wall_rows.h"

namespace {

Build_Model wallsOn(std::initializer_list<MapPoint> cells) {
    Build_Model model;
    int id = 0;
    for (const auto cell : cells) {
        ++id;
        model.buildList[id] = {.serverId = id, .bId = WALL, .pos = getNumByMapPoint(cell.x, cell.y), .lev = 1};
    }
    return model;
}

}  // namespace

TEST(WallRows, AreStraightWithoutGapsAndPreferTheLineAlongX) {
    const Build_Model model = wallsOn({{5, 5}, {6, 5}, {7, 5}, {9, 5}, {6, 6}, {6, 7}, {40, 5}, {1, 6}});
    const WallMap walls(model);
    const WallRow corner = getInlineWall(walls, {6, 5});
    EXPECT_EQ(corner.before, std::vector{1});
    EXPECT_EQ(corner.after, std::vector{3});
    const WallRow column = getInlineWall(walls, {6, 7});
    EXPECT_EQ(column.before, (std::vector{5, 2}));
    EXPECT_TRUE(getInlineWall(walls, {40, 5}).after.empty()) << "not around the edge of the grid";
}

TEST(WallRows, JoinTowardsTheUpperNeighbours) {
    const Build_Model model = wallsOn({{5, 5}, {6, 5}, {6, 4}, {6, 6}, {40, 4}, {1, 5}});
    const WallMap walls(model);
    EXPECT_EQ(walls.joint({6, 5}), 3);
    EXPECT_EQ(walls.joint({6, 6}), 1);
    EXPECT_EQ(walls.joint({5, 5}), 0);
    EXPECT_EQ(walls.joint({1, 5}), 0);
}

TEST(NewWalls, FollowTheLastTwoAndTurnAtTheSides) {
    MapOccupancy standing;
    WallLine line;
    const auto placed = [&](MapPoint cell) {
        standing.cover({cell, 1}, 1);
        return line.next(standing, cell);
    };
    EXPECT_EQ(placed({3, 5}), (MapPoint{2, 5})) << "the first free neighbour";
    EXPECT_EQ(placed({2, 5}), (MapPoint{1, 5})) << "straight on";
    EXPECT_EQ(placed({1, 5}), (MapPoint{1, 4})) << "along the side";
    EXPECT_EQ(placed({20, 20}), (MapPoint{19, 20})) << "elsewhere it starts anew";
    EXPECT_EQ(placed({20, 21}), (MapPoint{20, 22})) << "in the direction that the player chose";
}

TEST(FreePlace, IsNearTheMiddleAndFree) {
    MapOccupancy standing;
    EXPECT_EQ(checkCanBuild(standing, 3), (MapPoint{19, 19}));
    standing.cover({{40, 40}, 40}, 1);
    EXPECT_EQ(checkCanBuild(standing, 1), (MapPoint{40, 10}));
}

TEST(BaseBorder, SurroundsWhatIsBuilt) {
    const auto around = [](MapPoint only) {
        std::vector<std::tuple<int, int, BorderKind>> tiles;
        for (const auto& [cell, kind] : baseBorder([&](MapPoint at) { return at == only; }))
            tiles.emplace_back(cell.x, cell.y, kind);
        return tiles;
    };
    using enum BorderKind;
    EXPECT_EQ(around({10, 10}), (std::vector<std::tuple<int, int, BorderKind>>{{9, 9, LowXLowY},
                                                                               {10, 9, LowY},
                                                                               {11, 9, LowYHighX},
                                                                               {9, 10, LowX},
                                                                               {11, 10, HighX},
                                                                               {9, 11, HighYLowX},
                                                                               {10, 11, HighY},
                                                                               {11, 11, HighXHighY}}));
    EXPECT_EQ(around({1, 1}).front(), std::tuple(0, 0, LowXLowY)) << "also beside the grid";
}
