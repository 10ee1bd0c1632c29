// What the activities offer a player now.
#include <algorithm>
#include <set>

#include "config/tables.h"
#include "messages/activity.h"
#include "player/player.h"
#include "player/reward/activities.h"
#include "player/reward/sign_in.h"
#include "player/reward/vip.h"

namespace {

// Claims under way, kept with the player but apart from Activities, so a new list from the server
// doesn't wipe them. claimReward adds and removes the keys, rewardsOf reads them.
struct AskedRewards {
    std::set<std::pair<int, int>> keys;  // activity and key, until the answer or the time limit
};

// Taken wins over earned, so a reward stays taken even if the progress behind it falls back later.
Claim claimOf(bool earned, bool taken) { return taken ? Claim::Taken : earned ? Claim::Ready : Claim::Unearned; }

// A reward is looked up without creating an entry; an activity from which nothing was taken has
// none.
bool isTaken(const Player& player, int activity, int count) {
    const Activities& activities = player.of<Activities>();
    if (activity == ACTIVITY_VIP_DAILY) return activities.vipDayRewardTakenList.contains(count);
    const auto taken = activities.activeTakenList.find(activity);
    return taken != activities.activeTakenList.end() && taken->second.contains(count);
}

std::vector<ActivityReward> scheduledRewards(const Player& player, int activity) {
    // One progress serves all rows: at 7, the goals 3 and 5 are earned and 10 is not. The count is
    // both the goal and the key, the same number that the request and its answer carry.
    const int progress = activityProgress(player, activity);
    std::vector<ActivityReward> rewards;
    for (const ScheduleRewardRow& row : g_CSVConfig.schedule_reward) {
        if (row.schedule_id != activity) continue;
        const Claim claim = claimOf(progress >= row.count, isTaken(player, activity, row.count));
        rewards.push_back({activity, row.count, row.count, goodsOf(row.reward), claim});
    }
    std::ranges::sort(rewards, {}, &ActivityReward::needed);
    return rewards;
}

std::vector<ActivityReward> signRewards(const Player& player) {
    const Date today = dateOf(player.clock.unixSeconds());
    std::vector<ActivityReward> rewards;
    for (const DailySignAccRow& row : g_CSVConfig.dailySignAcc) {
        // The sign-in rules decide on both flags; any answer other than CanTake and Taken ends as
        // Unearned. The key is the row's id here, as the signs needed depend on the date.
        const auto answer = canTakeSignAward(player.of<SignMgr>(), today, row.id);
        const Claim claim = claimOf(answer == CanTakeSignAccAwardRet::CanTake, answer == CanTakeSignAccAwardRet::Taken);
        rewards.push_back({ACTIVITY_SIGN, row.id, signsNeeded(row, today), goodsOf(row.item_award), claim});
    }
    return rewards;
}

std::vector<ActivityReward> monthCardReward(const Player& player) {
    // The taken flag counts only while the card runs, so an expired card shows as Unearned and not
    // as Taken. There is one reward with the key 0, which claimReward must be given for it.
    const bool runs = player.of<Activities>().monthCardEndTime >= player.serverTick;
    const Claim claim = claimOf(runs, runs && player.of<Activities>().canTakeMCard);
    return {{.activity = ACTIVITY_MONTH_CARD, .goods = {{GEM, monthCardGems}}, .claim = claim}};
}

}  // namespace

bool isActivityOpen(const Player& player, int activity) {
    // Ids up to ACTIVITY_LEVEL, which is 5, need an entry from the server; higher ones, such as
    // the sign-in with 6 or the daily VIP rewards with 101, count as open without one.
    return activity > ACTIVITY_LEVEL || player.activeOpenState.contains(activity);
}

int activityProgress(const Player& player, int activity) {
    if (activity == ACTIVITY_SIGN) return player.of<SignMgr>().month_times;
    if (activity == ACTIVITY_LEVEL) return player.lev;
    if (activity == ACTIVITY_VIP_DAILY) return player.of<Vip>().vipLevel;
    const auto& counters = player.of<Activities>().activeTimesList;
    const auto counter = counters.find(activity);
    // An activity that the server hasn't counted yet stands at 0.
    return counter == counters.end() ? 0 : counter->second;
}

std::vector<ActivityReward> rewardsOf(const Player& player, int activity) {
    // A closed activity offers nothing, so claimReward can't ask for its rewards and its tab shows
    // no number.
    if (!isActivityOpen(player, activity)) return {};
    auto rewards = activity == ACTIVITY_SIGN         ? signRewards(player)
                   : activity == ACTIVITY_MONTH_CARD ? monthCardReward(player)
                                                     : scheduledRewards(player, activity);
    const auto& asked = player.of<AskedRewards>().keys;
    // Only Ready turns into Asked. Once the reward is marked as taken, it shows as Taken even if
    // its key is still in the set.
    for (ActivityReward& reward : rewards)
        if (reward.claim == Claim::Ready && asked.contains({activity, reward.key})) reward.claim = Claim::Asked;
    return rewards;
}

int activityNews(const Player& player, int activity) {
    const auto ready = std::ranges::count(rewardsOf(player, activity), Claim::Ready, &ActivityReward::claim);
    // The sign-in shows at most 1, however many of its rewards are ready; three ready ones give 3
    // on another tab.
    return activity == ACTIVITY_SIGN ? ready > 0 : static_cast<int>(ready);
}

int getActiveIconVisible(const Player& player) {
    return static_cast<int>(
        std::ranges::count_if(shownActivities, [&](int activity) { return activityNews(player, activity) > 0; }));
}

void claimReward(Player& player, int activity, int key) {
    const auto rewards = rewardsOf(player, activity);
    const auto reward = std::ranges::find(rewards, key, &ActivityReward::key);
    // Checks the state afresh, so an unknown key, an unearned reward or one that was already asked
    // for sends no request.
    if (reward == rewards.end() || reward->claim != Claim::Ready) return;

    // The key is noted before the request goes out, so that the listeners see Asked at once and a
    // second tap finds nothing ready.
    player.of<AskedRewards>().keys.insert({activity, key});
    changed(player, Topic::Activities);
    // Runs however the request ends. It pays nothing itself: after a refusal the reward is worked
    // out as Ready again, while an accepted one is marked by the handler of its answer. The
    // callback is bound to the player's life because it holds the player by reference.
    const auto answered = [&player, activity, key] {
        player.of<AskedRewards>().keys.erase({activity, key});
        changed(player, Topic::Activities);
    };
    if (activity == ACTIVITY_SIGN)
        sendDailySignAccReq(player, key).finally(player.life, answered);
    else if (activity == ACTIVITY_MONTH_CARD)
        sendGetMonthCard(player).finally(player.life, answered);
    else if (activity == ACTIVITY_VIP_DAILY)
        sendGetVipReward(player, key).finally(player.life, answered);
    else
        sendGetActiveReward(player, activity, key).finally(player.life, answered);
}

// Gives nullptr if no row fits. Otherwise the pointer leads into the loaded table, so it is good
// only as long as the table isn't changed.
const ScheduleRewardRow* scheduleRewardOf(int activity, int count) {
    const auto row = std::ranges::find_if(g_CSVConfig.schedule_reward, [&](const auto& reward) {
        return reward.schedule_id == activity && reward.count == count;
    });
    return row == g_CSVConfig.schedule_reward.end() ? nullptr : &*row;
}

int monthCardDaysLeft(const Player& player) {
    const std::int64_t secondsLeft = player.of<Activities>().monthCardEndTime - player.serverTick;
    // Rounds up: one second left is 1 day, exactly secondsADay is still 1, and one second more
    // makes 2. Taking off a second before the division keeps full days from counting one too many.
    return secondsLeft > 0 ? static_cast<int>((secondsLeft - 1) / secondsADay + 1) : 0;
}

Claim firstPaymentClaim(const Player& player) {
    const Claim claim = claimOf(player.of<Vip>().paySum > 0, player.of<Activities>().firstCharge > 0);
    // The pending request itself serves as the mark here, so this gift needs no key in
    // AskedRewards.
    return claim == Claim::Ready && player.requests.isPending<c2s_activity_first_recharge>() ? Claim::Asked : claim;
}

Claim vipAwardClaim(const Player& player, int vipLevel) {
    if (player.of<Vip>().vipLevel < vipLevel) return Claim::Unearned;
    // A level that was reached but no longer waits counts as taken. At VIP level 4 with 3 and 4
    // waiting, level 2 is Taken, 3 is Ready and 5 is Unearned.
    return std::ranges::count(player.of<Vip>().untakeVipAward, vipLevel) > 0 ? Claim::Ready : Claim::Taken;
}
