#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/clan/clan_views.h"
#include "ui/common/page.h"

class Player;
class WindowRegistry;

// The tabs that the clan window can have.
enum TblMenuItem {
    itemJoinClan = 1,
    itemCreateClan,
    itemMyClan,
    itemSearchClan,
    itemLookClan,
    itemWarResult,
    itemWarEvent,
    itemWarMyClan,
    itemWarEnemyClan,
    itemMyRoleInfo,
    itemOtherRoleInfo,
    itemLeagueMine,
    itemBestLeague,
    itemBestPlayer,
};

// A tab, and the page that a tap on it shows.
struct ClanTab {
    TblMenuItem item;
    ClanView view;
};
struct ClanMenu {
    std::vector<ClanTab> tabs;  // four at most
    TblMenuItem selected;       // its page is shown first
};

struct ReinforcePage {
    int price = 0;  // the gems that it costs to ask again so soon
};

inline constexpr Page<ClanMenu> ui_Framework{"ui_Framework"};  // the tabbed window of clans, profiles, wars and ranks
inline constexpr Page<ReinforcePage> reinforce_ui{"reinforce_ui"};

// The ways into the clan window: windows.openPage(lookAtClan(id)).
Opening ownClanPages(const Player& player);                        // the own clan; without one, search and founding
Opening joinedClanPages(const Player& player, std::int64_t clan);  // also before the player's record names it
Opening ownProfilePages(const Player& player);
Opening leaguePages();
Opening lookAtClan(std::int64_t clan);
Opening lookAtPlayer(std::int64_t id, std::string name);
Opening warPages(std::int64_t war, bool finished);

void registerClanFramework(WindowRegistry& windows);  // in the village's registry, or in that of another scene
