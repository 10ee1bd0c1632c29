/*
 * Takes in the server's news about activities, VIP awards, the month card, the first payment and
 * gift codes, and sends the requests for them. The list after the login replaces the counters and
 * the taken rewards; later messages change single entries. Rewards are paid out when their answer
 * arrives, and most answers are first checked against what is already marked as taken, so a
 * repeated one pays nothing. What a player may claim is worked out elsewhere from this state.
 */
#include "player/reward/activities.h"

#include "common/text_ids.h"
#include "core/log.h"
#include "messages/chat.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/reward/vip.h"
#include "player/reward/wheel.h"

namespace {

constexpr int firstWithoutTab = 100;
constexpr int opens = 1;

// Marks an activity as open. `activity` is an entry of the list or a notice: both have these fields.
void open(Player& player, const auto& activity) {
    // Replaces the whole entry, so a parameter from an earlier opening doesn't survive.
    Activity& state = player.activeOpenState[activity.id] = {activity.start, activity.finish, {}};
    // Boosts carry their parameter as the first argument; without arguments it is 0.
    if (activity.id >= firstBoostActivity) state.parameter = activity.args.empty() ? 0 : activity.args.front();
}

void recv_active_info(Player& player, const s2c_activity_info& info) {
    for (const auto& activity : info.list) open(player, activity);
    Activities& own = player.of<Activities>();
    // Builds the new state in full before assigning it, so the old firstCharge can still be read
    // here. The counters and taken rewards aren't named and become empty, which makes room for the
    // lists below.
    own = {.vipDayRewardTakenList = {info.vip_daily_list.begin(), info.vip_daily_list.end()},
           .monthCardEndTime = info.month_card_time,
           .canTakeMCard = info.month_card_reward,
           .firstCharge = own.firstCharge};  // "role_info" tells it
    for (const auto& [id, num] : info.count_list) own.activeTimesList[id] = num;
    // A reward is known by its activity and its count, so one activity may appear several times in
    // the list.
    for (const auto& [id, num] : info.reward_list) own.activeTakenList[id].insert(num);
    changed(player, Topic::Activities);
}

void recv_active_notice(Player& player, const s2c_activity_notice& notice) {
    if (notice.type == opens)
        open(player, notice);
    else
        player.activeOpenState.erase(notice.id);
    // The texts for the boosts follow one another in the order of the ids, so the distance from
    // the first boost picks the text.
    if (notice.type == opens && notice.id >= firstBoostActivity && notice.id <= lastBoostActivity)
        player.events(Notice{tipText::barracksBoostOpen + notice.id - firstBoostActivity});
    if (notice.id < firstWithoutTab) player.events(ActivitiesRenewed{});
    if (notice.type != opens && notice.id >= firstWithoutTab) routineLog("活动结束了");
    changed(player, Topic::Activities);
}

void recv_active_daily_reset(Player& player) {
    player.of<Activities>().vipDayRewardTakenList.clear();
    // Despite its name the flag means "taken", so false makes the award claimable again while the
    // card runs. The rewards in activeTakenList aren't daily and stay taken.
    player.of<Activities>().canTakeMCard = false;
    player.events(ActivitiesRenewed{});
    changed(player, Topic::Activities, Topic::SignIn);
}

void recvVipAward(Player& player, int vipLevel) {
    // The list of waiting awards guards the payout: a level that isn't in it, as after a repeated
    // answer, gives nothing.
    if (std::erase(player.of<Vip>().untakeVipAward, vipLevel) == 0) return;
    if (const VipRow* row = vipRowOf(vipLevel)) gain(player, goodsOf(row->item_award));
    changed(player, Topic::Vip);
}

void gainScheduled(Player& player, int activity, int count) {
    // Without a row for this activity and count nothing is gained, but the listeners still hear of
    // the change, since the caller has already marked the reward as taken.
    if (const ScheduleRewardRow* row = scheduleRewardOf(activity, count)) gain(player, goodsOf(row->reward));
    changed(player, Topic::Activities);
}

void recvMonthCard(Player& player) {
    // Sets the flag and reads its old value in one step, so a second answer on the same day ends
    // here.
    if (std::exchange(player.of<Activities>().canTakeMCard, true)) return;
    player.events(MonthCardPaid{});
    player.events(Gained{{{GEM, monthCardGems}}});
    changed(player, Topic::Activities);
}

}  // namespace

Request<c2s_activity_reward> sendGetActiveReward(Player& player, int id, int count) {
    return player.requests.request(c2s_activity_reward{id, count});
}
Request<c2s_activity_vip_award> sendGetVipReward(Player& player, int vipLevel) {
    return player.requests.request(c2s_activity_vip_award{vipLevel});
}
Request<c2s_activity_monthcard_award> sendGetMonthCard(Player& player) {
    return player.requests.request(c2s_activity_monthcard_award{});
}
Request<c2s_activity_operations> send_key_string(Player& player, const std::string& code) {
    return player.requests.request(c2s_activity_operations{code});
}
void takeVipAward(Player& player, int vipLevel) { player.requests.request(c2s_vip_take_award{vipLevel}); }

void send_first_pay(Player& player) {
    // While a claim is pending, firstPaymentClaim says Asked rather than Ready, so a second tap
    // sends nothing.
    if (firstPaymentClaim(player) != Claim::Ready) return;
    player.requests.request(c2s_activity_first_recharge{})
        .undo([](Player& later) {  // a refusal may come after the time limit, when the gift counts as given
            // Makes the gift claimable again, as firstPaymentClaim looks at this number.
            later.of<Activities>().firstCharge = 0;
            changed(later, Topic::Account);
        })
        .accepted(player.life,
                  [&player] {
                      player.of<Activities>().firstCharge = 1;
                      // The mark is set before the goods arrive, so whoever hears of the gain
                      // already finds the gift taken.
                      gain(player, firstPaymentAward);
                  })
        .finally(player.life, [&player] { changed(player, Topic::Account); });
}

void registerActivityHandlers(Handlers& handlers, Player& player) {
    // The handlers below keep this reference. It stays good because recv_active_info overwrites
    // the subject in place.
    Activities& activities = player.of<Activities>();
    player.atLogin.push_back([&] { player.requests.request(c2s_activity_info{}); });
    handlers.on<s2c_vip_take_award>([&](const auto& reply) { recvVipAward(player, reply.vip_level); });
    handlers.on<s2c_activity_info>([&](const auto& info) { recv_active_info(player, info); });
    handlers.on<s2c_activity_notice>([&](const auto& notice) { recv_active_notice(player, notice); });
    handlers.on<s2c_activity_daily_reset>([&](const auto&) { recv_active_daily_reset(player); });
    handlers.on<s2c_activity_count>([&](const auto& push) {
        // The server sends the total, not an increase, so a repeated message does no harm.
        activities.activeTimesList[push.id] = push.count;
        changed(player, Topic::Activities);
    });
    handlers.on<s2c_activity_monthcard_time>([&](const auto& push) {
        activities.monthCardEndTime = push.month_card_time;
        changed(player, Topic::Activities);
    });
    handlers.on<s2c_activity_reward>([&](const auto& reply) {
        routineLog("领取成功 {} {}", reply.id, reply.count);
        // The insertion tells whether the reward is new: for activity 2 and count 7 the first
        // answer pays, the second finds 7 in the set and does nothing.
        if (activities.activeTakenList[reply.id].insert(reply.count).second)
            gainScheduled(player, reply.id, reply.count);
    });
    handlers.on<s2c_activity_vip_award>([&](const auto& reply) {
        // Daily VIP rewards have a set of their own, which the daily reset empties. In the table
        // they are rows of ACTIVITY_VIP_DAILY with the VIP level as their count.
        if (activities.vipDayRewardTakenList.insert(reply.vip_level).second)
            gainScheduled(player, ACTIVITY_VIP_DAILY, reply.vip_level);
    });
    handlers.on<s2c_activity_monthcard_award>([&](const auto&) { recvMonthCard(player); });
    handlers.on<s2c_activity_operations>([&](const auto& reply) {
        // A gift code's goods are split into what came in and what was lost; the opened gift shows
        // only the first part, and the loss is told separately.
        const Arrival gift = takeIn(roomWhenAsked(player), reply.awards);
        player.events(GiftOpened{gift.came});
        tellLoss(player, gift.lost);
    });
    handlers.on<s2c_chat_broadcast>(
        [&](const auto& push) { hearBroadcast(player, {push.type, push.msg, push.params}); });
}
