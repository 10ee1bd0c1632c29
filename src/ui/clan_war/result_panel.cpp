/*
 * Shows the outcome of a war in stateFinish: the score, both clans' figures and the player's
 * reward. UpdateControl shows the panel and brings the result to the front, and two buttons then
 * switch between the result zone and the free view of the map. The figures come from refresh,
 * which looks the record up by warId_ and leaves the widgets as they are when there is none.
 */
#include "ui/clan_war/result_panel.h"

#include <fmt/format.h>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "guild/war/war_messages.h"
#include "player/player.h"
#include "ui/common/icons.h"
#include "ui/common/window_effects.h"

QoRUIGuildWarResultUI::QoRUIGuildWarResultUI(Game& theGame, Node& layer)
    : WarScenePanel(theGame, layer, "res/ui/newui/gw_result.json") {
    bind.widget("Button_CheckResult").onTap = [this] { showResult(true); };
    bind.widget("Button_CheckMap").onTap = [this] { showResult(false); };
    bind.widget("Button_StartNew").onTap = [this] {
        // The owner hears of it before the request goes out. onStartNew must be set, since an
        // empty std::function throws and the search would not be requested.
        onStartNew();
        request_clan_war_search_operate(player(), true);
    };
}

void QoRUIGuildWarResultUI::UpdateControl(int state, std::int64_t warId) {
    // Must come before setVisible, which refreshes at once and reads the war by this id.
    warId_ = warId;
    setVisible(state == stateFinish);
    if (state == stateFinish) showResult(true);
}

void QoRUIGuildWarResultUI::showResult(bool shown) {
    Widget& zone = bind("Panel_GuildWarResult");
    zone.setVisible(shown);
    if (shown) popUp(zone, bind.widget("Panel_Frame"));
    bind.widget("Button_CheckResult").setVisible(!shown);
}

void QoRUIGuildWarResultUI::refresh() {
    const QorGuildWarData* war = GetClanWarData(player(), warId_);
    if (!war) return;
    const int own = war->myClan.GetSumStarNum(), enemy = war->enemyClan.GetSumStarNum();
    bind.widget("Label_Win").setVisible(own > enemy);
    bind.widget("Label_Lose").setVisible(own < enemy);
    // Equal stars are a draw only if the own side has members: 0 - 0 with an empty roster shows
    // none of the three labels.
    bind.widget("Label_Draw").setVisible(own == enemy && war->myClan.GetMemberNum() > 0);
    bind.label("Label_Score").setText(fmt::format("{} - {}", own, enemy));
    showClan("Our", war->myClan);
    showClan("Enemy", war->enemyClan);
    showScore("Allie", war->myClan);
    showScore("Enemy", war->enemyClan);
    const WarReward reward = war->rewardOf(player().pId);
    // A reward equal to a default WarReward counts as nothing earned; its panel is hidden and the
    // label gives the reason instead.
    const bool hasEarned = reward != WarReward{};
    bind.widget("Panel_Reward").setVisible(hasEarned);
    showWarReward(bind.below("Panel_Reward"), reward);
    bind.label("Label_Reward").setText(hasEarned ? "存放在联盟城堡" : "没有：赢得星星的进攻才有奖励");
}

void QoRUIGuildWarResultUI::showClan(std::string_view whose, const WarSide& side) {
    bind.image(fmt::format("Image_{}GuildLogo", whose)).setPicture(getClanFlagIcon(side.info.clan_flag));
    bind.label(fmt::format("Label_{}GuildName", whose)).setText(side.info.clan_name);
}

// `whose` completes the widget names. The own side is "Allie" here, giving Label_AllieWinNum, but
// "Our" in showClan, giving Image_OurGuildLogo.
void QoRUIGuildWarResultUI::showScore(std::string_view whose, const WarSide& side) {
    bind.label(fmt::format("Label_{}WinNum", whose)).setNumber(side.GetWinNum());
    bind.label(fmt::format("Label_{}AttackNum", whose)).setNumber(side.GetAttackedNum());
    bind.label(fmt::format("Label_{}DestroyPer", whose)).setText(fmt::format("{:.2f}%", side.GetAvgDestroy()));
}
