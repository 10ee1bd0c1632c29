#include "engine/draw/draw_list.h"

#include <algorithm>

void DrawList::clear() {
    for (int i = 0; i < used_; ++i) calls_[i].corners.clear();
    used_ = 0;
    latest_.fill(0);
}

int DrawList::open(const void* page, const Rect& clip) {
    if (used_ == static_cast<int>(calls_.size())) calls_.emplace_back();
    calls_[used_].page = page;
    calls_[used_].clip = clip;
    return used_++;
}

DrawList::Call& DrawList::callFor(const void* page, const Rect& clip, const Rect& box) {
    const auto cellOf = [](float place, int count) { return std::clamp(static_cast<int>(place) / cell, 0, count - 1); };
    const int left = cellOf(box.origin.x, columns), right = cellOf(box.origin.x + box.size.width, columns);
    const int bottom = cellOf(box.origin.y, rows), top = cellOf(box.origin.y + box.size.height, rows);

    int lowest = 0;
    for (int row = bottom; row <= top; ++row)
        for (int column = left; column <= right; ++column) lowest = std::max(lowest, latest_[row * columns + column]);

    int chosen = lowest;
    while (chosen < used_ && (calls_[chosen].page != page || calls_[chosen].clip != clip)) ++chosen;
    if (chosen == used_) open(page, clip);

    for (int row = bottom; row <= top; ++row)
        for (int column = left; column <= right; ++column) latest_[row * columns + column] = chosen;
    return calls_[chosen];
}
