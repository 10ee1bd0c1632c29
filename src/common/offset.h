#pragma once

// Pixels of the map, y up.
struct Offset {
    double x = 0, y = 0;
};
