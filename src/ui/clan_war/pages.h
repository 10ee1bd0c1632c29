#pragma once

#include "ui/common/page.h"

inline constexpr Page<> clan_war_ui{"clan_war_ui"};
