/*
 * Builds the menu entries for a clan member and carries out what they stand for.
 * `createMemberMenu` offers profile, visit and chat, and adds job changes and kicking if the
 * player's job in that clan manages the member's. An entry is a text with a closure that runs
 * later, when it is chosen. The closures therefore copy ids and names, but refer to the game, the
 * player, the windows and the frame, which must outlive the menu.
 */
#include "ui/clan/member_actions.h"

#include <fmt/format.h>

#include "game.h"
#include "game_manager.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "player/player.h"
#include "ui/chat/chat_side.h"
#include "ui/clan/clan_frame.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_registry.h"

namespace {

MenuItem jobChange(Player& player, const p_clan_member& member, int newJob) {
    // A smaller number is a higher job: going from 3 to 2 is a promotion, from 3 to 4 a demotion.
    const ClanDeal deal = newJob < member.clan_job ? DEAL_PROMOTE : DEAL_DEMOTE;
    return {fmt::format("{}为{}", deal == DEAL_PROMOTE ? "晋升" : "降职", GetClanJobTitle(newJob)),
            [&player, deal, id = member.role_id, newJob] {
                dealWithMember(player, deal, id, static_cast<ClanJob>(newJob));
            }};
}

void askToKick(Game& game, const p_clan_member& member) {
    const Question question{"踢除成员", fmt::format("是否确定要踢除成员【{}】？", member.role_name)};
    // The kick is sent from the popup's callback and needs only the id, so `member` may be gone by
    // then.
    game.dialogs->showPopup(question, [&game, id = member.role_id] { dealWithMember(*game.MyPlayer, DEAL_KICK, id); });
}

}  // namespace

void visitPlayer(Game& game, WindowHost& windows, std::int64_t id, const std::string& name) {
    game.Manager->entries.send_watch_person(id, name);
    windows.closeAll();
}

void chatWithPlayer(Game& game, WindowHost& windows, std::int64_t id, const std::string& name) {
    // Closed before the chat is opened, so that `closeAll` can't close the chat as well.
    windows.closeAll();
    openPrivateChat(game, id, name);
}

MenuItem profileItem(ClanFrame& frame, const p_clan_member& member) {
    const ShownRole role{member.role_id, member.role_name};
    return {"更多信息", [&frame, role] { frame.ShowPage(pageOtherRoleInfo, role); }};
}

std::vector<MenuItem> jobChanges(Player& player, std::int64_t clanId, const p_clan_member& member) {
    const int job = member.clan_job;
    std::vector<MenuItem> items;
    if (!manages(jobIn(player, clanId), job)) return items;
    // `MEMBER` is the bottom step: a plain member can only be moved up, and a number beyond it
    // gets no entry at all.
    if (job <= MEMBER) items.push_back(jobChange(player, member, job - 1));
    if (job < MEMBER) items.push_back(jobChange(player, member, job + 1));
    return items;
}

std::vector<MenuItem> createMemberMenu(Game& game, WindowHost& windows, ClanFrame& frame, std::int64_t clanId,
                                       const p_clan_member& member) {
    Player& player = *game.MyPlayer;
    const std::int64_t id = member.role_id;
    const std::string& name = member.role_name;
    std::vector<MenuItem> items{
        profileItem(frame, member),
        {"参观", [&game, &windows, id, name] { visitPlayer(game, windows, id, name); }},
    };
    for (MenuItem& change : jobChanges(player, clanId, member)) items.push_back(std::move(change));
    if (manages(jobIn(player, clanId), member.clan_job))
        items.push_back({.text = "踢出", .chosen = [&game, member] { askToKick(game, member); }, .danger = true});
    items.push_back({"私聊", [&game, &windows, clanId, id, name] {
                         // Looked up when the entry is chosen, not when the menu is built: if the
                         // member has left or the clan's data is gone by then, the tap does
                         // nothing.
                         const QorGuildData* clan = GetGuildData(*game.MyPlayer, clanId);
                         if (clan && clan->FindMemberInfo(id)) chatWithPlayer(game, windows, id, name);
                     }});
    return items;
}
