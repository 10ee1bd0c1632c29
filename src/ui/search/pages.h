#pragma once

#include "ui/common/page.h"

enum class SearchFor { Loot = 1, Conquest = 2 };

inline constexpr Page<SearchFor> search_ui{"search_ui"};
inline constexpr Page<> world_rank_ui{"world_rank_ui"};
