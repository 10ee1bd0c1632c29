#include <fmt/format.h>
#include <gtest/gtest.h>

#include "devtools/tours/game_tour.h"
#include "engine/tools/tour.h"
#include "engine/widget/list_view.h"
#include "player/player.h"
#include "player/reward/lottery.h"
#include "ui/common/window_registry.h"

namespace {

class EarlierWindows : public testing::Test {
protected:
    EarlierWindows() { run("log in\nwait 1"); }

    void run(const std::string& steps) {
        const TourResult result = tour.run(steps);
        if (!result) throw std::runtime_error(fmt::format("line {} of \"{}\": {}", result.line, steps, result.reason));
    }
    Player& player() { return *tour.game().MyPlayer; }

    static constexpr int gems = 9000;
    GameTour tour{{.account = PreparedAccount{.townHall = 4, .gems = gems}, .developer = true}};
};

TEST_F(EarlierWindows, ChestsAreNotPaidTwiceOnASlowLine) {
    tour.play.serverIsStalled = true;
    run("console open(\"lottery_ui\")\nwait 0.6\ndouble tap Button_Buy1\nwait 18");
    run("expect Button_Buy1 disabled\nexpect Button_Buy10 disabled");
    tour.play.serverIsStalled = false;
    run("wait 5\ntap 640 60\nwait 1\ntap Button_Buy10\nwait for Button_confirm");
    EXPECT_EQ(player().gem, gems - chestPrice(Chests::Ten));
    EXPECT_EQ(player().lotteryCount, 1);
    EXPECT_FALSE(isLotteryFree(player()));

    run("restart\nlog in\nconsole open(\"lottery_ui\")\nwait 0.6\nexpect Button_Buy1 购买一个\nexpect Label_28 9次");
}

TEST_F(EarlierWindows, TheLeaguesRankingGrowsInBatchesBeginsAnewWithEachAnswerAndLeadsToAVisit) {
    const auto rows = [&] {
        return dynamic_cast<ListView&>(*shownWidget(tour.client->stage, "ListView_PlayerRanking")).count();
    };
    const std::string open = "console open(\"league_ui\", 3)\nwait 1\nexpect Panel_MyPlayerRank shown";
    run(open);
    EXPECT_EQ(rows(), 10u);
    run("wheel ListView_PlayerRanking by -30\nwait 1");
    EXPECT_EQ(rows(), 21u);
    run("back\nwait 1\n" + open);
    EXPECT_EQ(rows(), 10u);

    run("double tap ListView_PlayerRanking[1]\nwait 1\ntap Button_CheckClan\nwait 1");
    EXPECT_FALSE(tour.game().g_UIMgr->isOpen("league_ui"));
    run("back\nwait 1\n" + open + "\ntap ListView_PlayerRanking[1]\nwait 1\ntap Button_VisitPlayer\nwait 5");
    EXPECT_FALSE(tour.game().g_UIMgr->isOpen("league_ui"));
    run("expect Btn_BuildShop hidden");
}

}  // namespace
