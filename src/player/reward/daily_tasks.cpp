/*
 * Keeps today's tasks as the server reports them and lists, counts and claims them. The map holds
 * just the tasks that the server has named, so the list and the count start from the config table
 * and treat the map as corrections to it. A claim changes nothing when it is sent: the reply marks
 * the task as taken and raises GoalRewarded. Each handler that changes the map ends by announcing
 * Topic::DailyTasks.
 */
#include "player/reward/daily_tasks.h"

#include <algorithm>
#include <ranges>
#include <tuple>

#include "config/tables.h"
#include "core/log.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/reward/awards.h"
#include "player/reward/main_missions.h"

namespace {

void receive_daily_update_task(Player& player, const std::vector<p_task>& news) {
    for (const p_task& task : news) {
        // Updates without a row are dropped, as getDailyMissionTipsNum subtracts taken entries
        // from the number of rows and a stray one would make the count too low.
        if (g_CSVHashConfig.dailyTask.find(task.id))
            player.of<DailyTasks>().byId[task.id] = task;
        else
            devLog("Daily task {} has no row.", task.id);
    }
    changed(player, Topic::DailyTasks);
}

void receive_daily_task_take_award(Player& player, int id) {
    const DailyTaskRow* row = g_CSVHashConfig.dailyTask.find(id);
    if (!row) return;
    // This makes the entry if the server hasn't named the task yet, hence the id set by hand.
    p_task& task = player.of<DailyTasks>().byId[id];
    task.id = id;
    task.state = MISSION_AWARD_TAKEN;
    player.events(GoalRewarded{takeIn(roomWhenAsked(player), awardOf(*row)).came});
    changed(player, Topic::DailyTasks);
}

void receive_daily_task_reset(Player& player) {
    player.of<DailyTasks>() = {};
    changed(player, Topic::DailyTasks);
}

}  // namespace

std::vector<p_goods> awardOf(const DailyTaskRow& row) {
    return goodsOf(
        std::array{row.money_award, IdCount{experienceItem, row.exp_award}, row.item_award[0], row.item_award[1]});
}

std::vector<p_task> sortedDailyTasks(const Player& player) {
    auto byId = player.of<DailyTasks>().byId;
    // Works on a copy, so reading the list doesn't fill the player's map. Known tasks keep their
    // state; rows without one get a fresh entry.
    for (const DailyTaskRow& row : g_CSVConfig.dailyTask) byId[row.id].id = row.id;
    std::vector<p_task> all;
    for (const auto& [id, task] : byId) all.push_back(task);
    // False sorts before true: a waiting award gives (false, false), an open task (true, false), a
    // taken one (true, true). The id settles ties.
    std::ranges::sort(all, {}, [](const p_task& task) {
        return std::tuple(task.state != MISSION_AWARD_WAITS, task.state == MISSION_AWARD_TAKEN, task.id);
    });
    return all;
}

int getDailyMissionTipsNum(const Player& player) {
    const auto tasks = std::views::values(player.of<DailyTasks>().byId);
    // With 10 rows and 3 taken this gives 7, as tasks that the server hasn't named count as not
    // taken.
    return static_cast<int>(std::ssize(g_CSVConfig.dailyTask) -
                            std::ranges::count(tasks, MISSION_AWARD_TAKEN, &p_task::state));
}

void sendTakeDailyAward(Player& player, int id) { player.requests.request(c2s_task_take_award{id}); }

void registerDailyTaskHandlers(Handlers& handlers, Player& player) {
    player.atLogin.push_back([&] { player.requests.request(c2s_all_task{}); });
    handlers.on<s2c_all_task>([&](const auto& all) { receive_daily_update_task(player, all.task_lst); });
    handlers.on<s2c_update_task>([&](const auto& push) { receive_daily_update_task(player, push.task_lst); });
    handlers.on<s2c_task_take_award>([&](const auto& reply) { receive_daily_task_take_award(player, reply.id); });
    handlers.on<s2c_task_reset>([&](const auto&) { receive_daily_task_reset(player); });
}
