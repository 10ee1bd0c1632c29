#include <fmt/format.h>
#include <gtest/gtest.h>

#include "core/log.h"
#include "guideline/guide_line.h"
#include "hero/equipment.h"
#include "player/army/training.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "scene/battle/attack_scene.h"
#include "server/fight/fight.h"
#include "support/played_game.h"
#include "ui/common/window_registry.h"

namespace {

constexpr std::int64_t weapon = 1;
constexpr int infantry = 1, troll = 4, cannon = 16;

// Gives the pupil what every lesson needs, and room for what he is to build and train.
void makePupil(server::Account& account) {
    Village& village = account.village;
    for (const EquipRow& row : g_CSVConfig.equip)
        if (!isPiece(row.id)) AddItemByID(village.items, row.id, 500);
    for (auto& [id, hero] : village.heroes) hero.level = 30;
    AddEquip(village.equips, {.id = weapon, .type_id = 4011, .type = WEAPON, .color = 1});
    for (p_technology& technology : village.labMgr.technologyList) technology.level = technology.type < troll ? 1 : 0;
    for (const int type : {int{GOLD_STORAGE}, cannon})
        village.buildModel.buildList.erase(village.buildModel.firstOf(type)->serverId);
    village.buildModel.find(village.buildModel.firstOf(GOLD_MINE)->serverId)->lev = 1;
    village.buildModel.find(village.buildModel.firstOf(GOLD_STORAGE)->serverId)->lev += 2;  // holds as much as two
    allocResourse(village.buildModel.buildList, GOLD, 10'000'000);
    village.armyCampMgr.troopList = {{.type = infantry, .num = 10, .level = 1}};
}

class EarlierGuides : public testing::Test, protected PlayedGame {
protected:
    EarlierGuides()
        : PlayedGame({.account = PreparedAccount{.townHall = 6, .heroes = true, .gems = 9000, .then = makePupil},
                      .developer = true}) {
        play("log in\nwait 1");
    }

    void start(std::string_view list) {
        playing = list;
        stepBefore = guide().step;
        play(fmt::format("console guide(\"{}\")", list));
    }
    // Plays the guide to its end. It must never let the player go, and must commit once.
    void finish() {
        for (int taps = 0; guide().isRunning(); ++taps) {
            if (taps > 100 || guide().isSuspended())
                throw std::runtime_error(fmt::format("{} is stuck at tap {}", playing, taps));
            play("follow the guide for 1");
        }
        play("wait 1");
        EXPECT_EQ(account().guideStep, stepBefore + 1);
    }
    void playGuide(std::string_view list) {
        SCOPED_TRACE(list);
        start(list);
        finish();
        EXPECT_EQ(topPage(), list == "GL_18" ? "dungeon_map_ui" : "");
    }
    void spendAll() {
        for (auto& [id, record] : village().buildModel.buildList) record.gold = record.water = 0;
        village().gold = village().water = 0;
        play("restart\nlog in\nwait 1");
    }
    void leaveWithoutFighting() { play("follow the guide to Button_Exit\nwait 2\ntap Button_Exit\nwait 3"); }

    GuideLine& guide() { return *tour.game().g_GuideLine; }
    Village& village() { return account().village; }
    std::string_view topPage() { return tour.game().g_UIMgr->topPage(); }
    int count(int type) { return getBuildCountAndMax(village().buildModel, type).count; }
    const BuildRecord& first(int type) { return *village().buildModel.firstOf(type); }
    int soldiers() { return numOf(village().armyCampMgr.troopList, infantry); }
    bool hasPassed(int expedition) { return expeditions(*tour.game().MyPlayer).isDungeonPassed(expedition); }

    std::string playing;
    int stepBefore = 0;
};

TEST_F(EarlierGuides, ThoseOfTheVillageTeachTheirLessons) {
    // A hero has put the weapon on at the login. The lesson needs it in the bag.
    for (Village* each : {&village(), static_cast<Village*>(tour.game().MyPlayer.get())})
        each->equips.at(weapon).hero_id = 0;
    const int storages = count(GOLD_STORAGE), cannons = count(cannon);
    const auto hasEvolved = [](const auto& entry) { return entry.second.color == 2; };
    const std::pair<const char*, std::function<bool()>> lessons[] = {
        {"GL_9", [&] { return count(GOLD_STORAGE) == storages + 1; }},
        {"GL_10", [&] { return first(GOLD_MINE).lev == 2; }},
        {"GL_11", [&] { return count(cannon) == cannons + 1; }},
        {"GL_12", [&] { return !first(TOWN_HALL).isUpgrading(); }},
        {"GL_8_2", [&] { return soldiers() == 16; }},
        {"GL_15_1", [&] { return soldiers() == 22; }},
        {"GL_21", [&] { return soldiers() == 37; }},
        {"GL_17", [&] { return village().labMgr.upgradeType == infantry; }},
        {"GL_15", [&] { return village().equips.at(weapon).hero_id != 0; }},
        {"GL_19", [&] { return std::ranges::any_of(village().heroes, hasEvolved); }},
        {"GL_20", [] { return true; }},
        {"GL_22", [&] { return first(TOWN_HALL).isUpgrading(); }},
    };
    for (const auto& [list, isLearned] : lessons) {
        playGuide(list);
        EXPECT_TRUE(isLearned()) << list;
    }
}

TEST_F(EarlierGuides, WithoutMoneyOneDeclinesTheGemsAndOneSpendsThem) {
    spendAll();
    const int gems = village().gem;
    playGuide("GL_5");
    EXPECT_EQ(village().gem, gems);
    playGuide("GL_22");
    EXPECT_LT(village().gem, gems);
    EXPECT_TRUE(first(TOWN_HALL).isUpgrading());
}

TEST_F(EarlierGuides, APressThatFillsTheQueueIsEndedByTheGuide) {
    start("GL_21");
    play("follow the guide to btn_trainarmy_1\nfollow the guide for 14\nhold guide 3");
    finish();
    EXPECT_EQ(soldiers(), 25);
}

TEST_F(EarlierGuides, ExpeditionsAreWonAndSweptAndUnlockATroop) {
    play("win expeditions 101 to 102");
    for (const auto& [list, expedition] : {std::pair{"GL_14", 103}, {"GL_16", 104}, {"GL_18", 105}}) {
        playGuide(list);
        EXPECT_TRUE(hasPassed(expedition)) << list;
    }
    const auto energy = [&] { return expeditions(*tour.game().MyPlayer).state.curEnergy; };
    const int before = energy();
    playGuide("GL_18_1");
    EXPECT_EQ(before - energy(), 3 * getDungeonCSVConfig(105)->need_energy);

    play("win expeditions 106 to 108");
    playGuide("GL_8");
    EXPECT_TRUE(hasPassed(201));
    playGuide("GL_8_1");
    EXPECT_EQ(village().labMgr.upgradeType, troll);
}

TEST_F(EarlierGuides, AFightThatIsLeftIsRepeatedWhereItMustBeWon) {
    play("win expeditions 101 to 102");
    for (const auto& [list, again] : {std::pair{"GL_8_3", "Btn_Attack"}, {"GL_14", "Button_point"}}) {
        SCOPED_TRACE(list);
        start(list);
        leaveWithoutFighting();
        EXPECT_EQ(guide().step, stepBefore);
        play(fmt::format("wait for guide\nexpect Label_ChatWord contains 差一点点\nexpect {} shown", again));
        finish();
    }
    start("GL_15_2");
    leaveWithoutFighting();
    EXPECT_FALSE(guide().isRunning());
    EXPECT_EQ(account().guideStep, stepBefore + 1);
    playGuide("GL_21_1");
}

TEST_F(EarlierGuides, TheRetreatIsOfferedWhileTheClockStandsAndEndsTheRaidOnTheServer) {
    const auto fightState = [&] { return tour.game().Manager->sceneAs<AttackScene>()->battle().battleState(); };
    start("GL_13");
    play("follow the guide to Button_Cancel\nwait 40");
    EXPECT_EQ(fightState(), Battle::Scouting);
    EXPECT_TRUE(server::openFightOf(tour.play.server, account().id));
    play("tap Button_Confirm");
    finish();
    EXPECT_FALSE(server::openFightOf(tour.play.server, account().id));

    start("GL_13");
    play("follow the guide to Button_Cancel\nwait 0.5\ntap Button_Cancel\nwait 40");
    EXPECT_EQ(fightState(), Battle::Fighting);
    EXPECT_EQ(guide().step, stepBefore + 1);
    play("tap Hero_1\ntap cell_16_15");
    finish();
}

TEST_F(EarlierGuides, TheDemonstrationCannotBeLeftBeforeItsEnd) {
    start("GL_11_1");
    play("wait for Button_Stop\nwait 3\nexpect Button_Exit disabled\nexpect Button_Stop gray");
    EXPECT_EQ(guide().step, stepBefore + 1);
    finish();
    play("wait for Btn_BuildShop");
}

TEST_F(EarlierGuides, AMissingControlFreesThePlayerAndIsLogged) {
    village().buildModel.buildList.erase(first(LABORATORY).serverId);
    play("restart\nlog in\nwait 1");
    const LogCapture log;
    start("GL_17");
    play("wait 4\ntap Btn_BuildShop\nwait 1");
    EXPECT_EQ(topPage(), "shop_ui");
    EXPECT_EQ(log.count("the guide lets go"), 1);
    EXPECT_EQ(guide().step, stepBefore);
}

}  // namespace
