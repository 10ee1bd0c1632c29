/*
 * Tracks the daily tasks and pays their awards. Progress is the difference between the account's
 * running tallies and the copy made when the day began, so the tallies themselves needn't be
 * reset. recount() turns that difference into task states, as time passes and when the client asks
 * for the list.
 */
#include <cstdlib>

#include "config/tables.h"
#include "player/reward/daily_tasks.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

// The deed that each task asks for, by `func` of its row.
constexpr std::array deeds{MissionType::SignIn,   MissionType::Expedition,    MissionType::Raid,
                           MissionType::Revenge,  MissionType::Train,         MissionType::Collect,
                           MissionType::HeroStep, MissionType::EquipmentStep, MissionType::WheelTurn};

// With 57 trainings in all and 50 at midnight, 7 were done today. A func outside the list of deeds
// gives 0, so such a task shows nothing done.
int doneToday(const Account& account, const DailyTaskRow& row) {
    if (row.func < 0 || row.func >= static_cast<int>(deeds.size())) return 0;
    const MissionType deed = deeds[static_cast<std::size_t>(row.func)];
    const int target = deed == MissionType::EquipmentStep ? std::atoi(row.param1.c_str()) : 0;
    return counted(account.tallies, deed, target) - counted(account.talliesAtMidnight, deed, target);
}

std::vector<p_task> recount(Account& account) {
    std::vector<p_task> changed;
    for (const DailyTaskRow& row : g_CSVConfig.dailyTask) {
        // Creates the task if it is absent, which refills the list after startDay() has cleared
        // it.
        p_task& task = account.tasks[row.id];
        task.id = row.id;
        if (advance(task, doneToday(account, row), row.trig_cnt)) changed.push_back(task);
    }
    return changed;
}

void startDay(Session& session, NewDay) {
    Account& account = *session.account;
    // Finished tasks whose award wasn't taken go as well.
    account.tasks.clear();
    account.talliesAtMidnight = account.tallies;
    session.push(s2c_task_reset{});
}

void tellProgress(Session& session, Span) {
    if (const auto changed = recount(*session.account); !changed.empty()) session.push(s2c_update_task{changed});
}

void tellAll(Session& session, const c2s_all_task&) {
    recount(*session.account);
    s2c_all_task all;
    for (const auto& [id, task] : session.account->tasks) all.task_lst.push_back(task);
    session.reply(all);
}

void takeTaskAward(Session& session, const c2s_task_take_award& request) {
    Account& account = *session.account;
    const auto task = account.tasks.find(request.id);
    const DailyTaskRow* row = g_CSVHashConfig.dailyTask.find(request.id);
    if (task == account.tasks.end() || !row || task->second.state != MISSION_AWARD_WAITS)
        return session.refuse(request, ERROR_NOT_FOUND);
    // Once this is set, a second request for the same task finds no award waiting and is refused.
    task->second.state = MISSION_AWARD_TAKEN;
    grant(account, awardOf(*row));
    session.reply(s2c_task_take_award{request.id});
}

}  // namespace

void serveDailyTasks(Desk& desk) {
    desk.whenDayBegins(startDay);
    desk.asTimePasses(tellProgress);
    desk.on<c2s_all_task>(tellAll);
    desk.on<c2s_task_take_award>(takeTaskAward);
}

}  // namespace server
