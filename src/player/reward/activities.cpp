#include "player/reward/activities.h"

#include <algorithm>

#include "common/text_ids.h"
#include "core/log.h"
#include "messages/chat.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/awards.h"
#include "player/reward/vip.h"

namespace {

constexpr int firstTimedActivity = 100, firstPricedActivity = 200, lastBoostActivity = 204;
constexpr int opens = 1;

// Marks an activity as open. `activity` is an entry of the list or a notice: both have these fields.
void open(Player& player, const auto& activity) {
    Activity& state = player.activeOpenState[activity.id] = {activity.start, activity.finish, {}};
    if (activity.id >= firstPricedActivity) state.parameter = activity.args.empty() ? 0 : activity.args.front();
}

void recv_active_info(Player& player, const s2c_activity_info& info) {
    player.canTakeMCard = info.month_card_reward;
    player.monthCardEndTime = info.month_card_time;
    for (const auto& activity : info.list) open(player, activity);
    for (const auto& [id, num] : info.count_list) player.activeTimesList[id] = num;
    for (const auto& [id, num] : info.reward_list) player.activeTakenList[id].insert(num);
    player.vipDayRewardTakenList.insert(info.vip_daily_list.begin(), info.vip_daily_list.end());
    changed(player, Topic::Activities);
}

void recv_active_notice(Player& player, const s2c_activity_notice& notice) {
    if (notice.type == opens)
        open(player, notice);
    else
        player.activeOpenState.erase(notice.id);
    if (notice.type == opens && notice.id >= firstPricedActivity && notice.id <= lastBoostActivity)
        player.events(Notice{tipText::barracksBoostOpen + notice.id - firstPricedActivity});
    if (notice.type != opens && notice.id >= firstTimedActivity) routineLog("活动结束了");
    changed(player, Topic::Activities);
}

void recv_active_daily_reset(Player& player) {
    player.vipDayRewardTakenList.clear();
    player.canTakeMCard = false;
    changed(player, Topic::Activities, Topic::SignIn);
}

void recvVipAward(Player& player, int vipLevel) {
    const auto waiting = std::ranges::find(player.untakeVipAward, vipLevel);
    if (waiting == player.untakeVipAward.end()) return;
    player.untakeVipAward.erase(waiting);
    if (const VipRow* row = vipRowOf(vipLevel)) player.events(Gained{goodsOf(row->item_award)});
    changed(player, Topic::Vip);
}

void recv_lottery(Player& player, const s2c_roulette_lottery& reply) {
    if (!reply.award_lst.empty()) player.events(WheelStopped{reply.award_lst});
}

}  // namespace

void sendActiveInfo(Player& player) { player.requests.request(c2s_activity_info{}); }
void sendGetActiveReward(Player& player, int id, int count) { player.requests.request(c2s_activity_reward{id, count}); }
void sendGetVipReward(Player& player, int vipLevel) { player.requests.request(c2s_activity_vip_award{vipLevel}); }
void takeVipAward(Player& player, int vipLevel) { player.requests.request(c2s_vip_take_award{vipLevel}); }
void sendGetMonthCard(Player& player) { player.requests.request(c2s_activity_monthcard_award{}); }
void send_first_pay(Player& player) { player.requests.request(c2s_activity_first_recharge{}); }
void send_key_string(Player& player, const std::string& code) {
    player.requests.request(c2s_activity_operations{code});
}
void goLottery(Player& player, int times) { player.requests.request(c2s_roulette_lottery{times}); }

void registerActivityHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_vip_take_award>([&](const auto& reply) { recvVipAward(player, reply.vip_level); });
    handlers.on<s2c_activity_info>([&](const auto& info) { recv_active_info(player, info); });
    handlers.on<s2c_activity_notice>([&](const auto& notice) { recv_active_notice(player, notice); });
    handlers.on<s2c_activity_daily_reset>([&](const auto&) { recv_active_daily_reset(player); });
    handlers.on<s2c_activity_count>([&](const auto& push) {
        player.activeTimesList[push.id] = push.count;
        changed(player, Topic::Activities);
    });
    handlers.on<s2c_activity_monthcard_time>([&](const auto& push) {
        player.monthCardEndTime = push.month_card_time;
        changed(player, Topic::Activities);
    });
    handlers.on<s2c_activity_reward>([&](const auto& reply) {
        routineLog("领取成功 {} {}", reply.id, reply.count);
        player.activeTakenList[reply.id].insert(reply.count);
        changed(player, Topic::Activities);
    });
    handlers.on<s2c_activity_vip_award>([&](const auto& reply) {
        player.vipDayRewardTakenList.insert(reply.vip_level);
        changed(player, Topic::Activities);
    });
    handlers.on<s2c_activity_monthcard_award>([&](const auto&) {
        player.canTakeMCard = true;
        changed(player, Topic::Activities);
    });
    handlers.on<s2c_activity_operations>([&](const auto& reply) { player.events(GiftOpened{reply.awards}); });
    handlers.on<s2c_chat_broadcast>([&](const auto& push) {
        player.events(Broadcast{push.type, push.msg, push.params});
    });
    handlers.on<s2c_roulette_lottery>([&](const auto& reply) { recv_lottery(player, reply); });
}
