#pragma once

#include <optional>
#include <span>
#include <vector>

#include "common/grid.h"

// Formations of the card battle: cells of a block of 7 rows and 9 columns, numbered row by row from 1; 0 is an empty
// slot.
enum class Direction { Up = 1, Left = 2, Down = 3, Right = 4 };

using Places = std::vector<std::optional<MapPoint>>;  // in slot order, none for an empty slot

struct Formation {
    Places own, opposing;            // both sides of the pattern
    Places extraOwn, extraOpposing;  // and of the extra cells, placed by the same pivot
};

// The pattern's first cell stands on the anchor.
Formation jq_transform_formation(std::span<const int> pattern, Direction direction, MapPoint anchor,
                                 std::span<const int> extra = {});
