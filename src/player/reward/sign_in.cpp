/*
 * Tracks the days signed this month, the missed days made up for with gems, and the cumulative
 * awards for many signs. The rules work on a SignMgr and a date alone, so they need no player; the
 * handlers apply the server's replies to the player's SignMgr and announce the change. Items are
 * looked up by the number of signs, so a reply must raise the count before its award is read.
 */
#include "player/reward/sign_in.h"

#include <algorithm>

#include "config/design_config.h"
#include "config/tables.h"
#include "messages/activity.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/reward/awards.h"

namespace {
// Kept apart from SignMgr, whose starting values can't be told from a real month without signs.
struct SignInfo {
    bool hasCome = false;
};
}  // namespace

// Each day made up for raises the next price: with a base of 10 and a step of 5, the third one
// costs 10 + 2 * 5 = 20.
int getRecoverSignCost(const SignMgr& sign) {
    return g_DesignConfig.base_daily_sign_recover_cost_value +
           sign.month_recover * g_DesignConfig.daily_sign_recover_cost_value;
}

Missing canRecoverSign(const SignMgr& sign, Date today, int gems) {
    const int cost = getRecoverSignCost(sign);
    if (gems < cost) return {Missing::Gems, GEM, cost - gems};
    // The most signs possible without paying: on day 10 with 8 signs and today still open it is 9,
    // so one day was missed. With today signed and 10 signs, none was.
    const int signable = sign.month_times + (sign.is_today_sign ? 0 : 1);
    return today.day > signable ? Missing{} : Missing{Missing::Unknown};  // no day was missed
}

int signsNeeded(const DailySignAccRow& award, Date today) {
    // The whole month's award follows the length of the month, and so does a row with a count of
    // 0.
    return award.id == wholeMonthAward || award.count == 0 ? today.daysInMonth() : award.count;
}

CanTakeSignAccAwardRet canTakeSignAward(const SignMgr& sign, Date today, int award) {
    using enum CanTakeSignAccAwardRet;
    // Looked up before the row and the count, so an award taken earlier stays Taken whatever these
    // say.
    if (std::ranges::find(sign.acc_sign_status, award) != sign.acc_sign_status.end()) return Taken;
    const DailySignAccRow* row = g_CSVHashConfig.dailySignAcc.find(award);
    if (!row) return Error;
    if (sign.month_times >= signsNeeded(*row, today)) return CanTake;
    return award == wholeMonthAward ? NoEnoughSignAllCount : NoEnoughSignCount;
}

std::vector<p_goods> signAwardItems(int monthTimes) {
    const DailySignRow* row = g_CSVHashConfig.dailySign.find(monthTimes);
    // Wrapped in an array of one to use the goodsOf that skips awards without a mark or item.
    return row ? goodsOf(std::array<MarkedAward, 1>{row->item_award}) : std::vector<p_goods>{};
}

std::vector<p_goods> accAwardItems(int award) {
    const DailySignAccRow* row = g_CSVHashConfig.dailySignAcc.find(award);
    return row ? goodsOf(row->item_award) : std::vector<p_goods>{};
}

void signToday(SignMgr& sign) {
    sign.is_today_sign = true;
    ++sign.month_times;
}

void recoverSign(SignMgr& sign) {
    // Today's flag stays as it is: the sign is for a past day, and today can still be signed.
    ++sign.month_times;
    ++sign.month_recover;
}

void resetSign(SignMgr& sign, bool monthChanged) {
    if (monthChanged) sign = {};
    // Must come after the line above, because a fresh SignMgr counts today as signed.
    sign.is_today_sign = false;
}

bool isSignInfoKnown(const Player& player) { return player.of<SignInfo>().hasCome; }
void sendDailySignReq(Player& player, bool recover) { player.requests.request(c2s_daily_sign{recover}); }
Request<c2s_daily_sign_acc> sendDailySignAccReq(Player& player, int award) {
    return player.requests.request(c2s_daily_sign_acc{award});
}

void takeSignAward(Player& player, int award) {
    auto& taken = player.of<SignMgr>().acc_sign_status;
    // A repeated reply ends here, so the items are shown and the room is used only once.
    if (std::ranges::find(taken, award) != taken.end()) return;
    taken.push_back(award);
    gain(player, accAwardItems(award));
}

void registerSignHandlers(Handlers& handlers, Player& player) {
    SignMgr& month = player.of<SignMgr>();
    player.atLogin.push_back([&] { player.requests.request(c2s_daily_sign_info{}); });
    handlers.on<s2c_daily_sign_info>([&](const auto& info) {
        month = {info.month_times, info.month_recover, info.is_today_sign, info.acc_sign_status};
        player.of<SignInfo>().hasCome = true;
        changed(player, Topic::SignIn);
    });
    handlers.on<s2c_daily_sign>([&](const auto& reply) {
        if (reply.is_recover)
            recoverSign(month);
        else
            signToday(month);
        // The count already includes this sign: after 4 earlier ones, row 5 gives the award.
        gain(player, signAwardItems(month.month_times));
        changed(player, Topic::SignIn, Topic::Activities);
    });
    handlers.on<s2c_daily_sign_acc>([&](const auto& reply) {
        takeSignAward(player, reply.index);
        changed(player, Topic::SignIn);
    });
    handlers.on<s2c_daily_sign_reset>([&](const auto& reset) {
        resetSign(month, reset.is_mon_change);
        changed(player, Topic::SignIn);
    });
}
