// A followed player takes each reward as soon as it waits.
#include <algorithm>

#include "messages/achieve.h"
#include "messages/activity.h"
#include "messages/dungeon.h"
#include "messages/mail.h"
#include "messages/mission.h"
#include "messages/task.h"
#include "player/reward/achievements.h"
#include "player/reward/activities.h"
#include "player/reward/daily_tasks.h"
#include "player/reward/main_missions.h"
#include "player/reward/sign_in.h"
#include "player/reward/vip.h"
#include "server/balance/followed_player.h"
#include "server/expedition/expeditions.h"

namespace server::balance {
namespace {

void takeMissions(FollowedPlayer& player) {
    // A copy, because taking an award may change the account's own list while the loop walks it. A
    // mission that only appears through this waits for the next call.
    const auto missions = player.account().missions.missionList;
    for (const p_mission& mission : missions)
        if (mission.state == MISSION_AWARD_WAITS)
            player.take("missions", awardOf(*g_CSVHashConfig.mainMission.find(mission.id)),
                        c2s_mission_take_award{mission.id});
}

void takeDailyTasks(FollowedPlayer& player) {
    // Copied for the same reason as the missions: the requests below act on the account that owns
    // this map.
    const auto tasks = player.account().tasks;
    for (const auto& [id, task] : tasks)
        if (task.state == MISSION_AWARD_WAITS)
            player.take("daily tasks", awardOf(*g_CSVHashConfig.dailyTask.find(id)), c2s_task_take_award{id});
}

void takeAchievements(FollowedPlayer& player) {
    const auto all = player.ask(c2s_all_achievements{}).find<s2c_all_achievements>().value_or(s2c_all_achievements{});
    // The local copy counts the awards up, so that several steps of one achievement are taken in a
    // row. With two awards taken, the goods of the third row are booked. The count rises even if a
    // request is refused, so the same step isn't asked for twice.
    for (p_achieve achieve : all.achieve_lst)
        for (; canTakeAward(achieve); ++achieve.award_cnt)
            player.take("achievements", awardOf(*achieveRowOf(achieve.type, achieve.award_cnt + 1)),
                        c2s_achieve_take_award{achieve.type});
}

void signIn(FollowedPlayer& player) {
    const SignMgr month = player.account().sign;
    // With four days signed this month, the goods booked are those of the fifth.
    if (month.canSignToday()) player.take("sign-in", signAwardItems(month.month_times + 1), c2s_daily_sign{});
    // The account is read again for each row, because today's sign-in and the awards already taken
    // here bear on what can be taken.
    for (const DailySignAccRow& row : g_CSVConfig.dailySignAcc)
        if (canTakeSignAward(player.account().sign, dateOf(player.account().village.serverTick), row.id) ==
            CanTakeSignAccAwardRet::CanTake)
            player.take("sign-in", accAwardItems(row.id), c2s_daily_sign_acc{row.id});
}

void takeActivities(FollowedPlayer& player) {
    for (const ScheduleRewardRow& row : g_CSVConfig.schedule_reward) {
        // Read anew for each row, since the reward before it may have changed what is taken.
        const ActivityState state = player.account().activities;
        const auto counted = state.counts.find(row.schedule_id);
        // The level activity is measured by the player's level, the others by their counter, which
        // is 0 if nothing was counted yet. At level 12 a level row of 10 is reached and one of 15
        // isn't.
        const int reached = row.schedule_id == ACTIVITY_LEVEL ? player.account().level
                            : counted == state.counts.end()   ? 0
                                                              : counted->second;
        const auto taken = state.taken.find(row.schedule_id);
        const bool isTaken = taken != state.taken.end() && std::ranges::count(taken->second, row.count);
        // Schedules with an id above ACTIVITY_LEVEL are left out altogether.
        if (row.schedule_id <= ACTIVITY_LEVEL && reached >= row.count && !isTaken)
            player.take("activities", goodsOf(row.reward), c2s_activity_reward{row.schedule_id, row.count});
    }
}

void openMails(FollowedPlayer& player) {
    const auto box = player.ask(c2s_fetch_mailbox{}).find<s2c_fetch_mailbox>().value_or(s2c_fetch_mailbox{});
    for (const p_mail& mail : box.mail_lst) {
        // The attachments are turned into goods so that take can book them. Mails without any are
        // left unopened.
        std::vector<p_goods> goods;
        for (const p_attachment& attached : mail.attach_lst) goods.push_back({attached.type_id, attached.num});
        if (!goods.empty()) player.take("mails", goods, c2s_get_attach{mail.id});
    }
}

void openChapterChests(FollowedPlayer& player) {
    for (const ExpeditionPageRow& page : g_CSVConfig.expeditionPage) {
        if (!expeditionsOf(player.account()).canTakenSectionAward(page.chapter_id)) continue;
        // The view is asked for first, because take has to be told the goods and the chest's
        // contents are known only from this reply.
        const auto shown = player.ask(c2s_dungeon_section_reward_view{page.chapter_id})
                               .find<s2c_dungeon_section_reward_view>()
                               .value_or(s2c_dungeon_section_reward_view{});
        player.take("chapter chests", goodsIn(shown.result), c2s_dungeon_section_reward{page.chapter_id});
    }
}

void turnWheel(FollowedPlayer& player) {
    const Account& account = player.account();
    // A player without this cooldown turns for free. Otherwise more than freeWheelSeconds must
    // have passed since it began; at exactly that many seconds he still needs a ticket.
    const auto last = std::ranges::find(account.cooldowns, "cd_type_roulette_lottery", &p_cooldown::type);
    const bool isFree = last == account.cooldowns.end() ||
                        account.village.serverTick - last->begtime > freeWheelSeconds(account.vip_level);
    if (!isFree && GetItemNum(account.village.items, wheelTicket) == 0) return;
    // What the wheel brings is known only from its reply, so take can't be used: the purse is
    // noted before the request, and the goods are booked afterwards. Without a reply there are no
    // goods to book.
    const int before = player.purse();
    const auto reply = player.ask(c2s_roulette_lottery{1}).find<s2c_roulette_lottery>();
    std::vector<p_goods> goods;
    for (const int win : reply.value_or(s2c_roulette_lottery{}).award_lst) {
        const RouletteLotteryRow& row = *g_CSVHashConfig.roulette_lottery.find(win);
        goods.push_back({row.item_id, row.item_num});
    }
    player.book("the wheel", goods, before);
}

}  // namespace

// A single round, in which daily tasks and missions come last, so that any which the requests
// before them complete can be collected in the same visit.
void takeRewards(FollowedPlayer& player) {
    openMails(player);
    signIn(player);
    takeActivities(player);
    takeAchievements(player);
    openChapterChests(player);
    turnWheel(player);
    takeDailyTasks(player);
    takeMissions(player);
}

}  // namespace server::balance
