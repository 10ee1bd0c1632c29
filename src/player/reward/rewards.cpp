/*
 * Joins the reward features: one call registers the handlers of each, and one sum counts the
 * awards.
 */
#include "player/reward/rewards.h"

#include "player/player.h"
#include "player/reward/achievements.h"
#include "player/reward/daily_tasks.h"
#include "player/reward/main_missions.h"
#include "player/reward/random_shop.h"
#include "player/reward/sign_in.h"
#include "player/reward/wheel.h"

void registerRewardHandlers(Handlers& handlers, Player& player) {
    registerSignHandlers(handlers, player);
    registerMissionHandlers(handlers, player);
    registerAchievementHandlers(handlers, player);
    registerDailyTaskHandlers(handlers, player);
    registerWheelHandlers(handlers, player);
    registerRandomShopHandlers(handlers, player);
}

int getUntakeAwardNum(const Player& player) {
    // The parts count differently: a main mission only while its award waits, a daily task until
    // its award is taken, even when it isn't done.
    return getUntakeAchieveAwardNum(player) + getDailyMissionTipsNum(player) + getUntakeMainMissionAward(player);
}
