/*
 * Drives the battle scenes by scripted taps and holds and checks three things: what the view
 * shows, what the battle behind it holds and which messages the client sends. The fixture logs in,
 * then stalls the server and records the key of each message sent, so a reply reaches a scene just
 * when a test hands it over through receive or refill. A test usually builds its fight data, opens
 * a scene with it, plays and then compares. The last test sets a replay against the same battle
 * run without a view.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <climits>

#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "core/log.h"
#include "devtools/sample_fight.h"
#include "game_manager.h"
#include "guideline/guide_line.h"
#include "messages/base.h"
#include "net/net_mgr.h"
#include "player/expedition/expeditions.h"
#include "player/league.h"
#include "player/player.h"
#include "scene/battle/attack_scene.h"
#include "scene/scenes.h"
#include "support/battle_village.h"
#include "support/played_game.h"

using testing::Contains;
using testing::ElementsAre;

// The scene of a fight on made-up data, with a server that says only what the test lets it say: what fingers do, what
// is shown and sent.
class BattleSceneTest : public testing::Test, protected PlayedGame {
protected:
    BattleSceneTest() : PlayedGame({.account = PreparedAccount{.townHall = 4, .army = true, .gems = 30}}) {
        play("log in\nwait 0.5");
        // Stalled after the login, which still needs its replies.
        tour.play.serverIsStalled = true;
        listening = game().net->sent.connect([this](std::string_view key) { sent.emplace_back(key); });
    }
    AttackScene& scene() { return *game().Manager->sceneAs<AttackScene>(); }
    const Battle& battle() { return game().Manager->sceneAs<BattleMainView>()->battle(); }

    template <class Data>
    void open(SceneKey<Data> key, const Data& data) {
        game().Manager->runScene(key, data);
        ASSERT_TRUE(tour.play.passUntil([&] { return !game().Manager->changingScene(); }));
        // Forgets the messages of the login and of the scene change, so that the counts in the
        // tests cover just what happens inside the opened scene.
        sent.clear();
    }
    bool isOver() {
        return tour.play.passUntil([&] { return battle().battleState() == Battle::Over; }, 180);
    }
    bool comesHome() {
        return tour.play.passUntil([&] { return game().Manager->currentSceneType() == ENUM_SCENE_TYPE::Village; });
    }

    // Against a town hall and a hut that nothing defends.
    BattleData fight(BATTLE_TYPE type = BATTLE_TYPE::Raid) {
        BattleData data{.key = 1, .battle_type = static_cast<int>(type)};
        // Each entry is a type, a number and a level. The tests count on these numbers: 10 foot
        // soldiers in Army_1 and 2 archers in Army_2.
        data.attacker = BattleRecord{.role_id = 1, .troops = {{FOOT_SOLDIER, 10, 3}, {ARCHER, 2, 3}}};
        data.defender = {.role_id = 2, .role_name = "空城"};
        data.defender.buildings = villageOf({{TOWN_HALL, 1, {22, 22}}, {BUILDER_HUT, 1, {27, 22}}});
        return data;
    }
    static p_battle_hero hero(std::int64_t id, int type) { return {id, type, 0, 900, 300, 5, 1, 0, 20}; }
    s2c_dungeon_fight expedition() {
        // Takes a hero the player owns, so that the id in the fight also exists in the player's
        // own list.
        const Hero& own = player().heroes.begin()->second;
        return {.dungeon_id = 101, .troop = {{FOOT_SOLDIER, 10, 3}}, .hero_lst = {hero(own.id, own.type_id)}};
    }

    std::vector<std::string> sent;
    Connection listening;
};

TEST_F(BattleSceneTest, ShowsWhatIsAtStakeInEachKindOfFight) {
    struct Case {
        BATTLE_TYPE type;
        const char *next, *loot, *trophies;
    };
    for (const auto& [type, next, loot, trophies] : {Case{BATTLE_TYPE::Raid, "shown", "shown", "shown"},
                                                     {BATTLE_TYPE::ClanWar, "hidden", "hidden", "hidden"},
                                                     {BATTLE_TYPE::Revenge, "hidden", "shown", "shown"},
                                                     {BATTLE_TYPE::Conquest, "shown", "hidden", "hidden"},
                                                     {BATTLE_TYPE::Revolt, "hidden", "hidden", "hidden"}}) {
        open(battle_scene, fight(type));
        play(fmt::format("expect Button_Next {}\nexpect Label_GoldNum {}\nexpect Label_WinCupNum {}", next, loot,
                         trophies));
    }
    BattleData stocked = fight(BATTLE_TYPE::ClanWar);
    // A clan war hides the loot in the table above, where the buildings hold none. With 300 gold
    // in one building the label appears, so it depends on the loot as well as on the kind of
    // fight.
    stocked.defender.buildings.begin()->second.gold = 300;
    open(battle_scene, stocked);
    play("expect Label_GoldNum 300");
}

TEST_F(BattleSceneTest, WhatIsNeitherTroopNorSpellIsLeftOut) {
    const LogCapture log;
    s2c_dungeon_fight odd = expedition();
    s2c_fight_data raid{.key = 1, .battle_type = 1, .attacker = p_role_battle_info{.role_id = 1}};
    // Six types that name neither a troop nor a spell, with values around the ends of the range.
    // Both scenes get them after the 10 foot soldiers, so each logs six lines and the total is 12.
    for (const int type : {-1, 0, 31, 9999, 100000, INT_MAX}) odd.troop.push_back({type, 3, 1});
    raid.attacker->troop_lst = odd.troop;
    open(expedition_scene, odd);
    play("expect Army_1/count x10");
    open(battle_scene, battleOf(raid));
    play("expect Army_1/count x10");
    EXPECT_EQ(log.count("is neither troop nor spell"), 12);
}

TEST_F(BattleSceneTest, ATapOnTheVillageIsRefusedAndLeavingThenCostsNothing) {
    open(battle_scene, fight());
    // The cell lies at the town hall, where nothing may be dropped, so the count stays at x10 and
    // the fight hasn't begun. Leaving then sends a result but no fight_begin, and asks for no
    // confirmation.
    play("tap cell_21_21\nwait 0.2\nexpect Army_1/count x10\ntap Button_Exit");
    EXPECT_TRUE(comesHome());
    EXPECT_THAT(sent, Contains("fight_result2").Times(1));
    EXPECT_THAT(sent, Contains("fight_begin").Times(0));
}

TEST_F(BattleSceneTest, AHeldFingerDropsTroopsUntilTheyRunOut) {
    open(battle_scene, fight());
    const int inCamps = numOf(player().armyCampMgr.troopList, ARCHER);
    play("hold cell_15_21 1.3\nexpect Army_1/count x6");  // at 0.8, 1.0, 1.2 s, and as it lifts
    // The first hold has dropped 4 of 10 foot soldiers. This one has time for more drops than the
    // 2 archers allow, and it must not go on with the other troop. Together that makes the 6
    // fight_op messages counted below.
    play("tap Army_2\nhold cell_15_21 2\nexpect Army_2/count x0\nexpect Army_1/count x6");
    EXPECT_EQ(numOf(player().armyCampMgr.troopList, ARCHER), inCamps - 2);
    EXPECT_EQ(sent.front(), "fight_begin");
    EXPECT_THAT(sent, Contains("fight_op").Times(6));
}

TEST_F(BattleSceneTest, ASparringCostsNoTroops) {
    open(battle_scene, fight(BATTLE_TYPE::SecondRevolt));
    const Troops before = player().armyCampMgr.troopList;
    play("tap cell_15_21\nwait 0.2\nexpect Army_1/count x9");
    EXPECT_EQ(player().armyCampMgr.troopList, before);
}

TEST_F(BattleSceneTest, AHeroBeyondTheHallsWaitsForRoomAndThenCostsGems) {
    // Leaves a single hero hall, which gives room for one hero on the field at a time. The others
    // in the list have to wait until he falls.
    std::erase_if(player().buildModel.buildList,
                  [first = player().buildModel.firstOf(HERO_HALL)->serverId](auto& each) {
                      return each.second.bId == HERO_HALL && each.first != first;
                  });
    BattleData data = fight();
    data.attacker->heroes = {{1, hero(1, 52)}, {2, hero(2, 51)}, {3, hero(3, 53)}};
    open(battle_scene, data);
    // With a hall the first hero is already chosen, so the first tap on the field sends hero 1.
    // Hero 2 is then refused with the word for a full house, and a tap on hero 1, now on the
    // field, uses his skill.
    play(R"(tap cell_10_21
        tap Hero_2
        tap cell_10_21
        expect Hero_2/Label_WarningWord 额满
        expect Hero_1/Panel_SkillReady shown
        tap Hero_1
        expect Hero_1/Panel_SkillReady hidden)");
    EXPECT_EQ(battle().army().sentHeroes().size(), 1u);

    // The view hands out the battle as const, hence the cast. A million points of damage fell any
    // of the heroes here, which have 900 life, and free the hall for the next one.
    const auto kill = [&](int id) { const_cast<SoldierBase*>(battle().heroOnField(id))->loseLife(1e6); };
    kill(1);
    // Hero 2 is still chosen from before. Sending him after a fallen one costs 20 of the 30 gems,
    // so the 10 that remain can't pay for hero 3 later.
    play("tap cell_10_21\nwait 0.4\ntap Button_Confirm\nwait 0.4\nexpect GemNum 10");
    kill(2);
    play("tap Hero_3\ntap cell_10_21\nwait 0.4\ntap Button_Confirm\nwait 0.4");
    EXPECT_THAT(battle().army().sentHeroes(), ElementsAre(1, 2)) << "10 gems buy no third one";
}

TEST_F(BattleSceneTest, WithoutAHallTheFirstTapSendsATroop) {
    // Without any hall the hero can't be chosen in advance, so the tap falls to the foot soldiers,
    // 10 of which become 9.
    std::erase_if(player().buildModel.buildList, [](const auto& each) { return each.second.bId == HERO_HALL; });
    BattleData data = fight();
    data.attacker->heroes = {{1, hero(1, 52)}};
    open(battle_scene, data);
    play("tap cell_15_21\nwait 0.2\nexpect Army_1/count x9");
}

TEST_F(BattleSceneTest, ANewTargetStartsTheScoutingAnewButNeverEndsAFight) {
    open(battle_scene, fight());
    tour.play.pass(5);
    BattleData next = fight();
    // A new target comes without an attacker, and the army of the first fight has to stay: the
    // count of x9 after one drop shows that its 10 soldiers were kept. The clock, 5 seconds on by
    // then, goes back to 30.
    next.attacker.reset();
    next.defender.role_name = "第二家";
    ASSERT_TRUE(scene().refill(next));
    play("expect Label_Username 第二家\nexpect Label_Time 30秒\ntap cell_15_21\nwait 0.2");

    // The drop has begun the fight, so this refill is taken without complaint but changes neither
    // the name nor the army.
    next.defender.role_name = "来晚了";
    ASSERT_TRUE(scene().refill(next));
    play("expect Label_Username 第二家\nexpect Army_1/count x9");
}

TEST_F(BattleSceneTest, TheTutorialHoldsTheClockAndIsShownWhatToTap) {
    BattleData lesson = fight();
    lesson.attacker->spells = {{5000, 1, 1}};
    open(battle_scene, lesson);
    // Stops the clock of the scouting. Without it the 40 seconds below would run past the 30 that
    // scouting lasts, and the fight would begin by itself.
    scene().waitFactor = 0;
    tour.play.pass(40);
    EXPECT_EQ(battle().battleState(), Battle::Scouting);

    play("tap Army_5000");  // isn't what the lesson is about
    int taps = 0;
    // Taps whatever the lesson points at until it points at nothing, with 20 taps as the limit
    // against an endless loop. The count is one tap to choose the foot soldiers, ten to drop them,
    // one to choose the archers and two to drop those, 14 in all. The spell chosen before makes
    // the first of these necessary.
    for (; const auto target = scene().nextToTap({15, 21}); ++taps) ASSERT_TRUE(target->press() && taps < 20);
    EXPECT_EQ(taps, 1 + 10 + 1 + 2);
    ASSERT_TRUE(isOver());
    play("wait for Button_Backhome");
    EXPECT_EQ(game().g_GuideLine->battleFlag, 3);
    ASSERT_TRUE(game().g_GuideLine->getKeyNode("ButtonAttackResultBack")->press());
    EXPECT_FALSE(game().g_GuideLine->getKeyNode("BattleResult"));
}

TEST_F(BattleSceneTest, ANewLeagueIsMarkedUntilItIsLookedAt) {
    BattleData raid = fight();
    raid.stakes = {{1, 30}};
    const auto win = [&] {
        open(battle_scene, raid);
        play("hold cell_15_21 3\nwait for Button_Backhome\ntap Button_Backhome\nwait for Btn_Attack\nwait 2");
    };
    // Looks at the league once and goes back, which takes away the mark that is there from the
    // start.
    play("expect Image_leaguewarn shown\ntap Panel_Cup\nwait 0.5\nback\nwait 0.5");
    // Puts the player 31 trophies below the next league. A win brings 30, so the first one ends 1
    // short and leaves the mark hidden, and the second passes the border by 29.
    player().trophy = GetCupIconConfigEx(GetCupIconConfig(player().trophy)->id + 1)->cup - 31;
    win();
    play("expect Image_leaguewarn hidden");
    win();
    play("expect Image_leaguewarn shown");
}

TEST_F(BattleSceneTest, AnExpeditionShowsItsRewardsOnceTheServerHasNamedThem) {
    costResourse(player(), {GOLD, 800});
    open(expedition_scene, expedition());
    const s2c_dungeon_result result{.dungeon_id = 101, .exp = 500, .money = {{GOLD, 800}}, .item = {{10411, 2}}};
    scene().receive(result);  // too early
    play("tap cell_15_23\ntap Army_1\nhold cell_15_23 3\nexpect Button_Backhome hidden");
    ASSERT_TRUE(isOver());
    // The battle is over but the dungeon isn't passed: the result handed over during the fight has
    // been ignored, and the same one counts when it comes again.
    EXPECT_FALSE(expeditions(player()).isDungeonPassed(101));
    scene().receive(result);
    EXPECT_EQ(expeditions(player()).getDungeonStar(101), 3);
    play("wait 5\nexpect Label_DungeonGoldValue 800\nexpect Image_LevelUP1 shown\ntap Button_Backhome");
    EXPECT_TRUE(comesHome());
    // One message for the hero, who is chosen first, and ten for the soldiers dropped by the long
    // hold.
    EXPECT_THAT(sent, Contains("dungeon_fight_op").Times(11));
    EXPECT_THAT(sent, Contains("dungeon_fight_result").Times(1));
    EXPECT_THAT(sent, Contains("dungeon_exit").Times(1));
    EXPECT_THAT(sent, Contains("fight_begin").Times(0));
}

TEST_F(BattleSceneTest, AnExpeditionWhoseResultNeverComesLeadsHome) {
    open(expedition_scene, expedition());
    // The drop makes this a fight that has begun, so leaving it has to be confirmed. The server
    // stays stalled, and the way home must not depend on its answer.
    play("tap cell_15_23\ntap Button_Exit\nwait 0.4\ntap Button_Confirm");
    EXPECT_TRUE(comesHome());
}

// Every kind of troop, hero, spell and defence passes through the view here.
TEST_F(BattleSceneTest, AReplayEndsAsItsFightDidHoweverItIsPausedAndHurried) {
    const ReplayData recording = sampleFight(9);
    // Runs the recorded orders at once and without a scene, which gives the outcome the shown
    // replay has to match.
    Battle unseen(battleSetupOf(recording));
    unseen.addRecording(recording.op_data);
    unseen.runToEnd();

    open(replay_scene, recording);
    play("wait 2\ntap Button_Stop");
    const int stepsAtThePause = battle().steps();
    tour.play.pass(1);
    EXPECT_EQ(battle().steps(), stepsAtThePause);
    // The first tap ends the pause, and two on the mode lead to 4x, where 65 seconds cover up to
    // 260 of the fight. The hash then has to equal that of the unseen battle, so neither pause nor
    // speed may change a step.
    play("tap Button_Stop\ntap Button_PlayMode\ntap Button_PlayMode\nexpect Label_PlayMode 4x\nwait 65");
    EXPECT_EQ(battle().battleState(), Battle::Over);
    EXPECT_EQ(battle().hash(), unseen.hash());
    play(fmt::format("expect Label_DestroyPro {}%\nexpect Label_Time 0秒", unseen.battleBroke()));
    EXPECT_THAT(sent, Contains("fight_op").Times(0));
}
