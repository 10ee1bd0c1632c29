#include "pather/pather.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <functional>
#include <queue>
#include <random>
#include <string>

namespace {

struct Way {
    const char* map;  // '.' free
    MapPoint size, start, goal;
    std::vector<MapPoint> cells;
};

std::string asMap(std::string_view drawing) {
    std::string map(drawing);
    for (char& cell : map) cell = cell == '.' ? 'A' : 'F';
    return map;
}

// Straight steps cost 10, diagonal ones 14; -1 when two cells of a path don't touch or a corner is cut.
int lengthOf(std::span<const MapPoint> path, const std::string& map, int width) {
    const auto isFree = [&](int x, int y) { return map[static_cast<std::size_t>(y * width + x)] == 'A'; };
    int length = 0;
    for (std::size_t i = 1; i < path.size(); ++i) {
        const MapPoint a = path[i - 1], b = path[i];
        const int dx = std::abs(a.x - b.x), dy = std::abs(a.y - b.y);
        if (dx > 1 || dy > 1 || dx + dy == 0 || !isFree(b.x, b.y)) return -1;
        if (dx + dy == 2 && !(isFree(a.x, b.y) && isFree(b.x, a.y))) return -1;
        length += dx + dy == 2 ? 14 : 10;
    }
    return length;
}

// The length of the shortest path, found by looking at every cell.
int shortest(const std::string& map, int width, MapPoint start, MapPoint goal) {
    const int height = static_cast<int>(map.size()) / width;
    const auto isFree = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < width && y < height && map[static_cast<std::size_t>(y * width + x)] == 'A';
    };
    std::vector<int> best(map.size(), -1);
    using Open = std::pair<int, int>;
    std::priority_queue<Open, std::vector<Open>, std::greater<>> open;
    open.push({0, start.y * width + start.x});
    while (!open.empty()) {
        const auto [length, cell] = open.top();
        open.pop();
        if (best[static_cast<std::size_t>(cell)] >= 0) continue;
        best[static_cast<std::size_t>(cell)] = length;
        const int x = cell % width, y = cell / width;
        for (int dy = -1; dy <= 1; ++dy)
            for (int dx = -1; dx <= 1; ++dx)
                if (isFree(x + dx, y + dy) && isFree(x + dx, y) && isFree(x, y + dy))
                    open.push({length + (dx && dy ? 14 : 10), (y + dy) * width + x + dx});
    }
    return best[static_cast<std::size_t>(goal.y * width + goal.x)];
}

}  // namespace

TEST(Pather, WalksWhereItCanAndSaysWhereItCannot) {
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
    };
    for (const Way& way : ways) {
        Pather pather(asMap(way.map), way.size);
        const auto path = pather.getPoints(way.start, way.goal);
        EXPECT_EQ(std::vector(path.begin(), path.end()), way.cells) << way.map;
    }
}

TEST(Pather, NoPathIsLongerThanNeeded) {
    constexpr int width = 30;
    std::mt19937 random(7);
    Pather pather("", {width, width});
    for (int round = 0; round < 200; ++round) {
        std::string map(width * width, 'A');
        for (char& cell : map)
            if (random() % 10 < 3) cell = 'F';
        map.front() = map.back() = 'A';
        pather.resetMap(map, {width, width});
        const auto path = pather.getPoints({0, 0}, {width - 1, width - 1});
        const int needed = shortest(map, width, {0, 0}, {width - 1, width - 1});
        EXPECT_EQ(path.empty() ? -1 : lengthOf(path, map, width), needed) << "round " << round;
    }
}
