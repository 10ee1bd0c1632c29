#include <fmt/format.h>
#include <gtest/gtest.h>

#include <array>

#include "engine/widget/widget.h"
#include "game.h"
#include "game_manager.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "scene/battle/attack_scene.h"
#include "support/played_game.h"

// A raid on the screen, and the server that plays it again to settle it.
class RaidFlow : public testing::Test, protected PlayedGame {
protected:
    RaidFlow()
        : PlayedGame({.account = PreparedAccount{
                          .townHall = 5, .army = true, .spells = true, .heroes = true, .then = makeRoomForLoot}}) {
        play("log in");
        listening =
            tour.game().net->received.connect([this](std::string_view key) { refusals += key == "message_err"; });
        play("wait 0.5\nsearch for a raid");
    }
    static void makeRoomForLoot(server::Account& account) {
        for (const int resource : {GOLD, WATER})
            costResourse(account.village, {resource, held(account.village, resource) - 2000});
    }
    AttackScene& scene() { return *tour.game().Manager->sceneAs<AttackScene>(); }
    const Battle& battle() { return tour.game().Manager->sceneAs<BattleMainView>()->battle(); }

    MapPoint openGround() {
        for (int y = 20; y <= gridWidth; ++y)
            if (battle().army().dropZone().takesHeld({gridWidth, y})) return {gridWidth, y};
        throw std::runtime_error("this village fills its map");
    }
    void sendEverything() {
        const MapPoint cell = openGround();
        const BattleRecord& army = battle().setup().attacker;
        ASSERT_TRUE(scene().cellTarget(cell).press());  // the first hero
        for (const Troops* group : {&army.troops, &army.spells})
            for (const p_troop_info& kind : *group) {
                ASSERT_TRUE(shownWidget(tour.client->stage, fmt::format("Army_{}", kind.type))->press());
                for (int i = 0; i < kind.num; ++i) scene().cellTarget(cell).press();
                tour.play.pass(0.2);
            }
        ASSERT_TRUE(shownWidget(tour.client->stage, "Army_9999")->press() && scene().cellTarget(cell).press());
    }
    p_battle_log lastAttack() {
        std::optional<s2c_role_battle_log> logs;
        tour.game().requests->request(c2s_role_battle_log{}).then(tour.game().life, [&](const auto& all) {
            logs = all;
        });
        tour.play.passUntil([&] { return logs.has_value(); });
        return logs && logs->attack_logs.size() == 1 ? logs->attack_logs.front() : p_battle_log{};
    }

    // Compares the server's log, account and recording with the fight on the client.
    void expectAgreement() {
        play("wait for Button_Backhome");
        const int stars = battle().battleStar(), destroyed = battle().battleBroke(), steps = battle().steps();
        const Loot loot = battle().field().getResourseList;
        const std::uint64_t hash = battle().hash();
        const p_battle_log log = lastAttack();
        EXPECT_GT(destroyed, 0);
        EXPECT_TRUE(loot.any());
        EXPECT_EQ(std::tie(log.star, log.damage), std::tie(stars, destroyed));
        EXPECT_EQ((Loot{log.loot_gold, log.loot_water, log.loot_oil}), loot);

        const server::Account& theirs = tour.play.accountOf(*tour.client);
        EXPECT_EQ(player().trophy, theirs.trophy);
        EXPECT_EQ(player().clanTroopList.size(), theirs.clan_troop.size());
        for (const int resource : {GOLD, WATER, OIL, GEM})
            EXPECT_EQ(held(player(), resource), held(theirs.village, resource)) << getResNameByType(resource);
        EXPECT_EQ(player().armyCampMgr.troopList, theirs.village.armyCampMgr.troopList);
        EXPECT_EQ(player().spellFactory.spellCompletedList, theirs.village.spellFactory.spellCompletedList);
        for (const auto& [id, hero] : theirs.village.heroes) EXPECT_EQ(player().heroes.at(id).full_hp, hero.full_hp);

        play("tap Button_Backhome\nwait for Btn_Attack\nwait 2\nwatch the last raid\nwait 190");
        EXPECT_EQ(battle().steps(), steps);
        EXPECT_EQ(battle().hash(), hash);
        EXPECT_EQ(refusals, 0);
    }

    Connection listening;
    int refusals = 0;
};

TEST_F(RaidFlow, FoughtToItsEndItIsSettledAndReplayedAsTheClientSawIt) {
    sendEverything();
    while (battle().battleState() != Battle::Over) tour.play.step(0.5);
    EXPECT_EQ(getCurTroopCapacity(player()), 0);
    expectAgreement();
}

TEST_F(RaidFlow, TheResultTellsWhatTheStoragesHaveTaken) {
    constexpr int room = 100;
    server::Account& account = tour.play.accountOf(*tour.client);
    for (Village* village : std::array<Village*, 2>{&player(), &account.village}) {
        allocResourse(*village, {GOLD, roomIn(*village)[0]});
        costResourse(*village, {GOLD, room});
    }
    sendEverything();
    play("wait 20\ntap Button_Exit\nwait 0.3\ntap Button_Confirm\nwait for Button_Backhome");
    ASSERT_GT(battle().field().getResourseList.gold, room);
    play(fmt::format("wait 2\nexpect Label_GetGoldValue {}\nexpect Label_Lost contains 黑铁", room));
}

TEST_F(RaidFlow, BrokenOffItIsSettledAndReplayedUpToThatSecond) {
    sendEverything();
    play("wait 16.4\ntap Button_Exit\nwait 0.3\ntap Button_Confirm");
    expectAgreement();
}

TEST_F(RaidFlow, WhileTheNextTargetIsSoughtTheClockStandsAndNothingIsSent) {
    const std::int64_t first = battle().setup().defender.role_id;
    const MapPoint cell = openGround();
    const double left = battle().waitTime();
    ASSERT_TRUE(shownWidget(tour.client->stage, "Button_Next")->press());
    for (int frame = 0; frame < 60; ++frame) tour.client->stage.step(0.1);  // the line is silent meanwhile
    scene().cellTarget(cell).press();
    EXPECT_EQ(battle().waitTime(), left);
    EXPECT_TRUE(battle().army().isUntouched());

    tour.play.pass(1);
    EXPECT_NE(battle().setup().defender.role_id, first);
    EXPECT_TRUE(shownWidget(tour.client->stage, "Button_Next"));
    EXPECT_EQ(refusals, 0);
}
