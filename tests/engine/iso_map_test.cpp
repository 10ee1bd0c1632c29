#include "engine/figure/iso_map.h"

#include <gtest/gtest.h>

#include "core/io/files.h"

TEST(IsoMap, CellsAndPointsLeadToEachOther) {
    const Files files("/nowhere", {PROJECT_DIR});
    for (const auto& [name, cells] :
         {std::pair{"res/scene/test_iso/normal.tmx", 40}, {"res/scene/test_iso/tiny.tmx", 80}}) {
        const IsoGrid grid = loadIsoMap(files, name)->grid();
        EXPECT_EQ(grid.size(), (Size{2560, 1280}));
        for (const Cell cell : {Cell{1, 1}, {cells, 1}, {1, cells}, {7, 12}, {cells, cells}}) {
            const Vec2 centre = grid.centre(cell);
            EXPECT_EQ(grid.cellAt(centre), cell);
            EXPECT_EQ(grid.cellAt(centre + Vec2{grid.tile.width * 0.49f, 0}), cell);
            EXPECT_EQ(grid.cellAt(centre + Vec2{0, grid.tile.height * 0.51f}), (Cell{cell.x - 1, cell.y - 1}));
        }
        EXPECT_EQ(grid.centre({1, 1}), (Vec2{1280, 1280 - grid.tile.height / 2}));
    }
}
