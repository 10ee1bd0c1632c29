#include <gtest/gtest.h>

#include <limits>

#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/attributes.h"
#include "player/building/building_rules.h"
#include "player/login_data.h"
#include "player/reward/vip.h"
#include "player/reward/wheel.h"
#include "player/shields.h"
#include "support/small_village.h"

class PlayerTest : public VillageRules {
protected:
    void SetUp() override {
        VillageRules::SetUp();
        registerPlayerHandlers(net.handlers, player);
        setSystemTime(player, now);
    }
    int camp(int room) {
        BuildRecord& record = add(ARMY_CAMP, 1);
        player.buildModel.buildList[record.serverId] = record;
        if (room < 20) player.armyCampMgr.armyCampList[record.serverId] = {{1, 20 - room, 1}};
        return record.serverId;
    }

    static constexpr std::int64_t now = 1'750'000'000;
    ManualClock clock;
    Timers timers;
    NetMgr net;
    Requests requests{net, timers};
    Player player{clock, requests};
};

TEST_F(PlayerTest, LoginDataRestoreWhatStillRuns) {
    const auto building = [](int type, int index, int level) {
        return p_building_info{.type = type, .index = index, .pos_x = index * 4, .pos_y = 8, .level = level};
    };
    s2c_role_info info{
        .shield_time = now - 1,
        .building = {building(BUILDER_HUT, 1, 1), building(GOLD_MINE, 2, 5), building(GOLD_MINE, 3, 5),
                     building(BARRACK, 4, 1), building(906, 5, 1)},
        .timer = {{"timer_type_upgrade", 2, now - 50},
                  {"timer_type_upgrade", 3, now - 5000},
                  {"timer_type_remove_obstacle", 5, now - 10},
                  {"timer_type_accelerate", 4, now - 7200},
                  {"timer_type_accelerate", 99, now}},
        .cd_list = {{"cd_type_request_help", 0, now - 1500}, {"cd_type_search_enemy_direct", 0, now - 600}},
        .clan_troop = {{2, 4, 3}}};
    recvPlayerInfo(player, info);
    EXPECT_EQ(player.of<Shields>().shield_time, noShield);
    EXPECT_EQ(player.buildModel.find(2)->upgradeTime, 10);
    EXPECT_EQ(player.buildModel.find(3)->upgradeTime, 1);  // holds its builder until the server ends it
    EXPECT_EQ(player.buildModel.find(5)->removeTime, 20);
    EXPECT_EQ(getWorkerCount(player.buildModel.buildList).free, -2);
    EXPECT_TRUE(player.accelerateTimerList.empty());
    EXPECT_EQ(player.requestCDTime, 0);
    EXPECT_EQ(player.normalSearchTime, 3000);
    EXPECT_EQ(player.clanTroopList[203].num, 4);

    clock.advance(60);
    playerTick(player);
    EXPECT_EQ(player.serverTick, now + 60);
    EXPECT_EQ(player.buildModel.find(2)->upgradeTime, 10);
    EXPECT_EQ(player.buildModel.find(5)->removeTime, 0);
    EXPECT_EQ(player.normalSearchTime, 2940);
}

TEST_F(PlayerTest, AbsurdFiguresFromAServerStayWithinBounds) {
    constexpr int most = std::numeric_limits<int>::max();
    constexpr std::int64_t longAgo = std::numeric_limits<std::int64_t>::min();
    s2c_role_info info{.gem = -most};
    info.building = {{.type = TOWN_HALL, .index = 1, .level = 1, .gold = most},
                     {.type = GOLD_STORAGE, .index = 2, .level = 1, .gold = most},
                     {.type = BARRACK, .index = 3, .level = 1},
                     {.type = GOLD_MINE, .index = 4, .level = 1},
                     {.type = most, .index = 5, .level = most}};
    info.count_list = {{ATTR_LEVEL, 77}, {ATTR_DIAL, 3}};
    info.timer = {{"timer_type_upgrade", 4, longAgo}};
    info.troop = {{1, most, 1}, {1, most, 1}};
    info.train = {{3, longAgo, {{1, most}}}};
    recvPlayerInfo(player, info);
    EXPECT_GT(player.gold, 0);
    initTech(player.labMgr, {{1, 1}});
    EXPECT_GT(getCurTroopCapacity(player), 0);
    EXPECT_EQ(player.buildModel.find(4)->upgradeTime, 1);
    EXPECT_EQ(checkResourseEnough(player, {GEM, 10}).what, Missing::Gems);
    EXPECT_EQ(player.lev, 0) << "only counters stand in that list";
    EXPECT_EQ(player.of<Wheel>().dialTimes, 3);
}

TEST_F(PlayerTest, BatchesStayTogetherWhereTheyFit) {
    struct Case {
        std::vector<int> rooms;
        int type, count;
        std::vector<int> shares;
    };
    for (const auto& [rooms, type, count, shares] : std::vector<Case>{
             {{20, 10}, 1, 15, {15, 0}}, {{20, 10}, 1, 25, {20, 5}}, {{1, 3}, 1, 3, {0, 3}}, {{3, 3}, 2, 1, {1, 0}}}) {
        player.buildModel.buildList.clear();
        player.armyCampMgr = {};
        std::map<int, int> arrived;
        std::vector<int> camps;
        for (const int room : rooms) camps.push_back(camp(room));
        const auto listening = player.events.connect([&](const Event& event) {
            on<SoldiersArrive>(event, [&](const auto& arrival) { arrived[arrival.campServerId] += arrival.count; });
        });
        allocSoldierToArmyCamp(player, type, count);
        for (std::size_t i = 0; i < camps.size(); ++i)
            EXPECT_EQ(arrived[camps[i]], shares[i]) << rooms[0] << ", " << count;
    }
}

TEST_F(PlayerTest, TheServersTotalsWin) {
    for (int id : {1, 2}) player.buildModel.buildList[id] = *village.buildModel.find(id);
    resetPlayerResourse(player);
    player.lev = 4;
    int levelUps = 0;
    std::map<int, std::pair<int, int>> seen;
    const auto listening = player.events.connect([&](const Event& event) {
        on<PlayerLevelRose>(event, [&](const auto&) { ++levelUps; });
        on<AttributesChanged>(event, [&](const auto& change) { seen = change.values; });
    });
    receive_attr_change(player, {{{ATTR_GEM, 7}, {ATTR_GOLD, 1000}, {ATTR_LEVEL, 5}, {ATTR_VIP, 3}, {77, 1}}});
    EXPECT_EQ(player.gold, 1000);
    EXPECT_EQ(player.gem, 7);
    EXPECT_EQ(levelUps, 1);
    EXPECT_EQ(seen, (std::map<int, std::pair<int, int>>{{1, {0, 7}}, {2, {2400, 1000}}, {6, {4, 5}}}));
    EXPECT_EQ(player.of<Vip>().untakeVipAward, (std::vector{1, 2, 3}));
    receive_attr_change(player, {{{ATTR_LEVEL, 5}, {ATTR_VIP, 1'000'000'000}}});
    EXPECT_EQ(levelUps, 1);
}
