/*
 * Fills the layout from the war record that warId_ names and from the stored state_. UpdateControl
 * sets both and redraws at once; after that a check in each frame marks the panel stale when the
 * player's clock reaches another second, which keeps the countdown moving. Texts, panels and the
 * rules page are chosen by state_, not by the record, so a change of state has to come in through
 * UpdateControl. Switching sides or wars is left to the owner's onSwitch and onCurrentWar, which
 * must be set before a tap, as an empty std::function throws.
 */
#include "ui/clan_war/main_panel.h"

#include <fmt/format.h>

#include <utility>

#include "config/design_config.h"
#include "devtools/test_war.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "guild/war/war_messages.h"
#include "player/player.h"
#include "scene/layout/layout_slots.h"
#include "ui/clan/pages.h"
#include "ui/clan_war/pages.h"
#include "ui/clan_war/war_ways.h"
#include "ui/clan_war/war_windows.h"
#include "ui/common/icons.h"
#include "ui/common/window_registry.h"

namespace {

const char* stageText(int state) {
    switch (state) {
        case statePrepare: return "准备日";
        case stateFighting: return "战斗日";
        default: return "战争已结束";
    }
}

TblDescribeIndex rulesPageOf(int state) {
    switch (state) {
        case statePrepare: return idxPrepare;
        case stateFighting: return idxFighting;
        // Whatever is neither the preparation nor the fighting state ends up here, the idle state
        // included.
        default: return idxResult;
    }
}

}  // namespace

QoRUIGuildWarMainUI::QoRUIGuildWarMainUI(Game& theGame, Node& layer)
    : WarScenePanel(theGame, layer, "res/ui/newui/gw_warmap.json"), target(game, bind("Panel_TargetControl")) {
    bind.widget("Button_CurrentWar").onTap = [this] { onCurrentWar(); };
    bind.widget("Button_CheckEnemySwitch").onTap = [this] { onSwitch(clanType_Enemy); };
    bind.widget("Button_CheckAllieSwitch").onTap = [this] { onSwitch(clanType_Allie); };
    bind.widget("Button_EditWarMap").onTap = [this] { getDataFromServer(game, LayoutTab::ClanWar); };
    bind.widget("Btn_GWInfo").onTap = [this] { openRules(); };
    bind.widget("Button_Info").onTap = [this] { game.g_UIMgr->openPage(warPages(warId_, state_ == stateFinish)); };
    bind.widget("Button_Exit").onTap = [this] { leaveClanWar(game); };
    root.eachFrame([this](double) {
        const std::int64_t now = player().clock.unixSeconds();
        // std::exchange stores the new second and hands back the old one, so the panel is marked
        // once for each change of the second and not in every frame.
        if (std::exchange(second_, now) != now) markStale();
    });
}

void QoRUIGuildWarMainUI::UpdateControl(int state, std::int64_t warId) {
    state_ = state;
    warId_ = warId;
    setVisible(isMatched(state));
}

void QoRUIGuildWarMainUI::ChangeShowMapButton(TblShowClanType side) {
    target.hide();
    // `side` is the one now on the map, and each button leads to the other one, so only the button
    // for the side not shown stays visible.
    bind.widget("Button_CheckEnemySwitch").setVisible(side == clanType_Allie);
    bind.widget("Button_CheckAllieSwitch").setVisible(side == clanType_Enemy);
}

void QoRUIGuildWarMainUI::refresh() {
    // Either pointer may be null. They are compared by address: the same record means that the war
    // on show is the current one, and only then can the reward panel appear.
    const QorGuildWarData *war = GetClanWarData(player(), warId_), *current = GetCurClanWarData(player());
    bind.widget("Button_CurrentWar").setVisible(current && current != war);
    bind.widget("Panel_Calculate").setVisible(war && war == current && state_ != statePrepare);
    bind.widget("Panel_Information").setVisible(war != nullptr);
    // Comes before the early return, so the target panel is redrawn even when the war has no
    // record.
    target.refresh();
    if (!war) return;
    showSide(bind.below("Panel_Allie"), war->myClan);
    showSide(bind.below("Panel_Enemy"), war->enemyClan);
    showWarReward(bind.below("Panel_Calculate"), war->rewardOf(player().pId));
    bind.label("Label_MyAttackNumValue").setNumber(war->attacksLeft(player().pId));
    schedulerCountDown(*war);
}

void QoRUIGuildWarMainUI::showSide(const Bind& view, const WarSide& side) const {
    view.label("Label_OurGuildName").setText(side.info.clan_name);
    view.image("Image_OurGuildLogo").setPicture(getClanFlagIcon(side.info.clan_flag));
    view.widget("Panel_Fight").setVisible(state_ != statePrepare);
    view.widget("Label_Members").setVisible(state_ == statePrepare && side.GetMemberNum() > 0);
    view.label("Label_Members").setText(fmt::format("{}人参战", side.GetMemberNum()));
    // The attacks both sides of the bar are measured by: 10 members with 2 attacks each would give
    // 20, and at 3 stars an attack the bar would be full at 60 stars.
    const int attacks = side.GetMemberNum() * g_DesignConfig.clan_war_attack_time;
    view.label("Label_OurScore").setNumber(side.GetSumStarNum());
    view.label("Label_OurAttackNum").setText(fmt::format("{}/{}", side.GetAttackedNum(), attacks));
    ProgressBar& bar = view("ProgressBar_OurScore");
    bar.setShare(side.GetSumStarNum(), attacks * mostStarsOfAnAttack);
}

// The countdown follows the device's clock, but the server says which day of the war it is.
void QoRUIGuildWarMainUI::schedulerCountDown(const QorGuildWarData& war) {
    const std::int64_t matched = war.GetTimestampMatched(), now = player().clock.unixSeconds();
    // A matched time of 0 counts as unknown, and then only state_ can end the war. Otherwise the
    // clock ends it too, even while state_ still says fighting; Panel_Waiting fills that gap until
    // the state is stateFinish or the reckoning time has passed.
    const bool known = matched > 0, over = state_ == stateFinish || (known && now >= battleDayEnd(matched));
    bind.label("Label_Day").setText(stageText(over ? stateFinish : state_));
    bind.label("Label_Time").setText(known && !over ? timeLeftOfWarDay(matched, now) : "0小时0分");
    bind.widget("Panel_MyAttacks").setVisible(state_ == stateFighting && !over && war.sideOf(player().pId));
    bind.widget("Panel_Waiting").setVisible(over && state_ != stateFinish && now < reckoningEnd(matched));
}

void QoRUIGuildWarMainUI::openRules() {
    // With this switch on, the button feeds a test war to the player and returns before any rules
    // page is opened.
    if (player().of<QorClanWarDataManager>().DEBUG_SWITCH_LOCAL_CLAN_WAR) return feedTestWar(player());
    game.g_UIMgr->openPage(war_rules_ui, {rulesPageOf(state_)});
}
