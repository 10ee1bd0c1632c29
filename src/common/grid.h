#pragma once

#include <array>
#include <cstddef>
#include <vector>

// The village grid has 40 x 40 cells, the fine grid of moving units 80 x 80. A cell is named by its
// column and row (from 1) or by its number, counted row by row.
constexpr int gridWidth = 40;
constexpr int fineGridWidth = 80;
constexpr int noCell = 90000;

struct MapPoint {
    int x = 0, y = 0;
    friend constexpr bool operator==(MapPoint, MapPoint) = default;
};

// Pixels of the map, y up.
struct Offset {
    double x = 0, y = 0;
};

struct Neighbour {
    int number = 0, x = 0, y = 0;  // the number means nothing when x or y lies off the grid
    friend constexpr bool operator==(Neighbour, Neighbour) = default;
};

constexpr bool onGrid(MapPoint p, int width = gridWidth) {
    return p.x >= 1 && p.y >= 1 && p.x <= width && p.y <= width;
}
// The cell's place in an array that has an entry for each cell.
constexpr std::size_t indexOf(MapPoint cell, int width = gridWidth) {
    return static_cast<std::size_t>((cell.y - 1) * width + cell.x - 1);
}

constexpr int cellNumber(MapPoint p, int width) { return onGrid(p, width) ? (p.y - 1) * width + p.x : noCell; }

constexpr MapPoint cellPoint(int number, int width) {
    if (number < 1 || number > width * width) return {};
    return {(number - 1) % width + 1, (number - 1) / width + 1};
}

constexpr int getNumByMapPoint(int x, int y) { return cellNumber({x, y}, gridWidth); }
constexpr int getNumByTinyMapPoint(int x, int y) { return cellNumber({x, y}, fineGridWidth); }

// {0, 0} for a number off the grid.
constexpr MapPoint getMapPointByNum(int number) { return cellPoint(number, gridWidth); }
constexpr MapPoint getTinyMapPointByNum(int number) { return cellPoint(number, fineGridWidth); }

// The cells under a square building, from its anchor (the corner with the largest x and y) downwards.
std::vector<int> getRangeNumByNumAndRange(int anchor, int area);

// The square of 2 x reach - 1 cells around a cell, in ascending order, cut off at the grid's border.
std::vector<int> getPosListByCenterPosAndRange(int centre, int reach);

// The eight neighbours, from (x - 1, y - 1) around, also those off the grid: the look of a village's border tiles
// depends on them.
std::array<Neighbour, 8> getRangeByCenter(MapPoint centre);
inline std::array<Neighbour, 8> getRangeByCenter(int centre) { return getRangeByCenter(getMapPointByNum(centre)); }
