#pragma once

#include <vector>

#include "messages/achieve.h"
#include "messages/role.h"
#include "ui/common/page.h"

class WindowRegistry;

// Windows that others have replaced. Only the console and the earlier guides open them.

struct PlayerInfo {
    p_role_profile base;
    std::vector<p_technology> army;
    std::vector<p_achieve> achievements;
};

enum class LeagueTab { MyLeague, GuildRank, PlayerRank, HonorRank };  // no button leads to the last

inline constexpr Page<LeagueTab> league_ui{"league_ui"};
inline constexpr Page<PlayerInfo> player_info_ui{"player_info_ui", Lies::Above};

void registerLeagueWindow(WindowRegistry& windows);
void registerPlayerInfoWindow(WindowRegistry& windows);
