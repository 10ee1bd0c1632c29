#include "engine/draw/geometry.h"

#include <algorithm>

Rect Rect::common(Rect other) const {
    const float left = std::max(origin.x, other.origin.x), bottom = std::max(origin.y, other.origin.y);
    const float right = std::min(origin.x + size.width, other.origin.x + other.size.width);
    const float top = std::min(origin.y + size.height, other.origin.y + other.size.height);
    return {{left, bottom}, {std::max(right - left, 0.0f), std::max(top - bottom, 0.0f)}};
}

float scaleInto(Size own, Size room) { return std::min(room.width / own.width, room.height / own.height); }

Rect fitted(Size own, Rect room) {
    const float scale = scaleInto(own, room.size);
    const Vec2 half{own.width * scale / 2, own.height * scale / 2};
    return {room.centre() - half, {2 * half.x, 2 * half.y}};
}

Transform Transform::inverse() const {
    const float area = a * d - b * c;
    if (area == 0) return {0, 0, 0, 0, 0, 0};
    const Transform turned{d / area, -b / area, -c / area, a / area, 0, 0};
    const Vec2 moved = turned.apply({tx, ty});
    return {turned.a, turned.b, turned.c, turned.d, -moved.x, -moved.y};
}

Rect Transform::box(Rect rect) const {
    const auto [x, y] = rect.origin;
    const auto [width, height] = rect.size;
    const Vec2 corners[]{apply({x, y}), apply({x + width, y}), apply({x + width, y + height}), apply({x, y + height})};
    const auto [left, right] = std::ranges::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [bottom, top] = std::ranges::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {{left, bottom}, {right - left, top - bottom}};
}
