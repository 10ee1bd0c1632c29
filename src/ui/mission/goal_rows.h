#pragma once

#include <functional>
#include <span>

#include "config/rows_reward.h"
#include "messages/achieve.h"
#include "messages/common.h"
#include "messages/mission.h"
#include "messages/task.h"

class Game;
class Node;
class Widget;

// The rows of the mission window. Each function sets all that its row shows, and what its button does.
void showAchievement(Game& game, Widget& row, const p_achieve& achieve);
void showDailyTask(Game& game, Widget& row, const p_task& task, std::function<void(const DailyTaskRow&)> goTo);
void showMainMission(Game& game, Widget& row, const p_mission& mission);

// What a claim has brought rises over the window with its amounts, and stops no finger.
void celebrateGains(Game& game, Node& window, std::span<const p_goods> goods);
