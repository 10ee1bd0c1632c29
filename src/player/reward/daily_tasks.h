#pragma once

#include <map>
#include <vector>

#include "config/rows_reward.h"
#include "messages/common.h"
#include "messages/task.h"

class Handlers;
class Player;

// The tasks of today that the server has named. They have the states of main missions (MainMissionState).
struct DailyTasks {
    std::map<int, p_task> byId;
};

std::vector<p_goods> awardOf(const DailyTaskRow& row);

// One for each row of the table: those whose award waits, the open ones, then those that are over.
std::vector<p_task> sortedDailyTasks(const Player& player);
int getDailyMissionTipsNum(const Player& player);  // all whose award isn't taken, done or not

void sendTakeDailyAward(Player& player, int id);
void registerDailyTaskHandlers(Handlers& handlers, Player& player);
