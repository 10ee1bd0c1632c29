/*
 * Checks grown villages against the design tables, then runs tour scripts that log in, change
 * devices, restart, let a day pass and use the console. failureOf runs a script and returns the
 * reason why a step failed, where an empty text means that all steps went through. Checks that
 * build on a script therefore assert an empty reason first, and steps that have to fail are
 * recognised by a part of their reason.
 */
#include <gmock/gmock.h>

#include "core/log.h"
#include "devtools/tours/game_tour.h"
#include "player/army/spells.h"
#include "player/building/building_rules.h"
#include "player/building/grown_village.h"
#include "player/player.h"
#include "support/design_tables.h"

using testing::HasSubstr;

TEST(GrownVillage, HasAllThatItsTownHallAllows) {
    loadDesignTables();
    for (int level = 1; level <= 10; ++level) {
        Village village;
        growVillage(village, level);
        const Build_Model& model = village.buildModel;
        EXPECT_EQ(model.townHallLevel(), level);
        for (const auto& limit : g_CSVConfig.buildlimit)
            EXPECT_EQ(getBuildCountAndMax(model, limit.id).count, limit.at(level)) << limit.id << " at " << level;
        // Each building is already in the list that it is checked against, so its own id goes
        // along with its place.
        for (const auto& [id, record] : model.buildList)
            EXPECT_TRUE(fits(model.buildList, *record.configData(), record.pos, id)) << record.bId << " at " << level;
    }
}

class GameTourTest : public testing::Test {
protected:
    std::string failureOf(std::string_view steps) { return tour.run(steps).reason; }
    const Player& player() const { return *tour.game().MyPlayer; }

    LogCapture log;
    GameTour tour;
};

TEST_F(GameTourTest, TwoDevicesPlayTheirOwnAccountsAndFindThemAfterARestart) {
    ASSERT_EQ(failureOf("log in town hall 5 with army spells heroes gems 77 name 阿青\ndevice 2\nlog in"), "");
    // player() follows the current device. This is the second one, whose account got no
    // preparation and so starts at level 1.
    EXPECT_EQ(player().buildModel.townHallLevel(), 1);
    ASSERT_EQ(failureOf("device 1\nrestart\nlog in\nwait 1\ntap building:laboratory\nwait for action:research"), "");
    EXPECT_EQ(player().name, "阿青");
    EXPECT_EQ(player().gem, 77);
    EXPECT_EQ(getCurTroopCapacity(player()), getTotalTroopCapacity(player()));
    EXPECT_GT(getCurCapacity(player().spellFactory), 0);
    EXPECT_GT(player().heroes.size(), 3u);

    const std::int64_t before = player().serverTick;
    ASSERT_EQ(failureOf("wait 86400\ndevice 2\ntap Btn_BuildShop\nwait for btnShop1"), "");
    // The earlier tick was read on device 1 and this one on device 2. Both follow the server's
    // time, so they differ by the day that passed, give or take 3 seconds.
    EXPECT_NEAR(static_cast<double>(player().serverTick - before), 86400, 3);
}

TEST_F(GameTourTest, ScriptsCommandTheServerAndChangeScenes) {
    ASSERT_EQ(failureOf("log in gems 5\nconsole gm(\"pay 6\")\nwait 1"), "");
    // The account began with 5 gems, so the payment of 6 has brought 60.
    EXPECT_EQ(player().gem, 65);
    EXPECT_EQ(failureOf("console scene(\"village\")\nwait until Btn_BuildShop is gone\nwait for Btn_BuildShop"), "");
}

TEST_F(GameTourTest, ErrorsOfScriptsAndOfTheGameFailTheirStep) {
    ASSERT_EQ(failureOf("log in"), "");
    for (const auto& [step, reason] : {std::pair{"console open(\"nothing\")", "没有这个窗口"},
                                       {"console open(\"role_ui\", 2)", "有1个示例"},
                                       {"console open(\"debug_ui\")", "没有这个窗口"},  // players have no console
                                       {"console scene(\"battle\")", "没有这个场景"},
                                       {"console gm(", "near"}})
        EXPECT_THAT(failureOf(step), HasSubstr(reason));

    // The timer fires one second into a wait of two, outside any console command. Its exception
    // must still become the reason why the step fails.
    const Connection broken = tour.game().timers.after(1, [] { throw std::runtime_error("a broken window"); });
    EXPECT_THAT(failureOf("wait 2"), HasSubstr("a broken window"));
}
