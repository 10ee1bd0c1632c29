/*
 * Searches outwards from the goals, shortest length first, and gives each cell it finds the next
 * cell towards a goal. Found cells wait in a ring of lists, which lengthFrom empties until the
 * cell asked for is settled; a later call goes on from there. So reset comes first, then addGoal,
 * then lengthFrom.
 */
#include "pather/flow_field.h"

#include <algorithm>
#include <cstdlib>

void FlowField::reset(const Ground& ground, int stride, int start) {
    ground_ = ground;
    stride_ = stride;
    start_ = start;
    ways_.assign(ground.size(), {});
    for (auto& sameLength : open_) sameLength.clear();
    least_ = 0;
    waiting_ = 0;
}

void FlowField::addGoal(int cell) { visit(cell, -1, 0); }

void FlowField::visit(int cell, int next, int length) {
    Way& way = ways_[static_cast<std::size_t>(cell)];
    if (way.length <= length) return;  // of ways of one length the first found stays
    way = {length, next, false};
    // A cell found again by a shorter way is listed twice; lengthFrom skips the later entry
    // because the cell is settled by then.
    open_[static_cast<std::size_t>(length + leastToStart(cell)) % open_.size()].push_back(cell);
    ++waiting_;
}

int FlowField::leastToStart(int cell) const {
    if (start_ < 0) return 0;
    const int x = std::abs(cell % stride_ - start_ % stride_), y = std::abs(cell / stride_ - start_ / stride_);
    // Three columns and one row apart make 10 * 3 + 4 * 1 = 34: one diagonal step and two straight
    // ones. Ground only adds to that, so the estimate never exceeds the real length.
    return straight * std::max(x, y) + (diagonal - straight) * std::min(x, y);
}

int FlowField::lengthFrom(int cell) {
    const Way& asked = ways_[static_cast<std::size_t>(cell)];
    while (!asked.settled && waiting_ > 0) {
        auto& sameLength = open_[least_ % open_.size()];
        if (sameLength.empty()) {
            ++least_;
            continue;
        }
        const int nearest = sameLength.back();
        sameLength.pop_back();
        --waiting_;
        Way& way = ways_[static_cast<std::size_t>(nearest)];
        if (way.settled) continue;
        way.settled = true;
        visitNeighbours(nearest, way.length);
    }
    return asked.length;
}

// Lengths grow against the direction of walking: a walker comes from the neighbour and enters this cell.
void FlowField::visitNeighbours(int cell, int length) {
    const int ground = groundAt(cell);
    const int price = ground == blocked ? dearest : ground;  // who stands in a building leaves it by a short way
    // The price is that of the cell entered, not of the one left: ground 9 adds 90, so a straight
    // step into it costs 100.
    const int entered = length + price * straight;
    const auto tryFrom = [&](int from, int step) {
        const int its = groundAt(from);
        if (its == border || (ground == blocked && its != blocked)) return;
        visit(from, cell, entered + step);
    };
    const auto open = [&](int side) { return groundAt(side) == 0; };
    for (const int side : {-1, 1, -stride_, stride_}) tryFrom(cell + side, straight);
    for (const int row : {-stride_, stride_})
        for (const int side : {-1, 1})
            if (open(cell + row) && open(cell + side)) tryFrom(cell + row + side, diagonal);  // no corner is cut
}
