#pragma once

#include "ui/common/page.h"

struct ReinforcePage {
    int price = 0;  // the gems that it costs to ask again so soon
};

inline constexpr Page<> ui_Framework{"ui_Framework"};  // the tabbed window of clans, profiles, wars and ranks
inline constexpr Page<ReinforcePage> reinforce_ui{"reinforce_ui"};
inline constexpr Page<> clan_war_ui{"clan_war_ui"};
