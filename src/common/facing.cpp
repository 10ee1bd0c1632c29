/*
 * Works out directions: the angle of a vector, the one of eight facings that an angle falls into,
 * and the screen edge that a line from the centre crosses.
 */
#include "common/facing.h"

#include <cmath>
#include <numbers>

double angleOf(double dx, double dy) {
    if (dx == 0) return dy > 0 ? 90 : 270;
    if (dy == 0) return dx > 0 ? 0 : 180;
    const double angle = std::atan(dy / dx) * 180 / std::numbers::pi;
    // atan covers only the right half, so the left is turned by 180: (-1, 1) gives -45, then 135.
    if (dx < 0) return angle + 180;
    return dy < 0 ? angle + 360 : angle;
}

int jq_get_type_by_angle(double angle) {
    if (angle > 360) return 0;
    if (angle <= 22.5) return 5;
    const int sector = static_cast<int>(std::ceil((angle - 22.5) / 45));  // the upper bound belongs to a sector
    // 90 degrees is sector 2 and gives 3; 350 is sector 8 and gives 5 again.
    return (12 - sector) % 8 + 1;
}

EdgePoint getXLine(double x, double y) {
    constexpr double width = 1280, height = 720, centreX = width / 2, centreY = height / 2;
    // A vertical line has no slope to divide by.
    if (x == centreX) return y > height ? EdgePoint{4, centreX, height} : EdgePoint{2, centreX, 0};

    const double slope = (y - centreY) / (x - centreX), offset = y - slope * x;
    const auto within = [](double value, double limit) { return value >= 0 && value <= limit; };
    if (x < 0 && within(offset, height)) return {1, 0, offset};
    if (y < 0 && within(-offset / slope, width)) return {2, -offset / slope, 0};
    if (x > width && within(width * slope + offset, height)) return {3, width, width * slope + offset};
    return {4, (height - offset) / slope, height};
}
