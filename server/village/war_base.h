#pragma once

#include "player/building/layouts.h"

namespace server {

// An account's buildings as clan wars show them: by its war layout, or as in the village while it has none, and without
// obstacles. What was built after that layout was saved stands on the free plot nearest to its place in the village.
BuildList warBaseOf(const Build_Model& village, const Build_Edit_Model& layouts);

}  // namespace server
