/*
 * Shows the activities as tabs, each with a poster and either a list of rewards, the month card or
 * a field for a gift code. The tab's index is the shared key: it picks the activity in
 * shownActivities, its words in posters and its button. Choosing a tab only resets the state and
 * marks the window stale; refresh() then draws everything from the player's data. Rewards in the
 * list are claimed through claimActivityReward(), which checks the room in the storages, while the
 * month card and the code send their requests directly.
 */
#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "item/gained_items.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "player/reward/activities.h"
#include "player/reward/vip.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/reward/claims.h"
#include "ui/reward/pages.h"
#include "ui/shop/pages.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/hd_message.json";

// The words and the face of each of `shownActivities`; "{}" is a count.
struct Poster {
    // Format strings that are filled at run time. Month card and gift code have no goal, because
    // no reward rows are drawn for them.
    const char *name, *standing, *goal, *figure;
};
// Must keep the order of shownActivities. The compiler refuses too many entries, but a wrong order
// goes unnoticed, and missing ones would leave null texts.
constexpr std::array<Poster, shownActivities.size()> posters{{
    {"累计签到", "本月已签到{}次", "累计签到{}次", "hero_53_full.png"},
    {"累计充值", "已充值{}天", "累计充值{}天", "hero_56_full.png"},
    {"登录有礼", "已登录{}天", "累计登录{}天", "hero_51_full.png"},
    {"等级礼包", "当前{}级", "达到{}级", "hero_58_full.png"},
    {"掠夺有奖", "已掠夺得胜{}次", "掠夺得胜{}次", "hero_55_full.png"},
    {"远征有奖", "已打赢{}场远征", "打赢{}场远征", "hero_50_full.png"},
    {"VIP日礼", "当前VIP{}", "VIP{}每日礼包", "hero_54_full.png"},
    {"月卡", "月卡在手，天天有宝石", "", "hero_52_full.png"},
    {"礼包码", "输入礼包码，领取奖励", "", "hero_57_full.png"},
}};

std::vector<TabGroup::Tab> activityTabs(const Bind& bind) {
    std::vector<TabGroup::Tab> tabs;
    for (const Poster& poster : posters) {
        // The buttons are numbered from 1, so the tab at index 0 gets btn_activity_1.
        Button& button = bind(numbered("btn_activity_", static_cast<int>(tabs.size()) + 1));
        button.setTitle(poster.name);
        tabs.push_back({button});
    }
    return tabs;
}

// The line under the poster. An end date goes before the fixed words of an activity; the empty
// string is left for those that have neither, and for the daily VIP gift when there is no next
// level.
std::string noteOn(const Player& player, int activity) {
    // The last second before the finish is shown: an activity that finishes at 00:00 on the 8th
    // reads as ending on the 7th.
    if (const auto timed = player.activeOpenState.find(activity); timed != player.activeOpenState.end())
        return "截止日期:" + getDateBySec(timed->second.finish - 1);
    if (activity == ACTIVITY_SIGN) return "每月1日重新累计";
    if (activity == ACTIVITY_MONTH_CARD) return "有效期内每天可以领取一次";
    if (activity == ACTIVITY_GIFT_CODE) return "每个礼包码只能使用一次";
    const VipRow* next = activity == ACTIVITY_VIP_DAILY ? nextVipRow(player.of<Vip>().vipLevel) : nullptr;
    return next ? fmt::format("再充值{}宝石即可成为VIP{}", gemsToReach(*next, player.of<Vip>().paySum), next->id) : "";
}

// All that can be fetched beside missions, a tab for each activity that is open.
class ActivityWindow : public Window {
public:
    explicit ActivityWindow(const WindowSetup& setup);
    void opened() { choose(0); }

private:
    void refresh() override;
    void choose(std::size_t tab);
    void showTabs();
    void showPoster();
    void showRewards();
    void showReward(const ActivityReward& reward, Widget& row);
    void showMonthCard();
    void sendCode();
    void showCDKeyPanel(const std::vector<p_goods>& awards);

    // The chosen index is used unchecked here and in poster(), so the tabs, shownActivities and
    // posters must have the same length.
    int activity() const { return shownActivities[tabs_.chosen()]; }
    const Poster& poster() const { return posters[tabs_.chosen()]; }

    TabGroup tabs_{activityTabs(bind)};
    // The buttons' places in the layout, by tab. showTabs() moves the buttons, so these can be
    // read only before the first refresh.
    std::vector<Vec2> tabPlaces_;
    // True from choose() until showRewards() has scrolled once.
    bool justChosen_ = false;
    ListView& rewards_ = bind("ListView_Rewards");
    TextField& code_ = bind("TextField_Code");
};

ActivityWindow::ActivityWindow(const WindowSetup& setup) : Window(setup, layout) {
    closeWith({"btn_close"});
    for (std::size_t tab = 0; tab < tabs_.size(); ++tab) tabPlaces_.push_back(tabs_.button(tab).position());
    // A tap goes through the same choose() as opening does, so the code field and the scrolling
    // are reset in both cases.
    tabs_.onChoose = [this](std::size_t tab) { choose(tab); };
    bind.widget("btn_to_sign").onTap = [this] { windows.replaceTop(active_sign_ui); };
    bind.widget("btn_recharge").onTap = [this] { windows.replaceTop(shop_goods_ui.with({SHOP_TREASURE})); };
    bind.widget("btn_card").onTap = [this] { claimReward(player(), ACTIVITY_MONTH_CARD, 0); };
    bind.widget("btn_code").onTap = [this] { sendCode(); };
    code_.onEnter = [this] { sendCode(); };

    follow({Topic::Activities, Topic::SignIn, Topic::Account, Topic::Vip});
    hear<ActivitiesRenewed>([this](const auto&) { choose(0); });
    // Also heard while the window is closed, which is why showCDKeyPanel() asks isOpen().
    hear<GiftOpened>([this](const GiftOpened& gift) { showCDKeyPanel(gift.goods); });
    hear<MonthCardPaid>([this](const auto&) { game.tips->showTips(fmt::format("成功领取{}宝石!", monthCardGems)); });
}

// Prepares a tab without drawing it. The old rows go at once, as they belong to another activity,
// and a half-typed code is dropped; markStale() leaves the drawing to refresh().
void ActivityWindow::choose(std::size_t tab) {
    tabs_.choose(tab);
    rewards_.clear();
    justChosen_ = true;
    code_.stopWriting();
    code_.setText("");
    markStale();
}

void ActivityWindow::refresh() {
    showTabs();
    showPoster();
    // Exactly one of the three panels is visible: card, code or rewards. The code panel needs no
    // filling.
    const bool isCard = activity() == ACTIVITY_MONTH_CARD, isCode = activity() == ACTIVITY_GIFT_CODE;
    bind.widget("Panel_Card").setVisible(isCard);
    bind.widget("Panel_Code").setVisible(isCode);
    bind.widget("Panel_Rewards").setVisible(!isCard && !isCode);
    if (isCard) showMonthCard();
    if (!isCard && !isCode) showRewards();
}

// A tab opens at the first reward that its badge counts: those that were taken would push it out of sight.
void ActivityWindow::showRewards() {
    // A local copy that ends with this call, so what a row keeps for later must be copied out of
    // it.
    const auto rewards = rewardsOf(player(), activity());
    rewards_.show(rewards, &ActivityReward::key,
                  [this](const ActivityReward& reward, Widget& row) { showReward(reward, row); });
    bind.widget("Label_Empty").setVisible(rewards.empty());
    // Only the first drawing after choose() scrolls. Later refreshes, for instance after a claim,
    // leave the list where the player has it.
    if (!std::exchange(justChosen_, false)) return;
    const auto ready = std::ranges::find(rewards, Claim::Ready, &ActivityReward::claim);
    // With the claims Taken, Taken, Ready it scrolls to row 2; with nothing ready, to the top.
    rewards_.scrollToRow(ready == rewards.end() ? 0 : static_cast<std::size_t>(ready - rewards.begin()));
}

// The tabs close up where an activity isn't open.
void ActivityWindow::showTabs() {
    // Moves on only for visible buttons: if the second activity is closed, the third button takes
    // the second place. There are as many places as tabs, so it can't run past the end.
    auto place = tabPlaces_.begin();
    for (std::size_t tab = 0; tab < tabs_.size(); ++tab) {
        Button& button = tabs_.button(tab);
        button.setVisible(isActivityOpen(player(), shownActivities[tab]));
        if (button.visible()) button.setPosition(*place++);
        tabs_.setNews(tab, activityNews(player(), shownActivities[tab]));
    }
}

void ActivityWindow::showPoster() {
    const int progress = activityProgress(player(), activity());
    bind.image("Image_Figure").setPicture(poster().figure);
    // fmt::runtime is needed because the text comes from a table and can't be checked at compile
    // time. Texts without "{}" simply leave the number unused.
    bind.label("Label_Standing").setText(fmt::format(fmt::runtime(poster().standing), progress));
    bind.label("Label_Note").setText(noteOn(player(), activity()));
    bind.widget("btn_to_sign").setVisible(activity() == ACTIVITY_SIGN);
    bind.widget("btn_recharge").setVisible(activity() == ACTIVITY_VIP_DAILY);
}

void ActivityWindow::showReward(const ActivityReward& reward, Widget& row) {
    const Bind widgets(ui(), row, layout);
    widgets.label("Label_Goal").setText(fmt::format(fmt::runtime(poster().goal), reward.needed));
    // Capped, so that 12 sign-ins towards a goal of 7 read 7/7.
    const int progress = std::min(activityProgress(player(), reward.activity), reward.needed);
    showCount(widgets("PBar_Progress"), progress, reward.needed);
    widgets.widget("Panel_Waits").setVisible(reward.claim == Claim::Ready);
    showAwards(game, widgets("Panel_Awards"), reward.goods);
    Button& take = widgets("btn_take");
    showClaim(take, reward.claim);
    // Set anew at each drawing, and with copies of activity and key: the reward lives in the local
    // list of showRewards() and is gone by the time of a tap.
    take.onTap = [this, activity = reward.activity, key = reward.key] { claimActivityReward(game, activity, key); };
}

void ActivityWindow::showMonthCard() {
    // Relies on rewardsOf() giving a reward for the month card even when the player has none, then
    // with the claim Unearned; front() of an empty list is undefined.
    const ActivityReward today = rewardsOf(player(), ACTIVITY_MONTH_CARD).front();
    bind.label("Label_Days").setNumber(monthCardDaysLeft(player()));
    bind.label("Label_CardGems").setText(fmt::format("每天{}宝石", monthCardGems));
    bind.widget("Label_NoCard").setVisible(today.claim == Claim::Unearned);
    showClaim(bind("btn_card"), today.claim);
}

void ActivityWindow::sendCode() {
    // The field is emptied only in the callback, so the typed code stays visible until then. The
    // callback is bound to life because the window may be gone by that time.
    send_key_string(player(), code_.text()).holds(busy()).then(life, [this](const auto&) { code_.setText(""); });
}

void ActivityWindow::showCDKeyPanel(const std::vector<p_goods>& awards) {
    // With this window open the goods come up in the gift window; otherwise the general display of
    // gained items takes them.
    if (isOpen())
        windows.openPage(gift_award_ui, awards);
    else
        game.gain_item_ui->openWindow(awards);
}

}  // namespace

void registerActivityWindow(WindowRegistry& windows) { windows.add<ActivityWindow>(activity_ui); }
