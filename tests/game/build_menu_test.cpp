#include "ui/hud/build_menu_rules.h"

#include <gmock/gmock.h>

#include "net/net_mgr.h"
#include "net/requests.h"
#include "player/player.h"
#include "support/design_tables.h"

using testing::ElementsAre;
using testing::IsEmpty;

class BuildMenuRules : public testing::Test {
protected:
    static void SetUpTestSuite() { loadDesignTables(); }

    BuildRecord& stands(BuildRecord record) {
        record.serverId = static_cast<int>(player.buildModel.buildList.size()) + 1;
        return player.buildModel.buildList[record.serverId] = record;
    }
    std::vector<int> offered(const BuildRecord& record) { return numbers(get_choose_build_btn(player, record)); }
    static std::vector<int> numbers(const MenuButtons& buttons) {
        std::vector<int> actions;
        for (const MenuButton& button : buttons) actions.push_back(static_cast<int>(button.action));
        return actions;
    }
    MenuButton button(const BuildRecord& record, BuildAction action) {
        for (const MenuButton& each : get_choose_build_btn(player, record))
            if (each.action == action) return each;
        ADD_FAILURE() << "not offered: " << static_cast<int>(action);
        return {};
    }

    ManualClock clock;
    NetMgr net;
    Timers timers;
    Requests requests{net, timers};
    Player player{clock, requests};
};

TEST_F(BuildMenuRules, OfferWhatTheStateOfABuildingAllows) {
    constexpr int bush = 923;
    struct Case {
        const char* what;
        BuildRecord record;
        std::vector<int> actions;
    };
    for (const auto& [what, record, actions] : std::vector<Case>{
             {"barracks", {.bId = BARRACK, .lev = 3}, {1, 2, 3, 4, 9}},
             {"barracks being upgraded", {.bId = BARRACK, .lev = 3, .upgradeTime = 60}, {1, 11, 12}},
             {"barracks being built", {.bId = BARRACK, .lev = 0, .upgradeTime = 60}, {11, 12}},
             {"hero hall being upgraded", {.bId = HERO_HALL, .lev = 1, .upgradeTime = 60}, {1, 31, 35, 11, 12}},
             {"ruined castle", {.bId = CLAN_CASTLE, .lev = 1, .state = brokenBit}, {1, 30}},
             {"castle without a clan", {.bId = CLAN_CASTLE, .lev = 1}, {1, 4, 5, 7}},
             {"young mine", {.bId = GOLD_MINE, .lev = 4}, {1, 4, 5}},
             {"mine", {.bId = GOLD_MINE, .lev = 5}, {1, 2, 3, 4, 5}},
             {"wall of gold only", {.bId = WALL, .lev = 5}, {1, 10, 29}},
             {"wall of gold or water", {.bId = WALL, .lev = 7}, {1, 10, 29, 25}},
             {"finest wall", {.bId = WALL, .lev = 11}, {1, 10}},
             {"sprung trap", {.bId = BOMB, .lev = 1, .state = brokenBit}, {1, 4, 17, 18}},
             {"trap", {.bId = BOMB, .lev = 1}, {1, 4, 18}},
             {"obstacle", {.bId = bush, .lev = 1}, {6}},
             {"obstacle being removed", {.bId = bush, .lev = 1, .removeTime = 5}, {14}},
             {"builder hut", {.bId = BUILDER_HUT, .lev = 1}, {1}},
         })
        EXPECT_EQ(offered(record), actions) << what;
}

TEST_F(BuildMenuRules, ABoostShowsItsTimeAndLeavesTheOthersToBoost) {
    BuildRecord& boosted = stands({.bId = BARRACK, .lev = 3});
    BuildRecord& sister = stands({.bId = BARRACK, .lev = 3});
    const int both = button(sister, BuildAction::BoostAll).price->amount;
    player.accelerateTimerList[boosted.serverId] = {.serverId = boosted.serverId, .lastTime = 125};
    EXPECT_THAT(offered(boosted), ElementsAre(1, 15, 4, 9));
    EXPECT_EQ(button(boosted, BuildAction::BoostLeft).figure, "2分5秒");
    EXPECT_EQ(button(sister, BuildAction::BoostAll).price->amount * 2, both);
}

TEST_F(BuildMenuRules, ButtonsSayWhatIsLackingAndWhyNothingWouldHappen) {
    BuildRecord& mine = stands({.bId = GOLD_MINE, .lev = 1});
    EXPECT_TRUE(button(mine, BuildAction::Upgrade).lacking);
    player.water = 900;
    EXPECT_FALSE(button(mine, BuildAction::Upgrade).lacking);
    EXPECT_TRUE(button(mine, BuildAction::Collect).idle);
    mine.gold = 12;
    EXPECT_EQ(button(mine, BuildAction::Collect).figure, "12");

    BuildRecord& trap = stands({.bId = BOMB, .lev = 1});
    EXPECT_TRUE(button(trap, BuildAction::RearmAll).idle);
    trap.state = brokenBit;
    EXPECT_GT(button(trap, BuildAction::RearmAll).price->amount, 0);

    BuildRecord& castle = stands({.bId = CLAN_CASTLE, .lev = 1});
    player.clanData.emplace();
    player.requestCDTime = 60;
    EXPECT_EQ(button(castle, BuildAction::RequestTroops).figure, "1分0秒");
    EXPECT_TRUE(button(castle, BuildAction::RequestTroops).coolsDown);
    player.clanTroopList[101] = {.type = 1, .num = 100, .level = 1};
    EXPECT_EQ(button(castle, BuildAction::RequestTroops).hint, "要塞已满");
}

TEST_F(BuildMenuRules, ARowOfWallsRisesTogetherOrNotAtAll) {
    stands({.bId = TOWN_HALL, .lev = 10});
    const int stone = stands({.bId = WALL, .lev = 6}).serverId, finest = stands({.bId = WALL, .lev = 11}).serverId;
    const int wood = stands({.bId = WALL, .lev = 1}).serverId;
    stands({.bId = GOLD_STORAGE, .lev = 11});
    stands({.bId = WATER_STORAGE, .lev = 11});
    const auto row = [&](std::vector<int> walls) { return numbers(get_line_wall_btn(player, walls)); };
    EXPECT_THAT(row({stone, finest}), ElementsAre(26, 27, 28));
    EXPECT_THAT(row({stone, wood}), ElementsAre(26, 27)) << "wood can't be paid in water";
    EXPECT_THAT(row({finest}), ElementsAre(26));
    player.buildModel.buildList[1].lev = 1;
    EXPECT_THAT(row({stone, wood}), ElementsAre(26)) << "one needs a higher town hall";
    EXPECT_THAT(numbers(get_line_wall_btn(player, std::array{stone}, true)), ElementsAre(101, 26));
}

TEST_F(BuildMenuRules, EditorAndVisitorsHaveTheirOwn) {
    const BuildRecord wall{.bId = WALL, .lev = 1}, hall{.bId = TOWN_HALL, .lev = 1}, bush{.bId = 923, .lev = 1};
    EXPECT_THAT(numbers(get_edit_choose_btn(player, &wall)), ElementsAre(101, 10));
    EXPECT_THAT(numbers(get_edit_choose_btn(player, &bush)), ElementsAre(6));
    EXPECT_THAT(numbers(get_edit_choose_btn(player, nullptr)), ElementsAre(102));
    EXPECT_THAT(numbers(get_watch_build_btn(hall)), ElementsAre(1));
    EXPECT_THAT(get_watch_build_btn(bush), IsEmpty());
}
