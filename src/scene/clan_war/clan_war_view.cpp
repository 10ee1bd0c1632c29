/*
 * Keeps two castle maps and three panels on one war, described by shown_: its battle, its state
 * and the side in view. Events from the player, taps on the maps and buttons of the panels all end
 * in a few methods that first change shown_ and then pass it on to maps and panels. The order
 * matters, because drawing, scrolling and selecting read shown_ or need castles that are already
 * drawn.
 */
#include "scene/clan_war/clan_war_view.h"

#include <cstdlib>
#include <string_view>

#include "engine/node/stage.h"
#include "game.h"
#include "game_manager.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "guild/war/war_messages.h"
#include "player/player.h"
#include "ui/clan_war/pages.h"
#include "ui/clan_war/war_ways.h"
#include "ui/clan_war/war_windows.h"
#include "ui/common/depths.h"
#include "ui/common/window_registry.h"
#include "ui/hud/hud.h"

namespace {
// A time of zero makes the maps jump to their place instead of moving there.
constexpr float slideTime = 0.5f, atOnce = 0;
}

GuildWarMainView::GuildWarMainView(Game& game, const ClanWarEntry& entry)
    : game_(game),
      root_(makeLayer()),
      layerHud(root_->add(makeLayer(), depths::hud - 1)),
      spriteMapMine(game.host.ui, *root_, clanType_Allie, game.MyPlayer->pId),
      spriteMapEnemy(game.host.ui, *root_, clanType_Enemy, game.MyPlayer->pId),
      hudMain(game, layerHud),
      hudStart(game, layerHud),
      hudResult(game, layerHud) {
    hud_init(game).attachWindows(*root_);
    for (GuildWarMapView* map : {&spriteMapMine, &spriteMapEnemy})
        map->onTap = [this, map](int idx) {
            // A tap beside the castles arrives as 0 and so clears the selection; a second tap on
            // the selected castle changes nothing.
            if (idx != map->selected()) select(idx);
        };
    hudMain.target.onStep = [this](int idx) { select(idx); };
    hudMain.onSwitch = [this](TblShowClanType side) { ChangeShowScene(side, slideTime); };
    hudMain.onCurrentWar = [this] { updateScene(currentWarEntry(*game_.MyPlayer), slideTime); };
    hudResult.onStartNew = [this] { askedForSearch_ = true; };
    // The connection is the last member declared and so the first destroyed, before the maps and
    // panels that hear() uses.
    listening_ = game.MyPlayer->events.connect([this](const Event& event) { hear(event); });

    // The war may have moved on behind the mist.
    ClanWarEntry latest = entry;
    const ClanWarEntry current = currentWarEntry(*game.MyPlayer);
    // The whole entry is replaced, with its side and role, even if only the state differs. A
    // replay keeps the entry it was given.
    if (!entry.isReplay && (current.battleId != entry.battleId || current.state != entry.state)) latest = current;
    updateScene(latest, atOnce);
}

std::optional<Target> GuildWarMainView::targetNamed(const std::string& name) {
    constexpr std::string_view prefix = "castle_";
    if (!name.starts_with(prefix)) return std::nullopt;
    // A name without a number, such as "castle_", gives 0, for which castleTarget finds no castle.
    return shownMap().castleTarget(std::atoi(name.c_str() + prefix.size()));
}

void GuildWarMainView::hear(const Event& event) {
    on<ClanWarDataChanged>(event, [this](const ClanWarDataChanged& change) { warChanged(change); });
    on<WarBaseWanted>(event, [this](const WarBaseWanted& base) {
        // The side comes first: select works on the map in view, and ChangeShowScene clears the
        // selection on both maps.
        ChangeShowScene(base.own ? clanType_Allie : clanType_Enemy, slideTime);
        select(base.selectIndex);
    });
    on<LeftClan>(event, [this](const LeftClan&) { leaveClanWar(game_); });
}

void GuildWarMainView::warChanged(const ClanWarDataChanged& change) {
    Player& player = *game_.MyPlayer;
    // This has to precede isShown, which then holds for the war just taken over, so that its maps
    // are drawn below.
    if (change.eventType == typeMemberData && player.of<QorClanWarDataManager>().DEBUG_SWITCH_LOCAL_CLAN_WAR)
        shown_.battleId = change.battleID;
    const bool isShown = change.battleID == shown_.battleId;
    switch (change.eventType) {
        case typeSimpleData:
        case typeWarState:
            if (askedForSearch_ && change.warState == stateSearch) shown_.isReplay = false;
            // Leaves the switch, not the method: the maps stay with the past war, but the panels
            // are still marked stale at the end.
            if (shown_.isReplay) break;
            follow(change.battleID, change.warState);
            // Only a change of state asks for the map; simple data for the same war moves the view
            // along without a request.
            if (change.eventType == typeWarState && isMatched(change.warState))
                request_clan_war_map(player, change.battleID);
            break;
        case typeMemberData:
            if (!isShown) break;
            drawMaps();
            scrollTo(player.pId, slideTime);
            break;
        case typeWarEventData:
        case typeUpdateWarEventData:
            if (isShown) drawMaps();
            break;
        default: break;
    }
    hudMain.markStale();
    hudResult.markStale();
}

void GuildWarMainView::updateScene(const ClanWarEntry& entry, float seconds) {
    shown_ = entry;
    shown_.isReplay = entry.isReplay && entry.battleId;  // without a war to look back on, it follows the clan
    if (isMatched(entry.state)) requestMissingRosters(*game_.MyPlayer, entry.battleId);
    // Castles must be drawn before scrollTo, which can't move to one that is hidden or not yet
    // made.
    drawMaps();
    ChangeShowScene(entry.clanType, seconds);
    scrollTo(entry.roleId, seconds);
    SetHudShowModule();

    const QorGuildWarData* war = GetClanWarData(*game_.MyPlayer, entry.battleId);
    const p_war_member* base = war && entry.comesBack ? war->GetClanMemberInfo(entry.roleId) : nullptr;
    if (!base) return;
    // Done after SetHudShowModule, so that hiding the result has the last word when the player
    // comes back to a base.
    hudResult.showResult(false);
    select(base->idx);
}

// Moves the view on to a battle and state of the running war; other states are ignored. A new
// battle starts at the player's own side, while a mere change of state leaves the side as it is.
// In both cases the selection is dropped.
void GuildWarMainView::follow(std::int64_t battleId, int state) {
    if (!isWarState(state)) return;
    if (battleId != shown_.battleId) ChangeShowScene(clanType_Allie, atOnce);
    if (state != statePrepare) closeWarCastleWindows(*game_.g_UIMgr);
    shown_.battleId = battleId;
    shown_.state = state;
    select(0);
    drawMaps();
    SetHudShowModule();
}

void GuildWarMainView::drawMaps() {
    // Without a match, or without data for it, the maps are given null and hide their castles.
    const QorGuildWarData* war = isMatched(shown_.state) ? GetClanWarData(*game_.MyPlayer, shown_.battleId) : nullptr;
    spriteMapMine.UpdateAllBuild(war);
    spriteMapEnemy.UpdateAllBuild(war);
}

void GuildWarMainView::scrollTo(std::int64_t role, float seconds) {
    const QorGuildWarData* war = GetClanWarData(*game_.MyPlayer, shown_.battleId);
    const p_war_member* member = war ? war->GetClanMemberInfo(role) : nullptr;
    // This scrolls the map the role belongs to, even when the other one is in view.
    if (member) mapOf(war->IsMyClanMember(role) ? clanType_Allie : clanType_Enemy).MoveToBuild(member->idx, seconds);
}

// Clears the selection on both maps, so a caller that wants a castle selected has to call select
// afterwards.
void GuildWarMainView::ChangeShowScene(TblShowClanType side, float seconds) {
    shown_.clanType = side;
    for (GuildWarMapView* map : {&spriteMapMine, &spriteMapEnemy}) {
        map->SetCurrentSelectIndex(0);
        map->slideTo(side, seconds);
    }
    hudMain.ChangeShowMapButton(side);
}

void GuildWarMainView::SetHudShowModule() {
    hudStart.UpdateControl(shown_.state);
    hudMain.UpdateControl(shown_.state, shown_.battleId);
    hudResult.UpdateControl(shown_.state, shown_.battleId);
}

// With 0 no castle is marked and the map doesn't move, but the target panel is still told.
void GuildWarMainView::select(int idx) {
    shownMap().SetCurrentSelectIndex(idx);
    shownMap().MoveToBuild(idx);
    hudMain.target.SetPanelDataByIndex(shown_.state, shown_.clanType, shown_.battleId, idx);
}

void registerClanWarScene(GameManager& manager) {
    // Each entry gets a new view, so no selection or wish for a search is carried over from an
    // earlier visit.
    manager.registerScene(clan_war_scene, [](Game& game, const ClanWarEntry& entry) {
        return std::make_unique<GuildWarMainView>(game, entry);
    });
}
