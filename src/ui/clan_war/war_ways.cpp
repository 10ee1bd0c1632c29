/*
 * Gathers the ways into the war scene, out to a member's base and back again. CurrentReplayRole
 * carries the base and the war's id over such a trip: scouting, attacking and watching set it
 * before they send their request, backToClanWar takes it out to reopen the map at that base, and
 * leaveClanWar empties it. Wars are passed on by id and looked up again where they are needed, so
 * each way has an answer for a war without a record.
 */
#include "ui/clan_war/war_ways.h"

#include <optional>
#include <utility>

#include "game.h"
#include "game_manager.h"
#include "guild/clan_records.h"
#include "guild/war/war_messages.h"
#include "player/player.h"
#include "ui/common/window_registry.h"

namespace {

// What the scouting view tells about one member; nothing if the war has no record or the role is
// on neither side. bestAttack stays empty for a base without a best attack to report.
std::optional<ScoutedMember> scouted(const Player& player, std::int64_t warId, std::int64_t role) {
    const QorGuildWarData* war = GetClanWarData(player, warId);
    const WarSide* side = war ? war->sideOf(role) : nullptr;
    if (!side) return std::nullopt;
    const auto [gold, water, oil] = war->CalculateRewardNum(role);
    ScoutedMember member{
        side->GetMemberInfo(role)->name, side->info.clan_name, side->info.clan_flag, {gold, water, oil}, std::nullopt};
    if (const p_war_event* best = war->GetDefenseEvent_BestAttack(role))
        member.bestAttack = ScoutedMember::Attack{best->attacker_name, best->damage, best->star};
    return member;
}

}  // namespace

ClanWarEntry currentWarEntry(const Player& player) {
    ClanWarEntry entry{.isReplay = false};
    if (const QorGuildWarData* war = GetCurClanWarData(player)) {
        entry.state = war->GetClanWarState();
        // The map opens on the enemy while there is fighting, and on the own clan in the other
        // states.
        entry.clanType = entry.state == stateFighting ? clanType_Enemy : clanType_Allie;
        entry.battleId = war->GetClanWarID();
        entry.roleId = player.pId;
    } else if (const QorGuildData* clan = GetMyClanData(player); clan && clan->GetClanWarInfo()) {
        // Without a matched war only the state is known, for instance that a search is running;
        // the battle and the role keep their defaults.
        entry.state = clan->GetClanWarInfo()->state;
    }
    return entry;
}

void openCurrentWar(Game& game) { game.Manager->runScene(clan_war_scene, currentWarEntry(*game.MyPlayer)); }

void openPastWar(Game& game, WindowHost& windows, std::int64_t warId) {
    windows.closeAll();
    game.Manager->runScene(clan_war_scene,
                           {.state = stateFinish, .battleId = warId, .isReplay = true, .roleId = game.MyPlayer->pId});
}

void leaveClanWar(Game& game) {
    game.MyPlayer->of<CurrentReplayRole>() = {};  // a request that was refused may have left a base there
    game.Manager->runScene(village_scene);
}

void scoutWarBase(Game& game, std::int64_t warId, std::int64_t role) {
    Player& player = *game.MyPlayer;
    const QorGuildWarData* war = GetClanWarData(player, warId);
    const WarSide* side = war ? war->sideOf(role) : nullptr;
    if (!side) return;
    // Attacking takes three things at once: the player belongs to the own clan in this war, the
    // base is the enemy's, and the war is in its fighting state. The callbacks capture the war's
    // id and not the record.
    ScoutContext context{.roster = {},
                         .battle_id = warId,
                         .mayAttack = war->IsMyClanMember(player.pId) && side == &war->enemyClan &&
                                      war->GetClanWarState() == stateFighting,
                         .member = [&player, warId](std::int64_t shown) { return scouted(player, warId, shown); },
                         .backToWarMap = [&game] { backToClanWar(game); }};
    for (const auto& [place, member] : side->GetMemberSorted()) context.roster.push_back(member);
    // Set before the request, so that backToClanWar finds the base whenever the player returns.
    player.of<CurrentReplayRole>() = {role, warId};
    game.Manager->entries.send_watch_guild(role, std::move(context));
}

void attackWarBase(Game& game, std::int64_t warId, std::int64_t role) {
    game.MyPlayer->of<CurrentReplayRole>() = {role, warId};
    game.Manager->entries.send_clan_war(role);
}

void watchWarAttack(Game& game, std::int64_t warId, const p_war_event& attack) {
    // The defender's base is the one being replayed, so that is where the map reopens afterwards.
    game.MyPlayer->of<CurrentReplayRole>() = {attack.defender_id, warId};
    game.g_UIMgr->closeAll();  // windows that nobody sees would take the Back key of the replay
    game.Manager->entries.sendBattleVedio(attack.id, attack.end_time);
}

void backToClanWar(Game& game) {
    Player& player = *game.MyPlayer;
    // A player who has no clan by now has no war map to return to and goes to the village.
    if (!player.clanData) return leaveClanWar(game);
    // Taking the value out leaves an empty one behind, so a later return cannot land on this old
    // base.
    const auto [role, warId] = std::exchange(player.of<CurrentReplayRole>(), {});
    const QorGuildWarData* war = GetClanWarData(player, warId);
    // The id may lead to no record, for example when nothing was stored; the current war is opened
    // then.
    if (!war) return openCurrentWar(game);
    // The side shown is the one the base belongs to, and any war other than the current one is
    // opened as a replay.
    game.Manager->runScene(clan_war_scene, {.state = war->GetClanWarState(),
                                            .clanType = war->enemyClan.IsMember(role) ? clanType_Enemy : clanType_Allie,
                                            .battleId = warId,
                                            .isReplay = war != GetCurClanWarData(player),
                                            .roleId = role,
                                            .comesBack = true});
}
