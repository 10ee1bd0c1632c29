/*
 * Checks the path finder in two ways: against drawn maps with their expected paths, and against a
 * slow search that looks at every cell of random maps. The slow search shares no code with the
 * path finder, only the same rules for a step. Drawings become a path finder through one helper,
 * and the costs below serve both the slow search and the price of a path found.
 */
#include "pather/pather.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <queue>
#include <random>
#include <string>

namespace {

// The wall's 90 come on top of the step: straight onto a wall costs 100.
constexpr int straight = 10, diagonal = 14, wall = 90;

// The expected cells include start and goal; an empty list means that there is no path.
struct Way {
    const char* map;  // '.' free, 'w' a wall, '#' a floor
    MapPoint size, start, goal;
    std::vector<MapPoint> cells;
};

// Free cells are left as the new path finder has them. Any character but '.' and 'w' becomes a
// floor.
Pather patherOn(std::string_view map, MapPoint size) {
    Pather pather({}, size);
    for (int i = 0; i < static_cast<int>(map.size()); ++i)
        if (const char cell = map[static_cast<std::size_t>(i)]; cell != '.')
            pather.setCell({i % size.x, i / size.x}, cell == 'w' ? Pather::Wall : Pather::Floor);
    return pather;
}

// What a step costs; -1 where none is possible.
int stepOn(const std::string& map, int width, MapPoint from, MapPoint to) {
    const auto at = [&](int x, int y) { return map[static_cast<std::size_t>(y * width + x)]; };
    const int dx = std::abs(to.x - from.x), dy = std::abs(to.y - from.y);
    // Staying in place isn't a step either. Only the cell entered is looked at, so a path may
    // start on a floor and leave it.
    if (std::max(dx, dy) != 1 || at(to.x, to.y) == '#') return -1;
    // A diagonal step needs both cells beside it free; a wall there stops it just as a floor does.
    if (dx + dy == 2 && (at(from.x, to.y) != '.' || at(to.x, from.y) != '.')) return -1;
    return (dx + dy == 2 ? diagonal : straight) + (at(to.x, to.y) == 'w' ? wall : 0);
}

// The cost of the cheapest path, found by looking at every cell; -1: there is none.
int cheapest(const std::string& map, int width, MapPoint start, MapPoint goal) {
    std::vector<int> best(map.size(), -1);
    using Open = std::pair<int, int>;
    std::priority_queue<Open, std::vector<Open>, std::greater<>> open;
    open.push({0, start.y * width + start.x});
    while (!open.empty()) {
        const auto [cost, cell] = open.top();
        open.pop();
        // A cell can be queued several times with different costs; the later, dearer ones are
        // dropped here.
        if (best[static_cast<std::size_t>(cell)] >= 0) continue;
        best[static_cast<std::size_t>(cell)] = cost;
        const MapPoint here{cell % width, cell / width};
        for (int y = std::max(0, here.y - 1); y <= std::min(width - 1, here.y + 1); ++y)
            for (int x = std::max(0, here.x - 1); x <= std::min(width - 1, here.x + 1); ++x)
                if (const int step = stepOn(map, width, here, {x, y}); step > 0)
                    open.push({cost + step, y * width + x});
    }
    return best[static_cast<std::size_t>(goal.y * width + goal.x)];
}

}  // namespace

TEST(Pather, WalksWhereItCanAndSaysWhereItCannot) {
    // Start and goal may lie on a floor, but a floor between them shuts the way. Points off the
    // map give an empty path, and a start that is the goal gives one cell.
    const Way ways[] = {
        {"...."
         "....",
         {4, 2},
         {0, 0},
         {3, 0},
         {{0, 0}, {1, 0}, {2, 0}, {3, 0}}},
        {".#."
         "...",
         {3, 2},
         {0, 0},
         {2, 0},
         {{0, 0}, {0, 1}, {1, 1}, {2, 1}, {2, 0}}},                 // no corner is cut
        {"..#", {3, 1}, {0, 0}, {2, 0}, {{0, 0}, {1, 0}, {2, 0}}},  // into a building
        {"#..", {3, 1}, {0, 0}, {2, 0}, {{0, 0}, {1, 0}, {2, 0}}},  // and out of one
        {".#.", {3, 1}, {0, 0}, {2, 0}, {}},
        {"...", {3, 1}, {0, 0}, {3, 0}, {}},
        {"...", {3, 1}, {-1, 0}, {2, 0}, {}},
        {"...", {3, 1}, {1, 0}, {1, 0}, {{1, 0}}},
        {".ww.", {4, 1}, {0, 0}, {3, 0}, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}},
        {"####"
         "####"
         "####"
         "....",
         {4, 4},
         {1, 1},
         {3, 3},
         {{1, 1}, {1, 2}, {1, 3}, {2, 3}, {3, 3}}},  // off a floor by the nearest side
        {"wwwwww."
         "#.w..w.",
         {7, 2},
         {0, 1},
         {6, 1},
         {{0, 1}, {1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}, {6, 1}}},  // across walls, not along their tops
    };
    for (const Way& way : ways) {
        Pather pather = patherOn(way.map, way.size);
        const auto path = pather.getPoints(way.start, way.goal);
        EXPECT_EQ(std::vector(path.begin(), path.end()), way.cells) << way.map;
    }
}

// Two hundred maps with a fixed seed, so a failing round can be repeated.
TEST(Pather, NoPathIsLongerThanNeeded) {
    constexpr int width = 30;
    std::mt19937 random(7);
    int around = 0, over = 0;
    for (int round = 0; round < 200; ++round) {
        std::string map(width * width, '.');
        // Of 20 values, three make a wall and three a floor: about 15 % each, with the rest free.
        for (char& cell : map)
            if (const auto chance = random() % 20; chance < 6) cell = chance < 3 ? 'w' : '#';
        // Start and goal must be free, whatever chance put there.
        map.front() = map.back() = '.';
        Pather pather = patherOn(map, {width, width});
        const auto path = pather.getPoints({0, 0}, {width - 1, width - 1});
        int cost = path.empty() ? -1 : 0;
        for (std::size_t i = 1; i < path.size(); ++i) {
            const int step = stepOn(map, width, path[i - 1], path[i]);
            ASSERT_GT(step, 0) << "round " << round;
            cost += step;
        }
        // With walls turned to floors, the slow search finds only ways that break none. If there
        // is one, the path finder has to take it, even where going through a wall would cost less.
        // Otherwise the cheapest way through walls counts, or -1 on both sides.
        std::string withoutWalls = map;
        std::ranges::replace(withoutWalls, 'w', '#');
        const int wayAround = cheapest(withoutWalls, width, {0, 0}, {width - 1, width - 1});
        EXPECT_EQ(cost, wayAround >= 0 ? wayAround : cheapest(map, width, {0, 0}, {width - 1, width - 1}))
            << "round " << round;
        ++(wayAround >= 0 ? around : over);
    }
    // Makes sure that the random maps really tried both kinds, more than 20 times each.
    EXPECT_GT(std::min(around, over), 20);
}
