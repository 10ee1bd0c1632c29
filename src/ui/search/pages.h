#pragma once

#include "ui/common/page.h"

class WindowRegistry;

// The windows in which the player looks for an opponent.

enum class SearchFor { Loot = 1, Conquest = 2 };

inline constexpr Page<SearchFor> search_ui{"search_ui"};  // stays open until the server has found an opponent
inline constexpr Page<> world_rank_ui{"world_rank_ui"};

void registerSearchWindows(WindowRegistry& windows);
