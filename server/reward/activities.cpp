/*
 * Runs the daily and monthly activities: login and payment counts, VIP and month card awards, and
 * the boost events. Most of it works on the account's ActivityState, where counts hold progress
 * and taken holds the rewards already handed out. startDay() clears what belongs to the old day or
 * month before it counts the new day's login. For a player who isn't connected it stops after
 * clearing, and the handler before login does the counting and opens the event.
 */
#include <algorithm>

#include "common/calendar.h"
#include "common/speedup_price.h"
#include "config/tables.h"
#include "messages/activity.h"
#include "player/attributes.h"
#include "player/reward/activities.h"
#include "player/reward/vip.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

constexpr int firstPaymentTaken = 1;

bool contains(const auto& list, const auto& value) { return std::ranges::find(list, value) != list.end(); }

// The level comes straight from the account, so it outlives the monthly clearing of counts. An
// activity without an entry has progress 0.
int progressOf(const Account& account, int activity) {
    if (activity == ACTIVITY_LEVEL) return account.level;
    const auto counted = account.activities.counts.find(activity);
    return counted == account.activities.counts.end() ? 0 : counted->second;
}

// Of the day: one kind of building is boosted for less.
void openBoostEvent(Account& account, std::int64_t now) {
    // The event follows from the date alone, so a second call on the same day gives the same
    // result. If an event came every 3 days and there were 4 kinds, day 21 would bring event
    // number 7 and open the kind at offset 7 % 4 = 3, while day 22 would leave the map empty.
    constexpr int kinds = lastBoostActivity - firstBoostActivity + 1;
    const std::int64_t end = nextMidnight(now), day = end / secondsADay;
    OpenActivities& open = account.village.activeOpenState;
    open.clear();
    if (day % daysToABoostEvent == 0)
        open[firstBoostActivity + static_cast<int>(day / daysToABoostEvent % kinds)] = {end - secondsADay, end,
                                                                                        boostEventPrice};
}

// Reads whatever events are open at the moment, so closings must be told before openBoostEvent()
// replaces them.
void tellBoostEvents(Session& session, bool opens) {
    for (const auto& [id, event] : session.account->village.activeOpenState)
        session.push(s2c_activity_notice{
            .id = id, .type = opens, .start = event.start, .finish = event.finish, .args = {*event.parameter}});
}

s2c_activity_info infoOf(const Account& account, std::int64_t now) {
    const ActivityState& state = account.activities;
    s2c_activity_info info{.month_card_reward = state.monthCardToday,
                           .month_card_time = state.monthCardEnd,
                           .vip_daily_list = state.vipToday};
    const Date today = dateOf(now);
    // These run from the first of this month to the first of the next, in step with startMonth(),
    // which clears their counts.
    for (const int id : {ACTIVITY_RECHARGE, ACTIVITY_LOGIN, ACTIVITY_EXPEDITION, ACTIVITY_LOOT})
        info.list.push_back({.id = id, .start = startOfMonth(today), .finish = startOfMonth(today, 1)});
    info.list.push_back({.id = ACTIVITY_LEVEL, .finish = startOfMonth({2100})});  // never ends
    for (const auto& [id, event] : account.village.activeOpenState)
        info.list.push_back({id, event.start, event.finish, {*event.parameter}});
    for (const auto& [id, count] : state.counts) info.count_list.push_back({id, count});
    for (const auto& [id, counts] : state.taken)
        for (const int count : counts) info.reward_list.push_back({id, count});
    return info;
}

// The count in the request names the reward by the progress it asks for. With a progress of 5, the
// reward for 3 can be taken once and the one for 7 is refused.
void takeReward(Session& session, const c2s_activity_reward& request) {
    Account& account = *session.account;
    // Daily VIP rewards come from the same table, but takeVipDaily() checks them against the VIP
    // level and a list that is cleared every day.
    const ScheduleRewardRow* row =
        request.id == ACTIVITY_VIP_DAILY ? nullptr : scheduleRewardOf(request.id, request.count);
    if (!row || progressOf(account, request.id) < request.count) return session.refuse(request, ERROR_NOT_FOUND);
    auto& taken = account.activities.taken[request.id];
    if (contains(taken, request.count)) return session.refuse(request, ERROR_TAKEN);
    taken.push_back(request.count);
    grant(account, goodsOf(row->reward));
    session.reply(s2c_activity_reward{request.id, request.count});
}

void takeVipDaily(Session& session, const c2s_activity_vip_award& request) {
    Account& account = *session.account;
    const ScheduleRewardRow* row = scheduleRewardOf(ACTIVITY_VIP_DAILY, request.vip_level);
    // Lower levels are open too: a player of VIP level 3 may also take the rows of levels 1 and 2,
    // each once a day.
    if (!row || request.vip_level > account.vip_level) return session.refuse(request, ERROR_LEVEL);
    if (contains(account.activities.vipToday, request.vip_level)) return session.refuse(request, ERROR_TAKEN);
    account.activities.vipToday.push_back(request.vip_level);
    grant(account, goodsOf(row->reward));
    session.reply(s2c_activity_vip_award{request.vip_level});
}

void takeVipLevel(Session& session, const c2s_vip_take_award& request) {
    Account& account = *session.account;
    const VipRow* row = g_CSVHashConfig.vip.find(request.vip_level);
    // The list holds levels whose award still waits, and erase both tests and removes. The row is
    // looked up first, so a level without one isn't struck off.
    if (!row || !std::erase(account.vip_award_levels, request.vip_level)) return session.refuse(request, ERROR_TAKEN);
    grant(account, goodsOf(row->item_award));
    session.reply(s2c_vip_take_award{request.vip_level});
}

void takeMonthCard(Session& session, const c2s_activity_monthcard_award& request) {
    Account& account = *session.account;
    if (account.activities.monthCardEnd < session.now()) return session.refuse(request, ERROR_CLOSED);
    // The exchange sets the flag and tells whether it was set before. It comes after the check of
    // the end, so a refusal for an expired card leaves the flag alone.
    if (std::exchange(account.activities.monthCardToday, true)) return session.refuse(request, ERROR_TAKEN);
    account.village.gem += monthCardGems;
    session.reply(s2c_activity_monthcard_award{});
}

void takeFirstPayment(Session& session, const c2s_activity_first_recharge& request) {
    Account& account = *session.account;
    int& state = account.counts[ATTR_FIRST_CHARGE];
    if (account.sum_pay <= 0 || state == firstPaymentTaken) return session.refuse(request, ERROR_TAKEN);
    state = firstPaymentTaken;
    grant(account, firstPaymentAward);
    session.reply(s2c_activity_first_recharge{});
}

// A login counts once a day. For a player who is here at midnight, the new day's login counts then.
void countLogin(Account& account, std::int64_t now) {
    ActivityState& state = account.activities;
    // The stored time serves as a flag: 0 means not counted yet, and startDay() sets it back to 0.
    if (!std::exchange(state.loginToday, now)) ++state.counts[ACTIVITY_LOGIN];
}

// The player's level doesn't start again with the month, so neither do its awards.
void startMonth(ActivityState& state) {
    state.counts.clear();
    std::erase_if(state.taken, [](const auto& entry) { return entry.first != ACTIVITY_LEVEL; });
}

void startDay(Session& session, NewDay day) {
    Account& account = *session.account;
    ActivityState& state = account.activities;
    // Must come before countLogin() below, or the login on the first of the month would be wiped
    // with the old counts.
    if (day.newMonth) startMonth(state);
    state.vipToday.clear();
    state.monthCardToday = false;
    state.loginToday = state.paymentToday = 0;
    account.buy_energy_count = 0;
    account.counts[ATTR_DIAL] = 0;
    if (!session.isConnected()) return;
    session.push(s2c_activity_daily_reset{});
    tellBoostEvents(session, false);
    openBoostEvent(account, session.now());
    tellBoostEvents(session, true);
    countLogin(account, session.now());
    if (day.newMonth) session.push(infoOf(account, session.now()));  // new deadlines, nothing taken
}

// "pay YUAN": what a payment would bring.
bool payYuan(Session& session, const std::vector<int>& numbers) {
    constexpr int mostYuan = 100'000, mostPaid = 1'000'000'000;
    Account& account = *session.account;
    // The paid sum is tested before this payment is added, so it can pass mostPaid by one payment
    // at most.
    if (numbers.size() != 1 || numbers[0] < 1 || numbers[0] > mostYuan || account.sum_pay > mostPaid) return false;
    account.village.gem += numbers[0] * gemsForAYuan;
    account.sum_pay += numbers[0] * paidForAYuan;
    ActivityState& state = account.activities;
    // The activity counts days on which something was paid.
    if (!std::exchange(state.paymentToday, session.now())) ++state.counts[ACTIVITY_RECHARGE];
    for (const VipRow& row : g_CSVConfig.vip) {
        // Levels are climbed row by row, so a large payment leaves an award waiting for each level
        // passed. From level 1 to 3 that adds 2 and 3, provided the rows stand in ascending order.
        if (row.id <= account.vip_level || row.id > topVipLevel || account.sum_pay < paidSumFor(row)) continue;
        account.vip_level = row.id;
        account.vip_award_levels.push_back(row.id);
    }
    return true;
}

// "monthcard": one more month.
bool giveMonthCard(Session& session, const std::vector<int>& numbers) {
    std::int64_t& end = session.account->activities.monthCardEnd;
    // A running card is extended from its end, an expired one from now: with 5 days left, the new
    // end is monthCardDays + 5 days away.
    end = std::max(end, session.now()) + monthCardDays * secondsADay;
    session.push(s2c_activity_monthcard_time{end});
    return numbers.empty();
}

}  // namespace

void serveActivities(Desk& desk) {
    desk.whenDayBegins(startDay);
    desk.onCommand("pay", payYuan);
    desk.onCommand("monthcard", giveMonthCard);
    desk.beforeLogin([](Session& session) {
        countLogin(*session.account, session.now());
        openBoostEvent(*session.account, session.now());
    });
    desk.on<c2s_activity_info>(
        [](Session& session, const auto&) { session.reply(infoOf(*session.account, session.now())); });
    desk.on<c2s_activity_reward>(takeReward);
    desk.on<c2s_activity_vip_award>(takeVipDaily);
    desk.on<c2s_vip_take_award>(takeVipLevel);
    desk.on<c2s_activity_monthcard_award>(takeMonthCard);
    desk.on<c2s_activity_first_recharge>(takeFirstPayment);
}

}  // namespace server
