/*
 * Finds the ring of cells around the built land and which way each of them faces. `Lands` first
 * marks all built cells and their neighbours; only then can `kindOf` tell which neighbours of a
 * border cell lie outside. That set of neighbours, as eight bits, indexes a table made at compile
 * time from the patterns.
 */
#include "scene/map/base_border.h"

#include <array>
#include <string_view>

namespace {

// A border tile's kind follows from which of its eight neighbours lie outside, numbered in the order of
// getRangeByCenter. A pattern that isn't listed gives `None`.
struct Shape {
    BorderKind kind;
    std::string_view patterns;
};
constexpr Shape shapes[] = {
    {BorderKind::HighY, "567 67 56 6 3567 1567 367 156 36 16"},
    {BorderKind::LowY, "123 23 12 1237 2 237 125 27"},
    {BorderKind::LowXLowY, "12378 1278 238 1238 2378 128 278 28"},
    {BorderKind::HighYLowX, "15678 5678 678 1678 168 1568 568"},
    {BorderKind::LowX, "78 178 18 8 378 158 58"},
    {BorderKind::LowYHighX, "12345 1234 234 2345 12347 124 245 1245 24"},
    {BorderKind::HighXHighY, "34567 4567 3467 456 3456 346 467"},
    {BorderKind::HighX, "345 45 34 123678 4 347 145 47 14"},
};

// Digit n sets bit n - 1, so "28" becomes 2 + 128 = 130. A space stores the finished pattern; the
// last one has no space after it and is stored after the loop. Entries not listed stay 0, which is
// `None`.
constexpr std::array<BorderKind, 256> kinds = [] {
    std::array<BorderKind, 256> byNeighbours{};
    for (const auto& [kind, patterns] : shapes) {
        unsigned neighbours = 0;
        for (const char digit : patterns)
            if (digit == ' ') {
                byNeighbours[neighbours] = kind;
                neighbours = 0;
            } else {
                neighbours |= 1u << (digit - '1');
            }
        byNeighbours[neighbours] = kind;
    }
    return byNeighbours;
}();

// `Outside` must stay first: the zeroed array of `Lands` relies on it.
enum Land : char { Outside, Built, Border };

// The grid and one cell around it.
class Lands {
public:
    explicit Lands(const std::function<bool(MapPoint)>& isBuilt) {
        for (int y = 1; y <= gridWidth; ++y)
            for (int x = 1; x <= gridWidth; ++x)
                if (isBuilt({x, y})) settle({x, y});
    }
    Land at(MapPoint cell) const {
        // Border cells on the rim have neighbours beyond the array, and these count as outside.
        return cell.x < 0 || cell.y < 0 || cell.x >= width || cell.y >= width ? Outside
                                                                              : lands_[cell.y * width + cell.x];
    }
    // Around a single built cell, a border cell at a side has three neighbours outside and one at
    // a corner has five.
    BorderKind kindOf(MapPoint cell) const {
        unsigned outside = 0;
        const auto around = getRangeByCenter(cell);
        for (std::size_t i = 0; i < around.size(); ++i)
            if (at({around[i].x, around[i].y}) == Outside) outside |= 1u << i;
        return kinds[outside];
    }

    static constexpr int width = gridWidth + 2;

private:
    void settle(MapPoint cell) {
        lands_[cell.y * width + cell.x] = Built;
        // Only outside land turns into border, so built cells stay built in whatever order they
        // come. The indices need no check, as a built cell is at least one step from the array's
        // rim.
        for (const auto& next : getRangeByCenter(cell))
            if (Land& land = lands_[next.y * width + next.x]; land == Outside) land = Border;
    }
    std::array<Land, static_cast<std::size_t>(width) * width> lands_{};
};

}  // namespace

std::vector<BorderCell> baseBorder(const std::function<bool(MapPoint)>& isBuilt) {
    const Lands lands(isBuilt);
    std::vector<BorderCell> border;
    for (int y = 0; y < Lands::width; ++y)
        for (int x = 0; x < Lands::width; ++x)
            if (const MapPoint cell{x, y}; lands.at(cell) == Border) border.push_back({cell, lands.kindOf(cell)});
    return border;
}
