#pragma once

#include <map>
#include <vector>

#include "config/tables.h"
#include "messages/achieve.h"
#include "messages/common.h"

class Handlers;
class Player;

// Goals with three levels each, whose awards are claimed one after the other.

constexpr int COMPLETED_ACHEVEL = 3;  // the levels of every achievement

struct Achievements {
    std::map<int, p_achieve> byType;  // those that the server has named
};

const AchieveRow* achieveRowOf(int type, int level);
std::vector<p_goods> awardOf(const AchieveRow& row);

const AchieveRow* getInfo(const p_achieve& achieve);  // the level to claim next, or the last one
bool isComplete(const p_achieve& achieve);            // all levels are claimed
bool canTakeAward(const p_achieve& achieve);

// One for each type of the table: the claimable ones first, the complete ones last.
std::vector<p_achieve> sortedAchievements(const Player& player);
int getUntakeAchieveAwardNum(const Player& player);  // levels whose award waits

void sendAllAchieveReq(Player& player);
void sendTakeAchieveAward(Player& player, int type);
void registerAchievementHandlers(Handlers& handlers, Player& player);
