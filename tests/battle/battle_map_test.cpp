/*
 * Checks how a battle map picks a target and the way to it, on small maps drawn as text. A drawing
 * becomes a map and a starting cell, a flood fill searches from there, and then the attack point
 * and the path are read from the map. The later tests keep one map and change it between searches,
 * to see that other attackers and fallen buildings alter the next answer.
 */
#include "pather/battle_map.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string_view>

namespace {

// One drawing, what the searcher is like, and what it should find. A target of {-1, -1} with 0
// cells means that nothing was found.
struct Case {
    const char* about;
    std::string_view map;  // 10 wide; '#' wall, 'h' home, 'd' defence, 'D' defender, 'F' flying one, '@' who searches
    TargetSearch search;
    MapPoint target;
    // One end isn't counted: from column 0 to a target in column 5 makes 5 cells, and 3 with a
    // reach of 3.
    std::size_t cells;  // of the path to it
};

// Writes the cell of '@' to `from` and leaves `from` alone if the drawing has none. The map itself
// keeps no trace of the searcher.
BattleMap mapOf(std::string_view drawing, MapPoint& from) {
    BattleMap map;
    // The height follows from the length, so each row must be exactly 10 wide: 20 characters make
    // 2 rows.
    map.init(10, static_cast<int>(drawing.size()) / 10);
    for (int i = 0; i < static_cast<int>(drawing.size()); ++i) {
        // Character 13 lands on {3, 1}.
        const MapPoint cell{i % 10, i / 10};
        switch (drawing[static_cast<std::size_t>(i)]) {
            case '#': map.setCellInfo(cell, BattleMap::Wall, 18, 4, 6); break;
            case 'h': map.setCellInfo(cell, BattleMap::Building, 1, 1, 0); break;
            // The 16 and the 3 are what the cases with target codes 100016 and 200003 look for;
            // 'h' has neither number, so it is passed over although it stands nearer.
            case 'd': map.setCellInfo(cell, BattleMap::Building, 16, 3, 0); break;
            case 'D': map.addSoldier(cell, 1, true, false); break;
            case 'F': map.addSoldier(cell, 1, true, true); break;
            case '@': from = cell; break;
            default: break;
        }
    }
    return map;
}

}  // namespace

TEST(BattleMap, FindsTargetAndWay) {
    // The two long walls differ by one open row at the bottom: without it the way leads through in
    // 6 cells, with it around in 12.
    const Case cases[]{
        {"the nearest building",
         "@....hh..d"
         "..........",
         {},
         {5, 0},
         5},
        {"from as far as it reaches", "@....hh..d", {.reach = 3}, {5, 0}, 3},
        {"what it prefers",
         "@....hh..."
         "........d.",
         {.targetCode = 200003},
         {8, 1},
         8},
        {"that building type first",
         "@....hh..."
         "........d.",
         {.targetCode = 100016},
         {8, 1},
         8},
        {"anything when nobody has what it prefers", "@....hh...", {.targetCode = 200003}, {5, 0}, 5},
        {"around a short wall",
         "...#......"
         "@..#..h..."
         "..........",
         {},
         {6, 1},
         6},
        {"through a long one",
         "...#......"
         "@..#..h..."
         "...#......"
         "...#......"
         "...#......"
         "...#......",
         {},
         {6, 1},
         6},
        {"over it when it flies",
         "...#......"
         "@..#..h...",
         {.wallsBlock = false, .flying = true},
         {6, 1},
         6},
        {"beside a wall, not along its top, when it jumps",
         "@#####h..."
         "..........",
         {.wallsBlock = false},
         {6, 0},
         7},
        {"around one that takes longer to break",
         "...#......"
         "@..#..h..."
         "...#......"
         "...#......"
         "...#......"
         "...#......"
         "..........",
         {},
         {6, 1},
         12},
        {"the wall that shuts something in, if it breaks walls",
         "@.#......."
         "....###..."
         "..h.#.#..."
         "....###...",
         {.wallBreaker = true},
         {4, 2},
         5},
        {"anything when no wall does",
         "@.h..#...."
         "..........",
         {.wallBreaker = true},
         {2, 0},
         2},
        {"no wall when it defends",
         "@...###..."
         "....#.#..."
         "....###...",
         {.wallBreaker = true, .defender = true},
         {-1, -1},
         0},
        {"a defender who stands nearer", "@..D..h...", {}, {3, 0}, 3},
        {"no defender above it", "@..F..h...", {}, {6, 0}, 6},
        {"unless it hits the air", "@..F..h...", {.hitsAir = true}, {3, 0}, 3},
        {"nobody left", "@.........", {}, {-1, -1}, 0},
        {"buildings are nothing to defenders", "@...h.....", {.defender = true}, {-1, -1}, 0},
    };
    for (const Case& its : cases) {
        // A copy, because the cases are const and mapOf fills in where the search starts.
        TargetSearch search = its.search;
        BattleMap map = mapOf(its.map, search.from);
        map.floodFill(search);
        EXPECT_EQ(map.getAttackPoint(), its.target) << its.about;
        EXPECT_EQ(map.getPoints().size(), its.cells) << its.about;
    }
}

// Six attackers search from the same cell. Each is entered on the map before the next one
// searches, which is what lets a later search avoid the earlier choices.
TEST(BattleMap, AttackersSpreadAroundTheirTarget) {
    MapPoint from;
    BattleMap map = mapOf(
        "@........."
        "....hhh..."
        "....hhh..."
        "..........",
        from);
    std::vector<MapPoint> stands;
    for (int i = 0; i < 6; ++i) {
        map.floodFill({.from = from});
        map.addAttacker(map.getAttackPoint(), 1);
        // The path ends where the attacker stands, not on the building he hits.
        stands.push_back(map.getPoints().back());
    }
    std::ranges::sort(stands, {}, [](MapPoint cell) { return cell.y * 10 + cell.x; });
    // `unique` only drops equal neighbours, hence the sorting. It returns the leftover tail, so
    // the distance to its beginning is the number of different cells.
    const auto again = std::ranges::unique(stands);
    EXPECT_GE(again.begin() - stands.begin(), 4);
}

TEST(BattleMap, AFallenBuildingOpensTheWay) {
    MapPoint from;
    BattleMap map = mapOf("@.d...h...", from);
    map.floodFill({.from = from});
    EXPECT_EQ(map.getAttackPoint(), (MapPoint{2, 0}));
    // The cell keeps its numbers and only turns free. In a map of one row the 6 cells to column 6
    // can only lead across it.
    map.setCellInfo({2, 0}, BattleMap::Free, 16, 3, 0);
    map.floodFill({.from = from});
    EXPECT_EQ(map.getAttackPoint(), (MapPoint{6, 0}));
    EXPECT_EQ(map.getPoints().size(), 6u);
}
