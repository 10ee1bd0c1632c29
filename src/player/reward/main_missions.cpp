/*
 * Keeps the list of main missions in step with the server and moves along the chain when an award
 * is taken. The full list is asked for at login and replaces what was there; later updates change
 * or add single missions. The reply to a claim removes the mission, opens those that its config
 * row names as next, and raises GoalRewarded with what the storages could take.
 */
#include "player/reward/main_missions.h"

#include <algorithm>

#include "config/tables.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/reward/awards.h"

void addMission(MainMission& missions, int id) {
    const MainMissionRow* row = g_CSVHashConfig.mainMission.find(id);
    if (!row) return;
    const auto known = std::ranges::find(missions.missionList, id, &p_mission::id);
    // A mission already listed is opened again in place, so no id appears twice; its counter
    // stays. New ones start at 0.
    if (known != missions.missionList.end())
        known->state = MISSION_OPEN;
    else
        missions.missionList.push_back({.id = id, .type = row->type, .counter = 0, .state = MISSION_OPEN});
}

void takeAward(MainMission& missions, int id) {
    const auto done = std::ranges::find(missions.missionList, id, &p_mission::id);
    // A mission that isn't listed is no obstacle: its followers are opened all the same.
    if (done != missions.missionList.end()) missions.missionList.erase(done);
    if (const MainMissionRow* row = g_CSVHashConfig.mainMission.find(id))
        for (const int next : row->next) addMission(missions, next);
}

void updateMission(MainMission& missions, const p_mission& update) {
    auto known = std::ranges::find(missions.missionList, update.id, &p_mission::id);
    if (known == missions.missionList.end()) {
        // Added even without a config row, unlike in addMission, since the update carries every
        // field itself.
        missions.missionList.push_back(update);
        return;
    }
    *known = update;
    const MainMissionRow* row = g_CSVHashConfig.mainMission.find(update.id);
    // A finished mission shows full progress whatever counter came with the update: with a count
    // of 5 in the row, a counter of 0 becomes 5.
    if (row && update.state == MISSION_AWARD_WAITS) known->counter = row->count;
}

std::vector<p_goods> awardOf(const MainMissionRow& row) {
    std::vector<p_goods> goods = goodsOf(row.money_award);
    for (const p_goods& item : goodsOf(row.item_award)) goods.push_back(item);
    return goods;
}

int getUntakeMainMissionAward(const Player& player) {
    return static_cast<int>(
        std::ranges::count(player.of<MainMission>().missionList, MISSION_AWARD_WAITS, &p_mission::state));
}

void requireTakeAward(Player& player, int id) { player.requests.request(c2s_mission_take_award{id}); }

void registerMissionHandlers(Handlers& handlers, Player& player) {
    // The handlers keep this reference and `player`, so both must outlive them.
    MainMission& missions = player.of<MainMission>();
    player.atLogin.push_back([&] { player.requests.request(c2s_all_mission{}); });
    handlers.on<s2c_all_mission>([&](const auto& reply) {
        missions.missionList = reply.mission_lst;
        changed(player, Topic::Missions);
    });
    handlers.on<s2c_mission_take_award>([&](const auto& reply) {
        takeAward(missions, reply.id);
        // The award is read from the config row, as the mission itself has left the list by now.
        if (const auto* row = g_CSVHashConfig.mainMission.find(reply.id))
            player.events(GoalRewarded{takeIn(roomWhenAsked(player), awardOf(*row)).came});
        changed(player, Topic::Missions);
    });
    handlers.on<s2c_update_mission>([&](const auto& push) {
        for (const auto& mission : push.mission_lst) updateMission(missions, mission);
        changed(player, Topic::Missions);
    });
}
