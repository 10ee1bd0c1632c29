#pragma once

#include <functional>
#include <vector>

#include "common/grid.h"

// On which sides of a cell the land outside begins.
enum class BorderKind { None, LowX, LowY, HighX, HighY, LowXLowY, LowYHighX, HighXHighY, HighYLowX };

struct BorderCell {
    MapPoint cell;  // also one step off the grid
    BorderKind kind = BorderKind::None;
};

// The cells around the buildings that count, diagonal ones too. Troops may not be dropped on them.
std::vector<BorderCell> baseBorder(const std::function<bool(MapPoint)>& isBuilt);
