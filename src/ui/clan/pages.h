#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/connection.h"
#include "ui/clan/clan_views.h"
#include "ui/common/page.h"

class Game;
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

struct TroopRequest {
    bool clearCD = false;  // the player has agreed to pay for asking again so soon
};
struct DonationTarget {
    std::int64_t roleId = 0;  // a clan mate who has asked for troops
};

inline constexpr Page<ClanMenu> ui_Framework{"ui_Framework"};  // the tabbed window of clans, profiles, wars and ranks
inline constexpr Page<TroopRequest> reinforce_ui{"reinforce_ui", Lies::Above};
inline constexpr Page<DonationTarget> donate_ui{"donate_ui", Lies::Above};
inline constexpr Page<> clan_mail_ui{"clan_mail_ui", Lies::Above};

// Opens the request for troops; with a price, the gems for asking again so soon, only once the player agrees to it.
void callbackReinforceRequest(Game& game, int price);

// The ways into the clan window: windows.openPage(lookAtClan(id)).
Opening ownClanPages(const Player& player);                        // the own clan; without one, search and founding
Opening joinedClanPages(const Player& player, std::int64_t clan);  // also before the player's record names it
Opening ownProfilePages(const Player& player);
Opening leaguePages();
Opening lookAtClan(std::int64_t clan);
Opening lookAtPlayer(std::int64_t id, std::string name);
Opening warPages(std::int64_t war, bool finished);

void registerClanFramework(WindowRegistry& windows);   // in the village's registry, or in that of another scene
void registerClanMailWindow(WindowRegistry& windows);  // wherever the clan window is
void registerClanTroopWindows(WindowRegistry& windows);

// Opens the village's clan window for a player who joins a clan, and closes it for one who leaves.
[[nodiscard]] Connection followClanNews(Game& game);
