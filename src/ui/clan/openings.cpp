/*
 * Puts together the menus with which the clan window opens: own clan, own profile, leagues,
 * another clan or player, and wars. The tabs are listed in the order of the buttons, and `onTab`
 * packs them with the selected item into an `Opening` for `ui_Framework`. The selected item must
 * be among the tabs, since the window searches for it there.
 */
#include "guild/clan_rules.h"
#include "player/player.h"
#include "ui/clan/pages.h"

namespace {

ClanTab profileTab(const Player& player) { return {itemMyRoleInfo, pageMyRoleInfo.with({player.pId, player.name})}; }
ClanTab myClanTab(std::int64_t clan) { return {itemMyClan, pageMyClan.with({clan})}; }
ClanTab searchTab() { return {itemSearchClan, pageSearchClan}; }

Opening onTab(TblMenuItem selected, std::vector<ClanTab> tabs) {
    return ui_Framework.with({std::move(tabs), selected});
}

}  // namespace

Opening ownClanPages(const Player& player) {
    if (player.clanData) return joinedClanPages(player, player.clanData->clan_id);
    return onTab(itemSearchClan, {profileTab(player), searchTab(), {itemCreateClan, pageCreateClan}});
}

Opening joinedClanPages(const Player& player, std::int64_t clan) {
    return onTab(itemMyClan, {profileTab(player), myClanTab(clan), searchTab()});
}

Opening ownProfilePages(const Player& player) {
    std::vector<ClanTab> tabs{profileTab(player)};
    if (player.clanData) tabs.push_back(myClanTab(player.clanData->clan_id));
    // A player with neither clan nor rebuilt castle gets the profile alone, one with just the
    // castle gets profile and search, and a clan member gets all three.
    if (player.clanData || hasRebuiltCastle(player)) tabs.push_back(searchTab());
    return onTab(itemMyRoleInfo, std::move(tabs));
}

Opening leaguePages() {
    return onTab(itemLeagueMine, {{itemLeagueMine, pageRanklistMine},
                                  {itemBestLeague, pageRanklistGuild},
                                  {itemBestPlayer, pageRanklistPlayer}});
}

Opening lookAtClan(std::int64_t clan) { return onTab(itemLookClan, {{itemLookClan, pageLookClan.with({clan})}}); }

Opening lookAtPlayer(std::int64_t id, std::string name) {
    return onTab(itemOtherRoleInfo, {{itemOtherRoleInfo, pageOtherRoleInfo.with({id, std::move(name)})}});
}

Opening warPages(std::int64_t war, bool finished) {
    const ClanTab own{itemWarMyClan, pageWarMyClan.with({war, true})};
    const ClanTab enemy{itemWarEnemyClan, pageWarEnemyClan.with({war, false})};
    // A war that isn't finished has only the two rosters; a finished one puts result and events
    // before them, which fills all four tabs.
    if (!finished) return onTab(itemWarMyClan, {own, enemy});
    return onTab(itemWarResult,
                 {{itemWarResult, pageWarResult.with({war})}, {itemWarEvent, pageWarEvent.with({war})}, own, enemy});
}
