/*
 * Plays short scripts of taps, waits and expectations on the hero windows, then reads the heroes
 * and items held by the client and by the server. The fixture logs in with a prepared account that
 * has goods but no coins, so a test either buys coins on the way or calls giveCoins() first.
 * Stalling the server lets a test act before an answer arrives; the double taps run against one
 * that answers at once.
 */
#include <gmock/gmock.h>

#include "hero/hero_growth.h"
#include "hero/hero_store.h"
#include "hero/items.h"
#include "player/player.h"
#include "server/reward/grants.h"
#include "support/played_game.h"
#include "ui/common/window_registry.h"
#include "ui/hero/pages.h"

// The hero windows against a server that may be slow. Their plain use is played by heroes.tour.
class HeroWindows : public testing::Test, protected PlayedGame {
protected:
    HeroWindows() : PlayedGame({.account = PreparedAccount{.townHall = 9, .gems = 5000, .then = furnish}}) {
        play("log in\nwait 2");
    }

    // Static, because it is handed to the base class before this object exists.
    static void furnish(server::Account& account) {
        account.village.heroes[first].potentials = {.total = 200};
        joinHero(account.village, 51);
        grant(account, std::vector<p_goods>{{10150, 99}, {10151, 99}, {10201, 99}, {10050, 99}, {10080, 9}});
        grant(account, std::vector<p_goods>{{4012, 1}, {4011, 1}, {10301, 99}});
        // Spends all coins, so that the first step with a price leads to the question whether to
        // buy some.
        costResourse(account.village, {WATER, held(account.village, WATER)});
    }
    // Opens the page directly rather than by tapping through to it, then gives it half a second.
    void open(Opening page) {
        tour.game().g_UIMgr->openPage(page);
        play("wait 0.5");
    }
    void giveCoins() { play("console gm(\"give 2 50000\")\nwait 0.2"); }
    // The server's side of the village; player() is the client's.
    Village& served() { return tour.play.accountOf(tour.play.client).village; }

    static constexpr std::int64_t first = 1, second = 2;
};

TEST_F(HeroWindows, APurchaseGoesOnOnlyWithThePressThatStartedIt) {
    // Follows a tap that lacks coins: waits for the question, confirms it and lets the purchase
    // arrive.
    const std::string buy = "\nwait 0.4\nexpect Label_PromptText contains 金币吗?\ntap Button_Confirm\nwait 0.5";
    open(ui_HeroDevelop.with({first, EPT_StarUp}));
    play("tap Panel_Cost1" + buy);
    EXPECT_EQ(served().heroes[first].grade, 0) << "a tap on a price only buys";
    EXPECT_EQ(held(player(), WATER), 800);

    open(ui_HeroDevelop.with({first, EPT_Evolution}));
    // The purchase is confirmed while the server is silent, and another hero's window opens before
    // the answer. The coins must arrive, but neither hero may evolve: both keep colour 1, which
    // makes the sum of 2.
    tour.play.serverIsStalled = true;
    play("tap Button_Control1" + buy);
    open(ui_HeroDevelop.with({second, EPT_Evolution}));
    tour.play.serverIsStalled = false;
    play("wait 0.5");
    EXPECT_EQ(held(player(), WATER), 4000);
    EXPECT_EQ(served().heroes[first].color + served().heroes[second].color, 2) << "another hero is shown by now";

    play("tap Button_Control1\nwait 1.5");
    open(ui_HeroDevelop.with({first, EPT_Evolution}));
    // The second hero's evolution left too few coins, so this press buys again. Its window is
    // still open when the coins come, so the evolution follows without another press.
    play("tap Button_Control1" + buy);
    EXPECT_EQ(player().heroes[first].color, 2);
    EXPECT_EQ(player().heroes[second].color, 2);
}

TEST_F(HeroWindows, ASecondTapBeforeTheAnswerPaysNothing) {
    giveCoins();
    const auto tapTwice = [&](const std::string& button) {
        // Stalled through both taps, so the second is sure to come before any answer.
        tour.play.serverIsStalled = true;
        play("tap " + button + "\nwait 0.5\ntap " + button);
        tour.play.serverIsStalled = false;
        play("wait 0.5");
    };
    open(ui_HeroDevelop.with({first, EPT_StarUp}));
    tapTwice("Button_Control1");
    // One of the 99 granted is spent; a second payment would leave 97.
    EXPECT_EQ(GetItemNum(served().items, 10050), 98);

    open(ui_Equip.with(EquipMode::Strengthen));
    play("tap ScrollView_HeroList[1]/Panel_Equip1");
    tapTwice("Button_Upgrade");
    EXPECT_EQ(GetItemNum(served().items, 10301), 98);
}

TEST_F(HeroWindows, ADoubleTapActsOnceThoughTheAnswerComesBetweenItsHalves) {
    giveCoins();
    open(ui_HeroDevelop.with({first, EPT_AptitudeDis}));
    // Read before the tap. The last of the prices is the item whose count is checked below.
    const Price potion = developPrices(player().heroes[first], EDT_AptitudeRnd)->back();
    play("double tap Button_Control1\nwait 0.5");
    EXPECT_EQ(GetItemNum(served().items, potion.id), 9 - potion.amount) << "a paid proposal went by unseen";

    open(ui_Equip.with(EquipMode::Strengthen));
    play("tap ScrollView_HeroList[1]/Panel_Equip1\ndouble tap Button_Upgrade\nwait 0.5");
    EXPECT_EQ(GetItemNum(served().items, 10301), 98);

    open(ui_HeroOperate.with({}));
    play("tap ListView_HeroList[2]\ndouble tap Button_Garrison\nwait 0.5");
    // The same button sends a guard to rest once he is posted, so a second half that counted would
    // take him out again and leave 0 here.
    EXPECT_NE(served().heroes[second].build_idx, 0);
}

TEST_F(HeroWindows, AProposalStaysUntilItIsAcceptedOrGivenUp) {
    giveCoins();
    open(ui_HeroDevelop.with({first, EPT_AptitudeDis}));
    play("tap Button_Control1\nwait 0.3\nconsole gm(\"give 4021\")\nwait 0.3");  // the armour changes the hero's record
    // Going back asks first, and confirming gives the proposal up: it is gone and no points are
    // assigned.
    play("expect Button_Control2 enabled\nback\nwait 0.4\ntap Button_Confirm\nwait 1.1");
    EXPECT_FALSE(player().heroes[first].proposal);
    EXPECT_EQ(player().heroes[first].potentials.assigned(), 0);

    play("tap Button_Aptitude_Dis\nwait 1.1\nexpect Button_Control2 disabled\ntap Button_Control1\nwait 0.3");
    // Throws if there is no proposal, which fails the test at this place.
    const Potentials proposed = player().heroes[first].proposal.value();
    play("tap Button_Control2\nwait 0.4\ntap Button_Confirm\nwait 0.3");
    EXPECT_EQ(player().heroes[first].potentials, proposed);
    EXPECT_EQ(served().heroes[first].potentials, proposed);
}

TEST_F(HeroWindows, AHeroAtTheTopIsToldSo) {
    // Changes only the client's record, which is what the windows show.
    player().heroes[first] = {.id = first, .type_id = 80, .color = 4, .grade = 7, .potentials = {.total = 300}};
    for (const auto& [panel, words] :
         {std::pair{EPT_Evolution, "最高品级"}, {EPT_StarUp, "最高星级"}, {EPT_AptitudeAdd, "最高资质"}}) {
        open(ui_HeroDevelop.with({first, panel}));
        // With no price shown, the button must bring a plain message. A hidden cancel button tells
        // it from a question.
        play("expect Panel_Cost1 hidden\ntap Button_Control1\nwait 0.4\nexpect Button_Cancel hidden");
        play(std::string("expect Label_PromptText contains ") + words + "\ntap Button_Confirm");
    }
    open(ui_HeroOperate.with({}));
    play("tap ListView_HeroList[1]\nexpect Label_bar4_desc 23");
}

TEST_F(HeroWindows, TheListUnlocksANewHeroAndShowsThoseWhoAreMissing) {
    // Set on the client, to make the second hero wait for activation. The third in the list isn't
    // owned, so its entry tells what is required and can't be developed.
    player().heroes[second].isNew = true;
    open(ui_HeroDevelop.with({}));
    play(R"(expect Label_UnSet shown
            expect ListView_HeroList[2]/state 点击激活
            tap ListView_HeroList[2]
            expect Button_Evolution disabled
            wait 0.3
            expect Label_Name 燕飞羽
            expect ListView_HeroList[2]/Image_lock hidden
            tap ListView_HeroList[3]
            expect Label_Name 赵铁嗓
            expect label_require contains 灰狼大寨
            expect Button_Evolution disabled)");
    EXPECT_EQ(GetCanActiveHeroCount(player().heroes), 0);
}

TEST_F(HeroWindows, TwoGuardsChangeHalls) {
    const auto halls = getHeroBuildIdAndHero(player());
    // The two ends of the list are compared below, so they have to be different halls.
    ASSERT_GE(halls.size(), 2u);
    open(ui_HeroOperate.with({}));
    play(R"(tap ListView_HeroList[1]
            tap Button_Garrison
            wait 0.4
            tap Button_Forward
            expect Label_UnSet shown
            tap ListView_HeroList[2]
            tap Button_Garrison
            wait 0.4
            tap ListView_HeroList[1]
            expect Button_Garrison 交换
            tap Button_Garrison
            wait 0.2
            expect Button_Garrison 休息
            tap Button_Next
            expect Label_Name 燕飞羽)");
    // The first hero was posted to the first hall and the second to the last. The swap leaves each
    // in the other's.
    EXPECT_EQ(served().heroes[first].build_idx, halls.rbegin()->first);
    EXPECT_EQ(served().heroes[second].build_idx, halls.begin()->first);
}
