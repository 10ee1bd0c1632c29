#include "common/grid.h"

#include <algorithm>

namespace {

int sideOf(int area) {
    int side = 0;
    while (side < gridWidth && (side + 1) * (side + 1) <= area) ++side;
    return side;
}

}  // namespace

std::vector<int> getRangeNumByNumAndRange(int anchor, int area) {
    const MapPoint a = getMapPointByNum(anchor);
    std::vector<int> cells;
    if (!onGrid(a)) return cells;
    const int side = sideOf(area);
    for (int y = a.y; y > std::max(a.y - side, 0); --y)
        for (int x = a.x; x > std::max(a.x - side, 0); --x) cells.push_back(getNumByMapPoint(x, y));
    return cells;
}

std::vector<int> getPosListByCenterPosAndRange(int centre, int reach) {
    const MapPoint c = getMapPointByNum(centre);
    std::vector<int> cells;
    if (reach < 1 || !onGrid(c)) return cells;
    reach = std::min(reach, gridWidth);
    const int top = std::min(c.y + reach - 1, gridWidth), right = std::min(c.x + reach - 1, gridWidth);
    for (int y = std::max(c.y - reach + 1, 1); y <= top; ++y)
        for (int x = std::max(c.x - reach + 1, 1); x <= right; ++x) cells.push_back(getNumByMapPoint(x, y));
    return cells;
}

std::array<Neighbour, 8> getRangeByCenter(MapPoint centre) {
    constexpr std::array<MapPoint, 8> around{{{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}}};
    std::array<Neighbour, 8> neighbours;
    for (std::size_t i = 0; i < around.size(); ++i) {
        const int x = centre.x + around[i].x, y = centre.y + around[i].y;
        neighbours[i] = {(y - 1) * gridWidth + x, x, y};
    }
    return neighbours;
}
