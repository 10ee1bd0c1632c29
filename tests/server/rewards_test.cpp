#include <gmock/gmock.h>

#include "common/calendar.h"
#include "common/constants_rules.h"
#include "common/game_types.h"
#include "hero/hero_growth.h"
#include "messages/achieve.h"
#include "messages/activity.h"
#include "messages/building.h"
#include "messages/cardpvp.h"
#include "messages/equip.h"
#include "messages/friend.h"
#include "messages/hero.h"
#include "messages/mail.h"
#include "player/army/training.h"
#include "player/building/building_deeds.h"
#include "player/expedition/expeditions.h"
#include "player/social/friends.h"
#include "server/expedition/expeditions.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "support/served_world.h"

using namespace server;

namespace {

class RewardsTest : public ServedWorld {
protected:
    RewardsTest() { logInAfterRestart(); }
    void logInAfterRestart() {
        client.reset();
        restart();
        world->developer = true;
        id = client.emplace(*world).logIn("player").base.id;
    }
    Account& mine() { return account(id); }
    template <class Request>
    bool accepted(const Request& request) {
        client->send(request);
        return !client->take<s2c_message_err>();
    }
    std::string belongings() {
        const Account& all = mine();
        const Village& own = all.village;
        return toJson(std::vector{own.gold, own.water, own.oil, own.gem, all.exp, all.level, all.honor}) +
               toJson(own.items) + toJson(own.equips) + toJson(own.heroes);
    }

    std::optional<ServerClient> client;
    std::int64_t id = 0;
};

// Every reward of the game has a row here.
struct Reward {
    std::string name;
    std::function<void(ServerClient&)> claim;
    std::function<void(ServerClient&, Account&)> earn;  // none: it is free
    bool isDaily = false;
};

template <class Request>
auto asking(Request request) {
    return [=](ServerClient& client, auto&...) { client.send(request); };
}

void reachFirstMission(ServerClient&, Account& account) {
    const MainMissionRow& row = *g_CSVHashConfig.mainMission.find(1001);
    if (static_cast<MissionType>(row.type) == MissionType::Build)
        account.village.buildModel.buildList[999] = {.serverId = 999, .bId = row.target, .lev = row.count};
    else
        count(account, static_cast<MissionType>(row.type), row.target, row.count);
}

void winFirstChapter(ServerClient&, Account& account) {
    for (const int id : pageOfChest(1)->dungeon) modifyExpeditionStar(account.of<Expeditions>(), id, 3);
}

const std::vector<Reward> rewards{
    {"WelcomeMail", asking(c2s_get_attach{1}), nullptr},
    {"GiftCode", asking(c2s_activity_operations{"WELCOME"}), nullptr},
    {"SignIn", asking(c2s_daily_sign{}), nullptr, true},
    {"SignInsOfTheMonth", asking(c2s_daily_sign_acc{1}), [](auto&, Account& account) { account.sign.month_times = 9; }},
    {"Mission", asking(c2s_mission_take_award{1001}), reachFirstMission},
    {"DailyTask", asking(c2s_task_take_award{1}), asking(c2s_daily_sign{})},
    {"Achievement", asking(c2s_achieve_take_award{TrophiesReached}),
     [](auto&, Account& account) { account.trophy = 300; }},
    {"StarsOfExpeditions", asking(c2s_achieve_take_award{ExpeditionStars}), winFirstChapter},
    {"FirstFriend", asking(c2s_achieve_take_award{FriendsMade}),
     asking(c2s_friend_operation{firstNeighbour, FRIEND_ADD})},
    {"Raids", asking(c2s_activity_reward{ACTIVITY_LOOT, 3}),
     [](auto&, Account& account) { count(account, MissionType::Raid, 0, 3); }},
    {"Expeditions", asking(c2s_activity_reward{ACTIVITY_EXPEDITION, 5}),
     [](auto&, Account& account) { count(account, MissionType::Expedition, 101, 5); }},
    {"PlayerLevel", asking(c2s_activity_reward{ACTIVITY_LEVEL, 3}), [](auto&, Account& account) { account.level = 3; }},
    {"DaysOfLogin", asking(c2s_activity_reward{ACTIVITY_LOGIN, 1}), nullptr},
    {"DaysOfPayment", asking(c2s_activity_reward{1, 1}), asking(c2s_gm_cmd{"pay 1"})},
    {"VipLevel", asking(c2s_vip_take_award{2}), asking(c2s_gm_cmd{"pay 50"})},
    {"VipOfTheDay", asking(c2s_activity_vip_award{1}), asking(c2s_gm_cmd{"pay 10"}), true},
    {"FirstPayment", asking(c2s_activity_first_recharge{}), asking(c2s_gm_cmd{"pay 1"})},
    {"MonthCard", asking(c2s_activity_monthcard_award{}), asking(c2s_gm_cmd{"monthcard"}), true},
    {"ChapterChest", asking(c2s_dungeon_section_reward{1}), winFirstChapter},
    {"WheelForTickets", asking(c2s_roulette_lottery{50}), asking(c2s_gm_cmd{"give 10100 50"})},
    {"FreeGemChest", asking(c2s_lottery{.type = 1, .is_free = true}), nullptr},
};

class EveryReward : public RewardsTest, public testing::WithParamInterface<Reward> {
protected:
    // Claims the reward with empty purses: nothing can be bought instead, and there is room for all that comes.
    bool bringsSomething() {
        Village& village = mine().village;
        for (const int resource : {GOLD, WATER, GEM}) costResourse(village, {resource, held(village, resource)});
        const std::string before = belongings();
        GetParam().claim(*client);
        const bool refused = client->take<s2c_message_err>().has_value(), changed = belongings() != before;
        EXPECT_NE(refused, changed);
        return changed;
    }
};

void PrintTo(const Reward& reward, std::ostream* out) { *out << reward.name; }

}  // namespace

TEST_P(EveryReward, IsEarnedPaidForAndGivenOnlyOnce) {
    if (GetParam().earn) {
        pass(1);
        EXPECT_FALSE(bringsSomething()) << "unearned";
        GetParam().earn(*client, mine());
        pass(1);
    }
    world->random = Random(1);
    EXPECT_TRUE(bringsSomething());
    EXPECT_FALSE(bringsSomething()) << "twice";
    logInAfterRestart();
    EXPECT_FALSE(bringsSomething()) << "again after a restart";
    pass(secondsADay);
    EXPECT_EQ(bringsSomething(), GetParam().isDaily) << "on the next day";
}
INSTANTIATE_TEST_SUITE_P(, EveryReward, testing::ValuesIn(rewards), [](const auto& info) { return info.param.name; });

TEST_F(RewardsTest, AGiftCodeIsTheSameHoweverItIsTyped) {
    EXPECT_TRUE(accepted(c2s_activity_operations{"welcome"}));
    EXPECT_FALSE(accepted(c2s_activity_operations{"WELCOME"}));
}

// Raids and revenge are counted in the tests of fights.
TEST_F(RewardsTest, EveryDeedAtHomeMovesItsOwnDailyTasksAndNoOthers) {
    constexpr int goldMine = 900, piece = 1, sword = 4011, stone = 10301, plan = 10211, fruit = 10070;
    Village& village = mine().village;
    village.buildModel.buildList[goldMine] = {.serverId = goldMine, .bId = GOLD_MINE, .lev = 4};
    for (const int type : {GOLD_STORAGE, WATER_STORAGE})
        village.buildModel.buildList[901 + type] = {.serverId = 901 + type, .bId = type, .lev = 11};
    village.equips.clear();
    village.armyCampMgr.troopList.clear();
    grant(mine(), std::vector<p_goods>{{WATER, 100'000}, {GEM, 500}, {sword, 1}, {stone, 9}, {plan, 9}, {fruit, 9}});
    winFirstChapter(*client, mine());
    const std::int64_t hero = village.heroes.begin()->first;
    const int barracks = village.buildModel.firstOf(BARRACK)->serverId;

    using Counters = std::map<int, int>;  // by task
    const auto movedBy = [&](const auto& request) {
        EXPECT_TRUE(accepted(request));
        Counters moved;
        pass(600);
        client->step();
        while (const auto update = client->take<s2c_update_task>())
            for (const p_task& task : update->task_lst) moved.emplace(task.id, task.counter);
        return moved;
    };
    EXPECT_EQ(movedBy(c2s_daily_sign{}), (Counters{{1, 1}}));
    EXPECT_EQ(movedBy(c2s_dungeon_trust{101, 4, TRUST_FOR_GEMS}), (Counters{{2, 3}, {3, 4}}));
    EXPECT_EQ(movedBy(c2s_building_produce{"building_produce_troop", barracks, 1, ADD, 2}),
              (Counters{{6, 2}, {10, 2}}));
    EXPECT_EQ(movedBy(c2s_operate_building{"operate_building_gather", {goldMine}}), (Counters{{7, 1}}));
    EXPECT_EQ(movedBy(c2s_hero_promote_potential{hero, FEED_NORMAL}), (Counters{{8, 1}}));
    EXPECT_EQ(movedBy(c2s_equip_strengthen{0, piece}), (Counters{{9, 1}}));
    EXPECT_EQ(movedBy(c2s_equip_promote{0, piece, true}), Counters{}) << "evolved, not strengthened";
    EXPECT_EQ(movedBy(c2s_roulette_lottery{1}), (Counters{{11, 1}}));
}

TEST_F(RewardsTest, TheAwardsForPlayerLevelsDoNotReturnWithTheMonth) {
    constexpr int logins = 2, levels = 5;
    const auto& rows = g_CSVConfig.schedule_reward;
    mine().level = std::ranges::find(rows, levels, &ScheduleRewardRow::schedule_id)->count;
    for (const bool firstMonth : {true, false}) {
        EXPECT_EQ(accepted(c2s_activity_reward{levels, mine().level}), firstMonth);
        EXPECT_TRUE(accepted(c2s_activity_reward{logins, 1}));
        mine().sign.month_times = 9;
        EXPECT_TRUE(accepted(c2s_daily_sign_acc{1}));
        pass(31 * secondsADay);
    }
}

TEST_F(RewardsTest, VipLevelsNeedTheirWholePrice) {
    for (const auto& [command, level] : {std::pair{"pay 9", 0}, {"pay 1", 1}, {"pay 90", 3}}) {
        ASSERT_TRUE(accepted(c2s_gm_cmd{command}));
        EXPECT_EQ(mine().vip_level, level) << command;
    }
    EXPECT_THAT(mine().vip_award_levels, testing::ElementsAre(1, 2, 3));
}

TEST_F(RewardsTest, AnAchievementKeepsItsBestFigureAndPaysLevelByLevel) {
    const auto trophiesSeen = [&] {
        client->send(c2s_all_achievements{});
        const auto all = client->take<s2c_all_achievements>().value().achieve_lst;
        return *std::ranges::find(all, int{TrophiesReached}, &p_achieve::type);
    };
    mine().trophy = 1300;
    pass(1);
    mine().trophy = 10;
    EXPECT_EQ(trophiesSeen(), (p_achieve{TrophiesReached, 2, 1300, 0}));
    const int gems = mine().village.gem;
    for (const bool due : {true, true, false}) EXPECT_EQ(accepted(c2s_achieve_take_award{TrophiesReached}), due);
    EXPECT_EQ(mine().village.gem, gems + 5 + 20);
    EXPECT_FALSE(accepted(c2s_achieve_take_award{777}));
}

TEST_F(RewardsTest, TheRandomShopKeepsItsGoodsSellsEachOnceAndChangesThemForAPriceOrAtMidnight) {
    const auto list = [&] {
        client->send(c2s_card_pvp_shop{});
        return client->take<s2c_card_pvp_shop>().value();
    };
    Village& village = mine().village;
    for (const int type : {GOLD_STORAGE, WATER_STORAGE, OIL_STORAGE})
        village.buildModel.buildList[900 + type] = {
            .serverId = 900 + type, .bId = type, .lev = type == OIL_STORAGE ? 3 : 11};
    const s2c_card_pvp_shop first = list();
    const p_shop_slot slot = first.item_lst.at(0);
    costResourse(village, {slot.money_type, held(village, slot.money_type)});
    EXPECT_FALSE(accepted(c2s_card_pvp_shopbuy{slot.id}));
    allocResourse(mine().village, {slot.money_type, 2 * slot.money});
    const int before = GetItemNum(mine().village.items, slot.item_id);
    for (const bool isThere : {true, false}) EXPECT_EQ(accepted(c2s_card_pvp_shopbuy{slot.id}), isThere);
    EXPECT_EQ(held(mine().village, slot.money_type), slot.money);
    EXPECT_EQ(GetItemNum(mine().village.items, slot.item_id), before + slot.item_num);
    logInAfterRestart();
    EXPECT_TRUE(list().item_lst.at(0).is_buy);
    EXPECT_EQ(list().item_lst.at(9), first.item_lst.at(9));

    mine().village.items = {{refreshTicket, 1}};
    for (const bool paid : {true, true, false}) EXPECT_EQ(accepted(c2s_card_pvp_shoprefresh{}), paid);
    mine().honor = 12;
    EXPECT_TRUE(accepted(c2s_card_pvp_shoprefresh{}));
    const s2c_card_pvp_shop late = list();
    EXPECT_EQ(late.honor, 2) << "new goods cost 10";
    EXPECT_EQ(late.free_refresh, 0);
    pass(static_cast<double>(late.cd_expire_time));
    EXPECT_FALSE(accepted(c2s_card_pvp_shopbuy{1})) << "the player has not seen today's goods";
    const s2c_card_pvp_shop next = list();
    EXPECT_NE(next.item_lst, late.item_lst);
    EXPECT_EQ(next.free_refresh, 1);
    EXPECT_GT(next.cd_expire_time, 0);
    for (const p_shop_slot& ware : next.item_lst) EXPECT_TRUE(canBeGranted(ware.item_id)) << ware.item_id;
}

TEST_F(RewardsTest, OnlyADeveloperCommandsAndOnlyWhatMakesSense) {
    const std::string before = belongings();
    for (const char* command : {"", "fly", "pay", "pay -5", "pay 1x", "pay 2000000000", "give 777777", "give 4 -1"})
        EXPECT_FALSE(accepted(c2s_gm_cmd{command})) << command;
    world->developer = false;
    EXPECT_FALSE(accepted(c2s_gm_cmd{"pay 6"}));
    EXPECT_EQ(belongings(), before);

    world->developer = true;
    EXPECT_TRUE(accepted(c2s_gm_cmd{"pay 6"}));
    EXPECT_EQ(mine().village.gem, startGems + 60);
    EXPECT_EQ(mine().sum_pay, 600);
}

TEST_F(RewardsTest, ALowMineCannotBeBoostedNorARuinUpgraded) {
    Build_Model& model = mine().village.buildModel;
    model.find(model.firstOf(TOWN_HALL)->serverId)->lev = 10;
    model.buildList[900] = {.serverId = 900, .bId = GOLD_STORAGE, .lev = 11};
    model.buildList[901] = {.serverId = 901, .bId = WATER_STORAGE, .lev = 11};
    model.buildList[902] = {.serverId = 902, .bId = GOLD_MINE, .lev = 4};
    for (const int resource : {GOLD, WATER}) allocResourse(mine().village, {resource, 1'000'000});
    const int castle = model.firstOf(CLAN_CASTLE)->serverId;

    EXPECT_FALSE(accepted(c2s_operate_building{"operate_building_accelerate", {902}}));
    model.find(902)->lev = 5;
    EXPECT_TRUE(accepted(c2s_operate_building{"operate_building_accelerate", {902}}));
    EXPECT_FALSE(accepted(c2s_operate_building{"operate_building_upgrade", {castle}, START}));
    EXPECT_TRUE(accepted(c2s_operate_building{"operate_building_mend", {castle}}));
    EXPECT_TRUE(accepted(c2s_operate_building{"operate_building_upgrade", {castle}, START}));
}

TEST_F(RewardsTest, CancelledTroopsGiveBackWhatTheyCost) {
    Village& village = mine().village;
    village.buildModel.find(village.buildModel.firstOf(TOWN_HALL)->serverId)->lev = 3;
    village.buildModel.buildList[900] = {.serverId = 900, .bId = WATER_STORAGE, .lev = 5};
    village.buildModel.buildList[901] = {.serverId = 901, .bId = GOLD_STORAGE, .lev = 5};
    for (const int resource : {GOLD, WATER}) allocResourse(village, {resource, 5000});
    const BuildRecord barracks = *village.buildModel.firstOf(BARRACK);
    const auto purse = [&] { return village.gold + village.water; };
    const int before = purse();
    const auto train = [&](int operate, int count) {
        return accepted(c2s_building_produce{"building_produce_troop", barracks.serverId, 1, operate, count});
    };
    ASSERT_TRUE(train(ADD, 4));
    initTech(village.labMgr, {{1, 2}});
    ASSERT_TRUE(train(ADD, 1));
    ASSERT_TRUE(train(CANCEL, 3));
    ASSERT_TRUE(accepted(c2s_operate_building{"operate_building_upgrade", {barracks.serverId}, START}));
    EXPECT_EQ(purse(), before - priceOf(*nextRow(barracks)).amount);
}

TEST_F(RewardsTest, WhileThePlayerIsAwayBarracksGoOnAndObstaclesGiveGems) {
    Village& village = mine().village;
    const int barracks = village.buildModel.firstOf(BARRACK)->serverId;
    addTroops(village.armyCampMgr.troopList, 1, getTotalTroopCapacity(village) - getCurTroopCapacity(village), 1);
    queueSoldiers(village, barracks, 1, 5);
    EXPECT_FALSE(accepted(c2s_building_produce{"building_produce_troop", barracks, 1, FINISH})) << "without room";
    pass(600);
    village.armyCampMgr.troopList.clear();
    for (auto& [index, record] : village.buildModel.buildList)
        if (record.configData()->Type == OBSTACLE_CATEGORY) record.removeTime = 10;
    client.reset();
    pass(0);
    pass(3600);
    const int gems = world->accounts.current(id)->village.gem;
    EXPECT_GT(gems, startGems);
    EXPECT_EQ(numOf(village.armyCampMgr.troopList, 1), 5);
    pass(1);
    crash();
    EXPECT_EQ(mine().village.gem, gems);  // what chance has given isn't drawn anew
}
