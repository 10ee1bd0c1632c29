#include "player/reward/rewards.h"

#include "player/player.h"
#include "player/reward/achievements.h"
#include "player/reward/activities.h"
#include "player/reward/daily_tasks.h"
#include "player/reward/random_shop.h"
#include "player/reward/wheel.h"

void registerRewardHandlers(Handlers& handlers, Player& player) {
    registerSignHandlers(handlers, player);
    registerMissionHandlers(handlers, player);
    registerAchievementHandlers(handlers, player);
    registerDailyTaskHandlers(handlers, player);
    registerActivityHandlers(handlers, player);
    registerWheelHandlers(handlers, player);
    registerRandomShopHandlers(handlers, player);
}

void askForMissions(Player& player) {
    sendAllAchieveReq(player);
    sendAllDailyTaskReq(player);
    requireAllMainMission(player);
}

int getUntakeAwardNum(const Player& player) {
    return getUntakeAchieveAwardNum(player) + getDailyMissionTipsNum(player) + getUntakeMainMissionAward(player);
}
