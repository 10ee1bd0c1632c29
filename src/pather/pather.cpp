/*
 * Keeps the grid with a border of one cell around it and looks for a path up to twice: first with
 * walls shut, then with walls at their price.
 */
#include "pather/pather.h"

#include <algorithm>

void Pather::resetMap(std::string_view map, MapPoint size) {
    size_ = size;
    stride_ = size.x + 2;
    ground_.assign(static_cast<std::size_t>(stride_ * (size.y + 2)), FlowField::border);
    points_.clear();
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) {
            const auto at = static_cast<std::size_t>(y * size.x + x);
            setCell({x, y}, at >= map.size() || map[at] == 'A' ? Free : Floor);
        }
}

std::span<const MapPoint> Pather::getPoints(MapPoint start, MapPoint goal) {
    points_.clear();
    if (!inside(start) || !inside(goal)) return {};
    const int from = static_cast<int>(indexOf(start)), to = static_cast<int>(indexOf(goal));
    FlowField::Ground overWalls = ground_;
    overWalls[indexOf(goal)] = Free;  // whatever stands there
    // Copied after the goal was freed, so a goal on a wall can be reached in the first search too.
    // A start on a wall turns into border here, and its path comes from the second.
    FlowField::Ground pastWalls = overWalls;
    std::ranges::replace(pastWalls, Wall, FlowField::border);
    for (const auto* ground : {&pastWalls, &overWalls}) {
        ways_.reset(*ground, stride_, from);
        ways_.addGoal(to);
        if (ways_.lengthFrom(from) == FlowField::unreachable) continue;
        // The goal's next is -1, which ends the loop once the goal itself is in the list.
        for (int cell = from; cell >= 0; cell = ways_.next(cell))
            points_.push_back({cell % stride_ - 1, cell / stride_ - 1});
        break;
    }
    return points_;
}
