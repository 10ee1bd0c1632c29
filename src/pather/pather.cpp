#include "pather/pather.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int straight = 10, diagonal = 14;
constexpr int dear = 90;  // what entering a wall costs beside the step, and each cell on the way off a floor
constexpr auto border = static_cast<Pather::Ground>(Pather::Floor + 1);

}  // namespace

void Pather::resetMap(std::string_view map, MapPoint size) {
    size_ = size;
    stride_ = size.x + 2;
    ground_.assign(static_cast<std::size_t>(stride_ * (size.y + 2)), border);
    cells_.assign(ground_.size(), {});
    searches_ = 0;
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
    if (search(from, to, Wall) || search(from, to, Floor)) collect(to);
    return points_;
}

bool Pather::search(int start, int goal, Ground closed) {
    ++searches_;
    closed_ = closed;
    goal_ = {goal % stride_, goal / stride_};
    for (auto& sameLength : open_) sameLength.clear();
    visit(start, {start % stride_, start / stride_}, -1, 0);

    // A step makes the promised length grow by 0 to 118, always even: what is open fits into a ring of 64 lists, and
    // the latest of a list is the farthest on its way.
    std::size_t bucket = bucketOf(promised(0, {start % stride_, start / stride_}));
    for (std::size_t empty = 0; empty < open_.size(); bucket = (bucket + 1) % open_.size(), ++empty) {
        auto& sameLength = open_[bucket];
        while (!sameLength.empty()) {
            empty = 0;
            const int cell = sameLength.back();
            sameLength.pop_back();
            if (cell == goal) return true;

            Cell& here = cells_[static_cast<std::size_t>(cell)];
            if (here.done) continue;
            here.done = true;
            visitNeighbours(cell, goal, here.cost);
        }
    }
    return false;
}

int Pather::promised(int cost, MapPoint at) const {
    const int x = std::abs(at.x - goal_.x), y = std::abs(at.y - goal_.y);
    return cost + straight * std::max(x, y) + (diagonal - straight) * std::min(x, y);
}

void Pather::visitNeighbours(int cell, int goal, int cost) {
    const int x = cell % stride_, y = cell / stride_;
    const bool leavesFloor = groundAt(cell) >= closed_;
    const auto tryStep = [&](int dx, int dy, int length) {
        const int next = cell + dy * stride_ + dx;
        const Ground ground = groundAt(next);
        const bool isOpen = ground < closed_ || next == goal || (leavesFloor && ground != border);
        if (isOpen) visit(next, {x + dx, y + dy}, cell, cost + length + (ground == Free ? 0 : dear));
        return ground == Free;
    };
    const bool left = tryStep(-1, 0, straight), right = tryStep(1, 0, straight);
    const bool up = tryStep(0, -1, straight), down = tryStep(0, 1, straight);
    if (left && up) tryStep(-1, -1, diagonal);
    if (right && up) tryStep(1, -1, diagonal);
    if (left && down) tryStep(-1, 1, diagonal);
    if (right && down) tryStep(1, 1, diagonal);
}

void Pather::visit(int cell, MapPoint at, int from, int cost) {
    Cell& known = cells_[static_cast<std::size_t>(cell)];
    if (known.search == searches_ && known.cost <= cost) return;
    known = {searches_, cost, from, false};
    open_[bucketOf(promised(cost, at))].push_back(cell);
}

void Pather::collect(int goal) {
    for (int cell = goal; cell >= 0; cell = cells_[static_cast<std::size_t>(cell)].from)
        points_.push_back({cell % stride_ - 1, cell / stride_ - 1});
    std::reverse(points_.begin(), points_.end());
}
