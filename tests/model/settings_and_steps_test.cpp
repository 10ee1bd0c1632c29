#include <gtest/gtest.h>

#include "common/speedup_price.h"
#include "common/user_config.h"
#include "core/scratch_folder.h"
#include "player/user_steps.h"

TEST(UserConfig, FamiliesKeepTheirValuesAcrossRuns) {
    const ScratchFolder scratch;
    const auto file = scratch.path / "settings.json";
    {
        UserConfig config(file);
        EXPECT_EQ(PlayerConfig(config).getAccountName(), "");
        EXPECT_TRUE(PlayerConfig(config).getTrophyWarn());
        EXPECT_FALSE(SystemConfig(config).getMuteBGMusic());
        EXPECT_EQ(SystemConfig(config).getBGVolume(), 1);
        PlayerConfig(config).setTrophyWarn(false);
        PlayerConfig(config).setAccountName("guest_7");
        ClanwarConfig(config).setLatelyLogTime(1.75e9);
    }
    UserConfig config(file);
    EXPECT_FALSE(PlayerConfig(config).getTrophyWarn());
    EXPECT_EQ(PlayerConfig(config).getAccountName(), "guest_7");
    EXPECT_EQ(ClanwarConfig(config).getLatelyLogTime(), 1.75e9);
}

TEST(UserSteps, AreReportedWhenManyOrUrgentAndWaitForTheAccount) {
    ManualClock clock(1000);
    std::optional<UserSteps::Account> account;
    std::vector<std::string> reports;
    UserSteps steps(
        clock, [&] { return account; }, [&](std::string text) { reports.push_back(std::move(text)); });

    steps.pushUserStep(EnumUserStep::ServerError, "13");
    EXPECT_TRUE(reports.empty());
    account = {52, "abc"};
    for (int i = 0; i < 29; ++i) steps.pushUserStep(EnumUserStep::Sent, "role_info");
    EXPECT_TRUE(reports.empty());
    steps.pushUserStep(EnumUserStep::Entered);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_TRUE(reports[0].starts_with("52,abc,3,1000,13|52,abc,2,1000,role_info|")) << reports[0];
    EXPECT_TRUE(reports[0].ends_with("52,abc,1,1000,nil|")) << reports[0];

    steps.pushUserStep(EnumUserStep::Foreground);
    EXPECT_EQ(reports.size(), 1u);
    steps.pushUserStep(EnumUserStep::Background);
    EXPECT_EQ(reports.back(), "52,abc,9,1000,nil|52,abc,4,1000,nil|");
}

TEST(SpeedupPrice, FollowsLevelAndActivity) {
    const OpenActivities none, cheap{{200, {0, 0, 5}}, {203, {0, 0, 2}}};
    for (auto [level, price] : std::vector<std::pair<int, int>>{{4, 0}, {5, 4}, {11, 10}, {12, 10}}) {
        EXPECT_EQ(get_zy_speedup_dem(level, GOLD_MINE, none), price);
        EXPECT_EQ(get_zy_speedup_dem(level, WATER_COLLECTOR, cheap), price);
    }
    EXPECT_EQ(get_zy_speedup_dem(3, GOLD_MINE, cheap), 0);
    EXPECT_EQ(get_zy_speedup_dem(8, GOLD_MINE, cheap), 2);
    EXPECT_EQ(get_zy_speedup_dem(3, OIL_DRILL, none), 15);
    EXPECT_EQ(get_by_speedup_dem(BARRACK, none), 10);
    EXPECT_EQ(get_by_speedup_dem(BARRACK, cheap), 5);
    EXPECT_EQ(get_by_speedup_dem(DARK_BARRACKS, cheap), 10);
}
