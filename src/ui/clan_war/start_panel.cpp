/*
 * Covers the states in which no war is matched, with one zone for starting a search and one for a
 * search under way. The buttons only send requests; the panel itself changes when UpdateControl
 * brings another state.
 */
#include "ui/clan_war/start_panel.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>

#include "engine/node/action.h"
#include "engine/widget/label.h"
#include "game.h"
#include "guild/clan_records.h"
#include "guild/war/war_messages.h"
#include "ui/clan_war/pages.h"
#include "ui/clan_war/war_ways.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_registry.h"

namespace {

// One full turn as `share` goes from 0 to 1, so the end of a round meets the start of the next: 0
// puts the node 26 to the side of the middle along x, and 0.25 puts it 26 along y.
Action circling(Vec2 middle) {
    return repeatForever(follow(2, [middle](Node& node, float share) {
        constexpr float radius = 26;
        const float angle = share * 2 * std::numbers::pi_v<float>;
        node.setPosition(middle + Vec2{std::cos(angle), std::sin(angle)} * radius);
    }));
}

}  // namespace

QoRUIGuildWarStartUI::QoRUIGuildWarStartUI(Game& theGame, Node& layer)
    : WarScenePanel(theGame, layer, "res/ui/newui/gw_start.json") {
    bind.widget("Btn_GWInfo").onTap = [this] { game.g_UIMgr->openPage(war_rules_ui, {idxOverview}); };
    bind.below("Panel_BtnZone").widget("Button_Exit").onTap = [this] { leaveClanWar(game); };
    bind.widget("Button_StartSearch").onTap = [this] { request_clan_war_search_operate(player(), true); };
    // Both zones have a Button_Exit, hence the lookup below each: this one asks to stop the
    // search, the other leaves the scene.
    bind.below("Panel_WidgetSearching").widget("Button_Exit").onTap = [this] { askToStop(); };
    Widget& magnifier = bind("Image_Magnifier");
    // The position is read once, before the action moves the node, and stays the centre of the
    // circle.
    magnifier.run(circling(magnifier.position()));
}

void QoRUIGuildWarStartUI::UpdateControl(int state) {
    // Compares the old state with the new one, so it must come before state_ is overwritten.
    if (state_ == stateSearch && state != stateSearch) game.dialogs->endPopup();  // there is nothing to stop any more
    state_ = state;
    setVisible(!isMatched(state));
}

void QoRUIGuildWarStartUI::refresh() {
    bind.widget("Panel_WidgetStart").setVisible(state_ != stateSearch);
    bind.widget("Panel_WidgetSearching").setVisible(state_ == stateSearch);
    bind.widget("Label_Failed").setVisible(state_ == stateSearchFailed);
    // The single join_num stands on both sides of the text: 10 gives "10  VS  10".
    if (const QorGuildData* clan = GetMyClanData(player()); clan && clan->GetClanWarInfo())
        bind.label("Label_VSNum").setText(fmt::format("{0}  VS  {0}", clan->GetClanWarInfo()->join_num));
}

void QoRUIGuildWarStartUI::askToStop() {
    // The answer needs only the player, so the callback holds no pointer to this panel.
    game.dialogs->showPopup({.title = DialogText::None, .text = popupText::stopWarSearch},
                            [&asker = player()] { request_clan_war_search_operate(asker, false); });
}
