#pragma once

// Directions of turning figures. Angles are degrees, 0 to the right, counter-clockwise.

double angleOf(double dx, double dy);  // 0 up to, not including, 360; 270 for no direction at all

// From one point to another; takes anything with x and y.
double pointToAngle(const auto& start, const auto& end) {
    return angleOf(double(end.x) - start.x, double(end.y) - start.y);
}

int jq_get_type_by_angle(double angle);  // 1 to 8: 1 left, 3 up, 5 right, 7 down; 0 past 360

// Where the line from the screen's centre to a point outside leaves the 1280 x 720 screen.
struct EdgePoint {
    int l = 0;  // 1 left, 2 bottom, 3 right, 4 top
    double x = 0, y = 0;
};
EdgePoint getXLine(double x, double y);
