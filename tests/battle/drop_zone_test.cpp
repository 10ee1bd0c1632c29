/*
 * Checks on which cells units may be set down, by a single tap and while the finger is held.
 * Holding is stricter than tapping near buildings and on hidden things. The second test covers
 * villages whose walls leave no ordinary place.
 */
#include "battle/order/drop_zone.h"

#include <gtest/gtest.h>

#include "support/battle_village.h"
#include "support/design_tables.h"

TEST(DropZone, KeepsUnitsOffTheVillageAndItsBorder) {
    loadDesignTables();
    // A hall on 10..13, a cannon on 16..18 with a lane between them, a bomb, a hidden tower
    const DropZone zone(
        villageOf({{TOWN_HALL, 1, {13, 13}}, {CANNON, 1, {18, 13}}, {BOMB, 1, {30, 30}}, {HIDDEN_TOWER, 1, {36, 36}}}));
    struct Case {
        MapPoint cell;
        bool tap, held;
        const char* about;
    };
    // {9, 12} and {14, 12} both touch the hall, but only the one between two buildings refuses a
    // tap. Traps and hidden towers take taps and refuse only holding.
    for (const Case& its : {Case{{12, 12}, false, false, "the hall"},
                            {{9, 12}, true, false, "just inside the border"},
                            {{8, 12}, true, true, "outside"},
                            {{14, 12}, false, false, "the lane"},
                            {{30, 30}, true, false, "on a trap"},
                            {{36, 35}, true, false, "on the hidden tower"},
                            {{40, 1}, true, true, "a corner of the map"}}) {
        EXPECT_EQ(zone.takesTap(its.cell), its.tap) << its.about;
        EXPECT_EQ(zone.takesHeld(its.cell), its.held) << its.about;
    }
}

TEST(DropZone, NoVillageIsSealed) {
    loadDesignTables();
    // Walls all along every third line leave no cell that isn't beside one.
    std::vector<Stands> walls;
    // Rows 2, 5, 8 and so on are walled, but columns 1 and gridWidth stay open: the ring where
    // units can still land.
    for (int y = 2; y < gridWidth; y += 3)
        for (int x = 2; x < gridWidth; ++x) walls.push_back({WALL, 1, {x, y}});
    const DropZone striped(villageOf(walls));
    EXPECT_TRUE(striped.takesTap({1, 20}) && striped.takesHeld({1, 20})) << "the outermost ring";
    EXPECT_FALSE(striped.takesTap({20, 21}) || striped.takesHeld({20, 21})) << "a lane inside";

    // Walls up the ring too; the corners are added twice. With no open cell left outside, the
    // lanes inside, refused before, must take units.
    for (int i = 1; i <= gridWidth; ++i)
        for (const MapPoint cell : {MapPoint{i, 1}, {i, gridWidth}, {1, i}, {gridWidth, i}})
            walls.push_back({WALL, 1, cell});
    const DropZone full(villageOf(walls));
    EXPECT_TRUE(full.takesTap({20, 21}) && full.takesHeld({20, 21})) << "a lane inside, with the ring built up";
    EXPECT_FALSE(full.takesTap({1, 20}) || full.takesHeld({1, 20})) << "a wall of the ring";
}
