/*
 * Converts between points on the map and cells of two slanted grids, and turns directions into
 * facing numbers. A cell's x grows towards the lower right and its y towards the lower left; a
 * village cell holds two by two path cells. Points become cells through unroundedCellAt, whose
 * callers differ in rounding and clamping. Facings come from sectorOf, which compares a direction
 * with a list of borders, and its callers renumber the sector.
 */
#include "battle/ground.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "common/constants_map.h"

namespace {

constexpr double cellWidth = tilePngSize[0], cellHeight = tilePngSize[1];
constexpr Offset gridCorner{tileMapDiff_X, tileMapDiff_Y};

constexpr double cross(Offset a, Offset b) { return a.x * b.y - a.y * b.x; }

// Where one sector ends and the next begins, counter-clockwise.
constexpr std::array<Offset, 8> borders8{{{0.92388, 0.382683},
                                          {0.382683, 0.92388},
                                          {-0.382683, 0.92388},
                                          {-0.92388, 0.382683},
                                          {-0.92388, -0.382683},
                                          {-0.382683, -0.92388},
                                          {0.382683, -0.92388},
                                          {0.92388, -0.382683}}};
// Borders at 30, 90, 150, 210 and 330 degrees: the sector that faces down is twice as wide as the
// others.
constexpr std::array<Offset, 5> borders5{
    {{0.866025, 0.5}, {0, 1}, {-0.866025, 0.5}, {-0.866025, -0.5}, {0.866025, -0.5}}};
constexpr std::array<Offset, 36> borders36{{{1, 0},
                                            {0.984808, 0.173648},
                                            {0.939693, 0.34202},
                                            {0.866025, 0.5},
                                            {0.766044, 0.642788},
                                            {0.642788, 0.766044},
                                            {0.5, 0.866025},
                                            {0.34202, 0.939693},
                                            {0.173648, 0.984808},
                                            {0, 1},
                                            {-0.173648, 0.984808},
                                            {-0.34202, 0.939693},
                                            {-0.5, 0.866025},
                                            {-0.642788, 0.766044},
                                            {-0.766044, 0.642788},
                                            {-0.866025, 0.5},
                                            {-0.939693, 0.34202},
                                            {-0.984808, 0.173648},
                                            {-1, 0},
                                            {-0.984808, -0.173648},
                                            {-0.939693, -0.34202},
                                            {-0.866025, -0.5},
                                            {-0.766044, -0.642788},
                                            {-0.642788, -0.766044},
                                            {-0.5, -0.866025},
                                            {-0.34202, -0.939693},
                                            {-0.173648, -0.984808},
                                            {0, -1},
                                            {0.173648, -0.984808},
                                            {0.34202, -0.939693},
                                            {0.5, -0.866025},
                                            {0.642788, -0.766044},
                                            {0.766044, -0.642788},
                                            {0.866025, -0.5},
                                            {0.939693, -0.34202},
                                            {0.984808, -0.173648}}};

// A sector includes its first border but not its second, and must span less than half a turn for
// the signs to tell. Straight up, {0, 1}, falls between borders8[1] and borders8[2] and gives 1.
// The last sector wraps round to the first border and is what remains, so a zero direction lands
// there too.
int sectorOf(std::span<const Offset> borders, Offset direction) {
    for (std::size_t i = 0; i + 1 < borders.size(); ++i)
        if (cross(borders[i], direction) >= 0 && cross(borders[i + 1], direction) < 0) return static_cast<int>(i);
    return static_cast<int>(borders.size()) - 1;
}

// Path cell n covers the values above n - 1 up to n.
Offset unroundedCellAt(Offset point) {
    const Offset on = point - gridCorner;
    // Undoes getPositionByXY: the middle of cell (3, 1) has down 1.5 and right 1, which makes 2.5
    // and 0.5, and rounding up gives 3 and 1 again. fineGridWidth / 2 divides whole numbers, so
    // the width has to be even.
    const double down = fineGridWidth - on.y / (cellHeight / 2), right = on.x / (cellWidth / 2) - fineGridWidth / 2;
    return {down + right, down - right};
}

}  // namespace

double distance(Offset a, Offset b) {
    const Offset way = a - b;
    return std::sqrt(way.x * way.x + way.y * way.y);
}

Offset getPositionByXY(MapPoint pathCell) {
    const int column = std::clamp(pathCell.x, 1, fineGridWidth) - 1, row = std::clamp(pathCell.y, 1, fineGridWidth) - 1;
    return gridCorner + Offset{cellWidth / 4 * (fineGridWidth + column - row),
                               cellHeight / 4 * (2 * fineGridWidth - 1 - column - row)};
}

MapPoint pathCellAt(Offset point) {
    const Offset cell = unroundedCellAt(point);
    const auto clamped = [](double line) {
        // Clamps before the cast, because converting a double that is too large for an int is
        // undefined.
        return static_cast<int>(std::clamp(std::ceil(line), 1.0, double{fineGridWidth}));
    };
    return {clamped(cell.x), clamped(cell.y)};
}

MapPoint villageCellAt(Offset point) { return villageCellOf(pathCellAt(point)); }

MapPoint villageCellUnder(Offset point) {
    const Offset cell = unroundedCellAt(point);
    // Halving before rounding pairs the path cells: 2.5 becomes 1.25 and so village cell 2.
    // Nothing is clamped, so -0.6 gives 0, which is off the grid.
    return {static_cast<int>(std::ceil(cell.x / 2)), static_cast<int>(std::ceil(cell.y / 2))};
}

Offset footOf(MapPoint anchor) {
    return gridCorner + Offset{cellWidth / 2 * (gridWidth + anchor.x - anchor.y),
                               cellHeight / 2 * (2 * gridWidth - anchor.x - anchor.y)};
}

// The anchor is the plot's lowest cell. A plot is side * cellHeight high, so its middle lies half
// of that above the foot.
Offset middleOf(MapPoint anchor, int side) { return footOf(anchor) + Offset{0, cellHeight / 2 * side}; }

// Turns counter-clockwise sectors into clockwise facings: left is sector 3 and gives 8 % 8 + 1 =
// 1, up gives 3, right 5 and down 7.
int facingOf8(Offset direction) { return (11 - sectorOf(borders8, direction)) % 8 + 1; }

int jq_get_type_by_angle2(Offset direction) {
    constexpr std::array facings{5, 1, 2, 3, 4};
    // sectorOf would put straight up into sector 1 and so give facing 1 instead of 5. A zero
    // direction comes out as 3, like straight down.
    if (direction.x == 0) return direction.y > 0 ? 5 : 3;  // straight up lies on a border
    return facings[static_cast<std::size_t>(sectorOf(borders5, direction))];
}

// Clockwise from the left again, in steps of 10 degrees: left is sector 18 and gives 36 % 36 + 1 =
// 1, up gives 10, right 19 and down 28.
int jq_get_type_by_angle3(Offset direction) { return (54 - sectorOf(borders36, direction)) % 36 + 1; }
