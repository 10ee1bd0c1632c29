/*
 * Runs the war button, which switches between its usual look and the choice of ways to fight.
 * open() is the one place that changes this state: taps, touches outside and tips all go through
 * it, and closing also puts out the lights. The mark on the clan war button comes from the
 * player's badge text and depends on whether that button is enabled, which refresh() settles
 * first.
 */
#include "ui/hud/war_panel.h"

#include "engine/figure/figure.h"
#include "engine/widget/label.h"
#include "game.h"
#include "guild/war/war_messages.h"
#include "player/player.h"
#include "scene/village/village_commands.h"
#include "ui/clan_war/war_ways.h"
#include "ui/common/pieces/single_tap.h"
#include "ui/common/window.h"
#include "ui/common/window_effects.h"
#include "ui/expedition/pages.h"
#include "ui/search/pages.h"

namespace {
constexpr std::string_view unseenWar = "!";
}

WarPanel::WarPanel(Game& game, WindowHost& windows, const Bind& bind, Widget& hud)
    : game_(game),
      windows_(windows),
      panel_(bind("Panel_War")),
      usual_(bind("Panel_War_Normal")),
      ways_(bind("Panel_War_2rd")),
      guildWar_(bind("Btn_GuildWar")),
      noGuild_(bind("Panel_NoGuild")),
      warning_(bind("Image_guildwarn")),
      warningText_(bind("Label_guildwarnnum")),
      lootLight_(highlight(game, bind("Button_Loot"), HighlightKind::Way, 1.5f)),
      dungeonLight_(highlight(game, bind("Button_Dungeon"), HighlightKind::Way, 1.5f)) {
    Widget& attack = bind("Btn_Attack");
    onSingleTap(attack, [this] { open(!opened_); });
    lead(bind("Button_Loot"), search_ui.with(SearchFor::Loot));
    lead(bind("Button_Dungeon"), dungeon_map_ui.with({}));
    guildWar_.onTap = [this] {
        open(false);
        // Only the "!" is used up by looking; another text stays until the badge itself changes.
        if (warningText_.text() == unseenWar) set_btnStatus_ClanWar(*game_.MyPlayer, "");
        openCurrentWar(game_);
    };
    // A touch outside the open panel closes it.
    hud.touch().watch = [this](const Touch& touch, TouchPhase phase) {
        // Touches inside the panel's box are left to its own buttons.
        if (phase == TouchPhase::Ended && opened_ && !panel_.worldBox().contains(touch.place)) open(false);
    };
    // Puts the widgets into the closed state that opened_ claims, and hides both new lights.
    open(false);
}

void WarPanel::lead(Widget& button, Opening page) {
    button.onTap = [this, page = std::move(page)] {
        open(false);
        windows_.openPage(page);
    };
}

void WarPanel::open(bool opened) {
    // Selection is cleared only on opening, and only if there is a village to clear it in.
    opened_ = opened;
    // The panel's buttons stand where those of a selected building do.
    if (VillageCommands* village = opened ? windows_.village() : nullptr) village->clearSelection();
    usual_.setVisible(!opened);
    ways_.setVisible(opened);
    if (!opened) hideButtonTips();
}

void WarPanel::showTips(Node& light, bool shown) {
    // Opens first, since the lights sit on buttons of the open panel. Hiding a light leaves the
    // panel as it is.
    if (shown) open(true);
    light.setVisible(shown);
}

void WarPanel::hideButtonTips() {
    lootLight_.setVisible(false);
    dungeonLight_.setVisible(false);
}

void WarPanel::refresh(const Player& player) {
    const bool inClan = player.clanData.has_value();
    guildWar_.setEnabled(inClan);
    guildWar_.setGray(!inClan);
    noGuild_.setVisible(!inClan);
    const std::string& mark = player.of<ClanWarBadge>().text;
    // Must follow setEnabled() above: the mark is shown only if the button is enabled. Outside a
    // clan, a badge text of "3" gives no mark and an empty label.
    SetGuildWarnTips(!mark.empty(), mark);
}

void WarPanel::SetGuildWarnTips(bool shown, std::string_view text) {
    const bool mayShow = guildWar_.enabled();
    warning_.setVisible(shown && mayShow);
    warningText_.setText(mayShow ? text : "");
}
