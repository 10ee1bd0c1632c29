#include "player/building/map_occupancy.h"

#include <gtest/gtest.h>

TEST(MapOccupancy, BuildingsStandOnTheGridAndNotOnEachOther) {
    MapOccupancy map;
    map.cover({{10, 10}, 3}, 7);
    struct {
        Footprint place;
        bool stands;
    } const cases[] = {{{{7, 10}, 3}, true},   {{{8, 10}, 3}, false},  {{{13, 13}, 3}, true},
                       {{{12, 12}, 3}, false}, {{{2, 3}, 3}, false},   {{{3, 3}, 3}, true},
                       {{{40, 40}, 4}, true},  {{{41, 40}, 1}, false}, {{{0, 0}, 1}, false}};
    for (const auto& [place, stands] : cases)
        EXPECT_EQ(map.canStand(place), stands) << place.anchor.x << ',' << place.anchor.y << " side " << place.side;
    map.free({{10, 10}, 3});
    EXPECT_TRUE(map.canStand({{12, 12}, 3}));
}

TEST(MapOccupancy, FingerMeansTheBuildingUnderOrBesideIt) {
    MapOccupancy map;
    map.cover({{10, 10}, 1}, 1);
    map.cover({{12, 12}, 1}, 2);
    map.cover({{2, 20}, 1}, 3);
    struct {
        MapPoint finger;
        std::int64_t building;
    } const cases[] = {{{10, 10}, 1},
                       {{11, 11}, 1},
                       {{12, 11}, 2},
                       {{9, 9}, 1},
                       {{8, 8}, MapOccupancy::none},
                       {{1, 20}, MapOccupancy::none},
                       {{3, 20}, 3},
                       {{0, 0}, MapOccupancy::none}};
    for (const auto& [finger, building] : cases)
        EXPECT_EQ(map.touched(finger), building) << finger.x << ',' << finger.y;
}

TEST(MapOccupancy, FingerGrabsSmallBuildingsAllAround) {
    MapOccupancy map;
    map.cover({{14, 10}, 1}, 5);
    struct {
        MapPoint finger, anchor;
        int side;
        bool grabs;
    } const cases[] = {{{7, 7}, {10, 10}, 3, true},   {{11, 11}, {10, 10}, 3, true}, {{6, 8}, {10, 10}, 3, false},
                       {{6, 8}, {10, 10}, 4, false},  {{11, 11}, {10, 10}, 4, true}, {{14, 10}, {13, 10}, 3, false},
                       {{40, 9}, {40, 10}, 1, false}, {{40, 10}, {40, 10}, 1, true}, {{41, 10}, {39, 10}, 1, false}};
    for (const auto& [finger, anchor, side, expected] : cases)
        EXPECT_EQ(grabs(finger, {anchor, side}, 1, map), expected) << finger.x << ',' << finger.y << " side " << side;
}
