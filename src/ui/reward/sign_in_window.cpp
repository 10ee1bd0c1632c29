/*
 * Shows the month's signs as numbered cells, with tabs for the awards that a number of signs
 * earns. Cells count signs and not dates: month_times says how many are stamped. Signing today and
 * making up for a missed day both end in sign(), which lets claimGoods() check the room and tests
 * once more before it sends. Nothing is changed here after sending; the window redraws from the
 * player's data.
 */
#include <fmt/format.h>

#include "config/tables.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/activities.h"
#include "player/reward/sign_in.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/reward/claims.h"
#include "ui/reward/pages.h"

namespace {

// Number of day cells in the layout; those beyond the length of the month are hidden.
constexpr int mostDays = 31;

std::vector<TabGroup::Tab> awardTabs(const Bind& bind) {
    std::vector<TabGroup::Tab> tabs;
    // The tab at index i stands for the award with key i + 1, a rule that tab_id() and
    // refreshAccTab() share.
    for (int award = 1; award <= wholeMonthAward; ++award) tabs.push_back({bind.button(numbered("btn_acc_", award))});
    return tabs;
}

// A cell for each sign of the month, and the awards for so many of them.
class ActiveSignUI : public Window {
public:
    explicit ActiveSignUI(const WindowSetup& setup);

private:
    void refresh() override;
    void showDay(int day, bool isNext);
    void refreshAccTab();
    void refreshAccItemList(const ActivityReward& award);
    void sign(bool recover);
    void offerRecovery();

    const SignMgr& signs() const { return player().of<SignMgr>(); }
    Date today() const { return dateOf(player().clock.unixSeconds()); }
    // Converts to true when something is missing, so a false result means that a recovery is
    // possible.
    Missing recoveryLacks() const { return canRecoverSign(signs(), today(), player().gem); }
    int tab_id() const { return static_cast<int>(tabs_.chosen()) + 1; }

    Button &sign_ = bind("btn_sign"), &recover_ = bind("btn_recover"), &take_ = bind("btn_take");
    Label &date_ = bind("Label_Date"), &times_ = bind("Label_Times"), &lacking_ = bind("Label_Lacking");
    Widget& awards_ = bind("Panel_Awards");
    TabGroup tabs_{awardTabs(bind)};
};

ActiveSignUI::ActiveSignUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/hd_sign.json") {
    closeWith({"btn_close", "Panel_close"});
    sign_.onTap = [this] { sign(false); };
    recover_.onTap = [this] { offerRecovery(); };
    take_.onTap = [this] { claimActivityReward(game, ACTIVITY_SIGN, tab_id()); };
    // refresh() reads the chosen tab itself, so marking the window stale is enough.
    tabs_.onChoose = [this](std::size_t) { markStale(); };
    follow({Topic::SignIn, Topic::Activities, Topic::Account});
}

void ActiveSignUI::refresh() {
    const SignMgr& month = signs();
    const bool known = isSignInfoKnown(player());
    const Date date = today();
    date_.setText(fmt::format("{}年{}月{}日", date.year, date.month, date.day));
    times_.setNumber(month.month_times);
    sign_.setTitle(known && month.is_today_sign ? "今日已签" : "签到");
    setUsable(sign_, month.canSignToday());
    // Stays enabled even when a recovery isn't possible, so that offerRecovery() can answer the
    // tap; only before the sign data is known is it shut.
    recover_.setEnabled(known);
    recover_.setGray(!known || recoveryLacks());  // a tap says why
    for (int day = 1; day <= mostDays; ++day) {
        bind.widget(numbered("Panel_Day_", day)).setVisible(day <= date.daysInMonth());
        // The next cell follows the last sign, whatever the date: after 5 signs it is cell 6, even
        // on the 20th.
        showDay(day, month.canSignToday() && day == month.month_times + 1);
    }
    refreshAccTab();
}

void ActiveSignUI::showDay(int day, bool isNext) {
    const Bind cell = bind.below(numbered("Panel_Day_", day));
    const bool isSigned = day <= signs().month_times;
    showAwards(game, cell("Panel_Award"), signAwardItems(day));
    cell.widget("Panel_Award").setOpacity(isSigned ? 0.45f : 1);
    cell.label("Label_Day").setNumber(day);
    cell.widget("Panel_Next").setVisible(isNext);
    Widget& mark = cell("Image_Signed");
    // Must come before setVisible(), as the old visibility tells a new sign from one already
    // drawn. While the window is hidden the marks appear without the stamp.
    if (isSigned && !mark.visible() && root().visible()) stampIn(mark);
    mark.setVisible(isSigned);
}

void ActiveSignUI::refreshAccTab() {
    // Starts from "no award", so that nothing of the former tab remains if the chosen one isn't
    // among the rewards.
    awards_.setVisible(false);
    showClaim(take_, Claim::Unearned);
    for (const ActivityReward& award : rewardsOf(player(), ACTIVITY_SIGN)) {
        // Such keys have no tab, and key 0 would wrap to a huge index below.
        if (award.key < 1 || award.key > wholeMonthAward) continue;
        const auto tab = static_cast<std::size_t>(award.key - 1);
        tabs_.button(tab).setTitle(award.key == wholeMonthAward ? "全勤奖励" : fmt::format("累计{}次", award.needed));
        tabs_.setNews(tab, award.claim == Claim::Ready ? 1 : 0);
        if (award.key == tab_id()) refreshAccItemList(award);
    }
}

void ActiveSignUI::refreshAccItemList(const ActivityReward& award) {
    awards_.setVisible(true);
    showAwards(game, awards_, award.goods);
    showClaim(take_, award.claim);
    // With 7 needed and 5 signs made this gives 2. It is only shown while the award is unearned,
    // so it doesn't appear as zero or less for an earned one.
    const int lacking = award.needed - signs().month_times;
    lacking_.setText(award.claim == Claim::Unearned ? fmt::format("再签到{}次", lacking) : "");
}

void ActiveSignUI::sign(bool recover) {
    const auto ask = [this, recover] {
        // Tested when the request is about to go, not only at the tap: the popup about lost goods
        // may have stood open meanwhile, and the day, the gems or the signs may have changed.
        const bool mayAsk = recover ? !recoveryLacks() : signs().canSignToday();
        if (mayAsk) sendDailySignReq(player(), recover);
    };
    // Both ways of signing bring the award of the next cell, so the room is checked for
    // month_times + 1.
    claimGoods(game, signAwardItems(signs().month_times + 1), whileAlive(life, ask));
}

void ActiveSignUI::offerRecovery() {
    // The order decides what the player is told: an unanswered request first, then missing gems,
    // and any other obstacle as the limit reached.
    if (player().requests.mustWait(c2s_daily_sign{})) return game.tips->showTips(tipText::unanswered);
    const Missing missing = recoveryLacks();
    if (missing.what == Missing::Gems) return game.dialogs->showMBox(popupText::noResource, popupText::noGems);
    if (missing) return game.tips->showTips("已达到最大次数");
    const int price = getRecoverSignCost(signs());
    game.dialogs->showShoppingDialogue(
        {.title = "补签", .text = fmt::format("确定花费{}宝石补签吗?", price), .price = price, .picture = "calendar"},
        whileAlive(life, [this] { sign(true); }));
}

}  // namespace

void registerSignInWindow(WindowRegistry& windows) { windows.add<ActiveSignUI>(active_sign_ui); }
