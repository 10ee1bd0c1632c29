/*
 * Builds the display from one layout, hands its parts the same binding, and keeps them in step
 * with the player. Events don't redraw anything themselves: they set a flag, and the next frame
 * does a single refresh however many events came in. Only the mark for league news is handled at
 * once, and it is kept in the player's settings so that it outlasts the view.
 */
#include "ui/hud/main_view.h"

#include "common/user_config.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "player/attributes.h"
#include "player/league.h"
#include "player/player.h"
#include "ui/chat/chat_side.h"
#include "ui/clan/pages.h"
#include "ui/common/depths.h"
#include "ui/common/window.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/main.json";

// Trophies without a matching row count as league 0, so moving between such a range and a league
// with another id is a change too.
int leagueOf(int trophies) {
    const CupIconRow* league = GetCupIconConfig(trophies);
    return league ? league->id : 0;
}

}  // namespace

QoRMainUIView::QoRMainUIView(Game& game, WindowHost& windows)
    : game_(game),
      root_(game.host.ui.load(layout)),
      bind_(game.host.ui, *root_, layout),
      figures(bind_),
      buttons(game, windows, bind_),
      war(game, windows, bind_, *root_),
      chat_(std::make_unique<ChatSide>(game, bind_.widget("Panel_Valley"), bind_.widget("Panel_Save"))),
      leagueNews_(bind_("Image_leaguewarn")) {
    windows.layer().add(root_, depths::mainView);
    // Brings back a mark that was stored and not yet tapped away.
    showLeagueNews(PlayerConfig(game.host.settings).getTrophyWarn());
    for (const char* name : {"Btn_League", "Panel_Cup"}) {
        Widget& league = bind_(name);
        league.onTap = [this, &windows] {
            showLeagueNews(false);
            windows.openPage(leaguePages());
        };
    }
    hud_update();
    root_->eachFrame([this](double) {
        // The flag is cleared before the refresh, so an event raised during it leads to another
        // refresh in the next frame instead of being lost.
        if (std::exchange(stale_, false)) refresh(true);
    });
    listening_ = game.MyPlayer->events.connect([this](const Event& event) { follow(event); });
}

// The frame and tap handlers capture this view, so its widgets have to leave the window layer
// along with it.
QoRMainUIView::~QoRMainUIView() { root_->removeFromParent(); }

void QoRMainUIView::follow(const Event& event) {
    stale_ = true;
    on<AttributesChanged>(event, [this](const AttributesChanged& changes) {
        const auto trophies = changes.values.find(ATTR_TROPHY);
        if (trophies == changes.values.end()) return;
        const auto [before, now] = trophies->second;
        // Trophies that change within one league raise no mark; falling to another league does so
        // just as rising does.
        if (leagueOf(before) != leagueOf(now)) showLeagueNews(true);
    });
}

void QoRMainUIView::showLeagueNews(bool shown) {
    leagueNews_.setVisible(shown);
    PlayerConfig config(game_.host.settings);
    // Written only when it differs, which spares the settings a write when the constructor
    // restores the stored value.
    if (config.getTrophyWarn() != shown) config.setTrophyWarn(shown);
}

void QoRMainUIView::showTown(bool inTown) {
    bind_.widget("Panel_Town").setVisible(inTown);
    bind_.widget("Panel_Valley").setVisible(!inTown);
}

void QoRMainUIView::hud_update() { refresh(false); }

void QoRMainUIView::refresh(bool counting) {
    const Player& player = *game_.MyPlayer;
    figures.refresh(player, counting);
    figures.showName(game_.g_GuideLine->hidesName() ? "" : player.name);
    buttons.refresh(player);
    war.refresh(player);
}
