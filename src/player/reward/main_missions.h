#pragma once

#include <vector>

#include "messages/common.h"
#include "messages/mission.h"

class Player;
class Handlers;
struct MainMissionRow;

enum MainMissionState { MISSION_OPEN = 0, MISSION_AWARD_WAITS = 1, MISSION_AWARD_TAKEN = 2 };

// The chain of goals: each one that is done makes way for those that follow it.
struct MainMission {
    std::vector<p_mission> missionList;

    static void each(auto& self, auto&& field) { field("missionList", self.missionList); }
};

void addMission(MainMission& missions, int id);
void takeAward(MainMission& missions, int id);  // goes on to the next ones
void updateMission(MainMission& missions, const p_mission& update);
std::vector<p_goods> awardOf(const MainMissionRow& row);
int getUntakeMainMissionAward(const Player& player);

void requireTakeAward(Player& player, int id);
void registerMissionHandlers(Handlers& handlers, Player& player);
