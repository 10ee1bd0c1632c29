#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/tools/tour.h"
#include "engine/widget/list_view.h"
#include "player/player.h"
#include "player/reward/lottery.h"
#include "support/played_game.h"
#include "ui/common/window_registry.h"

namespace {

class EarlierWindows : public testing::Test, protected PlayedGame {
protected:
    EarlierWindows() : PlayedGame({.account = PreparedAccount{.townHall = 4, .gems = gems}, .developer = true}) {
        play("log in\nwait 1");
    }

    static constexpr int gems = 9000;
};

TEST_F(EarlierWindows, ChestsAreNotPaidTwiceOnASlowLine) {
    s2c_lottery last;
    const Connection listening = player().events.connect(
        [&](const Event& event) { on<ChestsOpened>(event, [&](const auto& opened) { last = opened.reply; }); });
    tour.play.serverIsStalled = true;
    play("console open(\"lottery_ui\")\nwait 0.6\ndouble tap Button_Buy1\nwait 18");
    play("expect Button_Buy1 disabled\nexpect Button_Buy10 disabled");
    tour.play.serverIsStalled = false;
    play("wait 5\ntap 640 60\nwait 1\ntap Button_Buy10\nwait for Button_confirm");
    EXPECT_EQ(player().gem, gems - chestPrice(Chests::Ten));
    EXPECT_GE(last.goods_lst.at(last.lucky_turn - 1).color, 4) << "one of ten is rare";
    EXPECT_EQ(player().of<Lottery>().lotteryCount, 1);
    EXPECT_FALSE(isLotteryFree(player()));

    play("restart\nlog in\nconsole open(\"lottery_ui\")\nwait 0.6\nexpect Button_Buy1 购买一个\nexpect Label_28 9次");
}

TEST_F(EarlierWindows, TheLeaguesRankingGrowsInBatchesBeginsAnewWithEachAnswerAndLeadsToAVisit) {
    const auto rows = [&] {
        return dynamic_cast<ListView&>(*shownWidget(tour.client->stage, "ListView_PlayerRanking")).count();
    };
    const std::string open = "console open(\"league_ui\", 3)\nwait 1\nexpect Panel_MyPlayerRank shown";
    play(open);
    EXPECT_EQ(rows(), 10u);
    play("wheel ListView_PlayerRanking by -30\nwait 1");
    EXPECT_EQ(rows(), 21u);
    play("back\nwait 1\n" + open);
    EXPECT_EQ(rows(), 10u);

    play("double tap ListView_PlayerRanking[1]\nwait 1\ntap Button_CheckClan\nwait 1");
    EXPECT_FALSE(tour.game().g_UIMgr->isOpen("league_ui"));
    play("back\nwait 1\n" + open + "\ntap ListView_PlayerRanking[1]\nwait 1\ntap Button_VisitPlayer\nwait 5");
    EXPECT_FALSE(tour.game().g_UIMgr->isOpen("league_ui"));
    play("expect Btn_BuildShop hidden");
}

}  // namespace
