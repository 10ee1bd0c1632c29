/*
 * Drives the clan war's map with scripted gestures and reads back its position, zoom, selection
 * and texts. A test begins either with a made-up war of a chosen number of castles, fed straight
 * to the client, or with a real match against neighbours on the server, and both ways end in
 * enter(). map(), corner() and zoom() look at the scene shown at that moment, so the war scene
 * must be open when they are called. The scripts wait after taps and switches so that the map has
 * come to rest before it is read.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "devtools/test_war.h"
#include "engine/tools/text_check.h"
#include "game.h"
#include "guild/war/war_messages.h"
#include "guild/war/war_rights.h"
#include "player/player.h"
#include "scene/clan_war/clan_war_view.h"
#include "support/played_game.h"
#include "ui/clan_war/war_ways.h"
#include "ui/clan_war/war_windows.h"
#include "ui/common/window_registry.h"

namespace {

class WarSceneTest : public testing::Test, protected PlayedGame {
protected:
    const QorGuildWarData& war() { return *GetCurClanWarData(player()); }
    GuildWarMapView& map() { return tour.game().Manager->sceneAs<GuildWarMainView>()->shownMap(); }
    Vec2 corner() { return map().strip().toWorld({}); }
    float zoom() { return map().strip().scale().x; }
    void enter() {
        openCurrentWar(tour.game());
        play("wait for Label_Day\nwait 2");
    }
    void enterMadeUpWar(int castles) {
        play("log in\nwait 2");
        feedTestWar(player(), castles);
        enter();
    }
    void prepareAgainstNeighbours() {
        play("log in town hall 6 with army\njoin clan 1\nwait 11\nsearch for a war\nwait 21");
        enter();
    }
    void expectTextsInPlace() { EXPECT_THAT(misplacedTexts(*tour.client->stage.scene()), testing::IsEmpty()); }
};

TEST_F(WarSceneTest, AStripPansOnlyUpAndDownAndZoomsWithinItsLimits) {
    enterMadeUpWar(40);
    const Vec2 top = corner();
    // The finger goes 440 sideways and 200 along y. So x must stay 0, and more than 200 in y can
    // only come from gliding after the release.
    play("drag 640 300 to 200 500 in 0.3\nwait 3");
    EXPECT_EQ(corner().x, 0);
    EXPECT_GT(corner().y, top.y + 200) << "it glides on";
    EXPECT_EQ(map().selected(), 0) << "a pan is no tap";
    // Two long drags the other way would carry the strip past its start, so ending exactly at top
    // shows the limit at work.
    play("drag 640 500 to 640 100 in 0.1\nwait 2\ndrag 640 500 to 640 100 in 0.1\nwait 2");
    EXPECT_EQ(corner(), top);

    // Fingers going from 40 to 400 apart ask for ten times the size, which is cut to 4. The way
    // back asks for 4 / 10 = 0.4 and is held at 0.5.
    play("pinch 640 360 from 40 to 400");
    EXPECT_EQ(zoom(), 4);
    play("pinch 640 360 from 400 to 40");
    EXPECT_EQ(zoom(), 0.5f);
    // At 0.5 the strip takes up half the width, which leaves a quarter free on each side.
    EXPECT_EQ(corner().x, designSize.width / 4) << "in the middle";
    play("tap castle_40\nwait 0.6\nexpect Label_TargetName contains 40.");
}

TEST_F(WarSceneTest, TheSelectionStepsAroundTheRosterAndEndsOnBareGroundOrTheOtherMap) {
    enterMadeUpWar(40);
    // The roster is a ring: a step forward from 1 gives 40, and a step on from there gives 1
    // again.
    play(R"(tap castle_1
        wait 0.6
        expect Label_TargetName contains 1.敌方
        expect Button_Attack disabled
        tap Button_Forward
        wait 0.6
        expect Label_TargetName contains 40.敌方
        expect Panel_BestAttack hidden
        tap Button_Next
        wait 0.6
        expect Panel_BestAttack shown)");
    expectTextsInPlace();
    play(R"(tap 150 400
        expect Panel_TargetControl hidden
        wait 0.5
        tap castle_2
        wait 0.6
        tap Button_CheckAllieSwitch
        wait 0.6
        expect Panel_TargetControl hidden
        tap Button_CheckEnemySwitch
        wait 0.6)");
    EXPECT_EQ(map().selected(), 0);

    // The enemy's map is showing, so this call has to slide to the own map and scroll to place 23
    // at the same time.
    showWarBase(tour.game(), *tour.game().g_UIMgr, testWarId, war().myClan.GetMemberIdByIndex(23));
    play("wait 0.6\nexpect Label_TargetName contains 23.我方");
    EXPECT_EQ(corner().x, 0) << "sliding and scrolling don't undo each other";
    const Rect ring = shownWidget(tour.client->stage, "Image_SelectEffect")->worldBox();
    EXPECT_NEAR(ring.origin.y, designSize.height / 2, 20);
}

TEST_F(WarSceneTest, AMatesCastleTakesFiveUnitsAndThePickerGoesWithTheDay) {
    prepareAgainstNeighbours();
    const std::int64_t mate = war().myClan.GetMemberIdByIndex(1);
    // The capacity of 1 is set in the client's data only. A warrior fits into it, a giant doesn't.
    player().of<QorClanWarDataManager>().GetCurClanWarData()->AddDonateInfo({.role_id = mate, .capacity = 1});
    constexpr int warrior = 1, giant = 4;
    EXPECT_TRUE(mayGiveWarTroop(player(), mate, warrior));
    EXPECT_FALSE(mayGiveWarTroop(player(), mate, giant));
    // Asks the server for the war map again, so that the taps start from its figures and not from
    // the capacity set above.
    request_clan_war_map(player(), war().GetClanWarID());

    play("wait 1\ntap castle_1\nwait 0.6\ntap Button_Reinforce\nwait 0.5");
    // Six taps for five places: the last one must not raise the count above 5/5.
    for (const int cell : {1, 1, 1, 2, 2, 2}) play(fmt::format("tap Panel_Army{}/troop\nwait 0.4", cell));
    play("expect Label_ReinforcedNum 5/5\nexpect Label_Reinforce contains 5/\nexpect Button_delete hidden");
    EXPECT_FALSE(mayGiveWarTroop(player(), mate, warrior));
    play("skip to the war's next stage\nwait 0.5\nexpect Label_ReinforcedNum hidden\nexpect Label_Day 战斗日");
}

TEST_F(WarSceneTest, AttacksComeInUntilTheDayEndsAndTheResultFollowsTheReckoning) {
    prepareAgainstNeighbours();
    // The player attacks nobody here, so the stars asserted next come from clan mates' attacks
    // during these 3700 seconds.
    play("skip to the war's next stage\ntap Button_CheckEnemySwitch\nwait 3700");
    ASSERT_GT(war().myClan.GetSumStarNum(), 0);
    play(fmt::format("expect Panel_Allie/Label_OurScore {}\nexpect Panel_Allie/Label_OurAttackNum {}/20",
                     war().myClan.GetSumStarNum(), war().myClan.GetAttackedNum()));
    // A base may be attacked until it has two defence events, so the button's state is worked out
    // for each place from the client's own data.
    for (const auto& [place, role] : war().enemyClan.GetMemberSorted())
        play(fmt::format("tap castle_{}\nwait 0.6\nexpect Button_Attack {}", place,
                         war().GetDefenseEvent(role).size() < 2 ? "enabled" : "disabled"));

    play("tap castle_open\nwait 0.6");
    // Measured after the taps, since each of them took time. The script looks 2 s before the end
    // and, after waiting 4, 2 s past it: with 1000 s left, at 998 and at 1002.
    const std::int64_t left = battleDayEnd(war().GetTimestampMatched()) - player().clock.unixSeconds();
    play(fmt::format(R"(wait {}
        expect Button_Attack enabled
        expect Label_Waiting hidden
        wait 4
        expect Button_Attack disabled
        expect Label_Day 战争已结束
        expect Label_Waiting shown
        expect Label_MyAttackNum hidden
        wait 215
        expect Label_Waiting hidden)",
                     left - 2));
    // Both sums are read only now, since attacks may have come in after the earlier check.
    play(fmt::format("expect Label_Score {} - {}", war().myClan.GetSumStarNum(), war().enemyClan.GetSumStarNum()));
    expectTextsInPlace();
}

TEST_F(WarSceneTest, AnAttackFromScoutingLeadsBackToTheBaseThatWasAttacked) {
    prepareAgainstNeighbours();
    // Stepping on from 1 leads to 10 at the roster's other end, so the map must return to the base
    // attacked and not to the one first tapped. No unit is put down before the exit, and both
    // attacks remain.
    play(R"(skip to the war's next stage
        tap Button_CheckEnemySwitch
        wait 0.6
        tap castle_1
        wait 0.6
        tap Button_Scout
        wait for Button_AttackNow
        wait 2
        tap Button_Forword
        wait 0.5
        tap Button_AttackNow
        wait for Army_1
        wait 2
        tap Button_Exit
        wait for Label_Day
        wait 2
        expect Label_TargetName contains 10.
        expect Label_MyAttackNumValue 2)");
}

TEST_F(WarSceneTest, APastWarStaysWhileANewOneIsMatchedAndScoutingLeadsBackToIt) {
    prepareAgainstNeighbours();
    // Kept in advance, because war() gives the new war once its data has arrived.
    const std::int64_t past = war().GetClanWarID();
    // The first skip begins the battle day and the second ends the war, which frees the clan to
    // search again.
    play("skip to the war's next stage\nskip to the war's next stage\nwait 1\nsearch for a war");
    openPastWar(tour.game(), *tour.game().g_UIMgr, past);
    play("wait 25\ntap Button_StartNew\nwait 1");  // refused: the clan is at war
    // Brings the new war into the client's data while the map still shows the past one. The day
    // label and the ASSERT_NE below check both halves of that.
    request_clan_war_info(player());
    play("wait 1\ntap Button_CheckMap\nwait 0.4\nexpect Label_Day 战争已结束\nexpect Panel_Calculate hidden");
    ASSERT_NE(war().GetClanWarID(), past);
    // Scouting in a past war offers no attack. The way back must lead to that same past war, and
    // only Button_CurrentWar switches to the new one.
    play(R"(tap Button_CheckEnemySwitch
        wait 0.6
        tap castle_9
        wait 0.6
        tap Button_Scout
        wait for Button_BacktoWarMap
        wait 2
        expect Button_AttackNow hidden
        tap Button_BacktoWarMap
        wait for Button_CurrentWar
        wait 2
        expect Panel_WarDayTEnemy/Label_TargetName contains 9.
        expect Label_Score hidden
        tap Button_CurrentWar
        wait 1
        expect Label_Day 准备日
        expect Button_CheckResult hidden
        tap castle_own
        wait 0.6
        expect Button_Reinforce 请求增援)");
}

}  // namespace
