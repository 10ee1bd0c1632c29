/*
 * Tests what a game keeps on disk and what it derives from settings: user preferences, the account
 * name, the claim on clan memory, server settings, step reports and speed-up prices. The file
 * tests work in a scratch folder and often open two objects on the same files, as two running
 * games would. Clock, account, environment and report sink are passed in, so the tests control
 * them directly.
 */
#include <gtest/gtest.h>

#include <map>

#include "common/speedup_price.h"
#include "common/user_config.h"
#include "core/io/files.h"
#include "core/scratch_folder.h"
#include "net/server_settings.h"
#include "player/social/chat_log.h"
#include "player/user_steps.h"

TEST(UserConfig, FamiliesKeepTheirValuesAcrossRuns) {
    const ScratchFolder scratch;
    const auto file = scratch.path / "settings.json";
    {
        UserConfig config(file);
        EXPECT_TRUE(PlayerConfig(config).getTrophyWarn());
        EXPECT_FALSE(SystemConfig(config).getMuteBGMusic());
        EXPECT_EQ(SystemConfig(config).getBGVolume(), 1);
        PlayerConfig(config).setTrophyWarn(false);
        ClanwarConfig(config).setLatelyLogTime(1.75e9);
    }
    // The first object has been destroyed by the end of its block, so these values can only come
    // from the file.
    UserConfig config(file);
    EXPECT_FALSE(PlayerConfig(config).getTrophyWarn());
    EXPECT_EQ(ClanwarConfig(config).getLatelyLogTime(), 1.75e9);
}

// The name of the account is the only key to a village.
class AccountNameTest : public testing::Test {
protected:
    // The order of the members matters: config is bound to settings, which must be constructed
    // first.
    struct Device {
        explicit Device(const std::filesystem::path& folder) : settings(folder / "settings.json") {}
        UserConfig settings;
        PlayerConfig config{settings};
    };
    std::string file() { return readWholeFile(scratch.path / "account").value_or("(none)"); }

    // As a fixture member the folder outlives the devices that a test body creates in it.
    ScratchFolder scratch;
};

TEST_F(AccountNameTest, IsTakenOverFromTheSettingsOfOlderVersions) {
    writeWholeFile(scratch.path / "settings.json", R"({"ServerPort": 8010, "PlayerAccountName": "own"})");
    Device device(scratch.path);
    EXPECT_EQ(device.config.getAccountName(), "own");
    // The second argument is the name the caller believes to be current; here it matches the one
    // found in the settings.
    EXPECT_TRUE(device.config.setAccountName("own", "own"));
    EXPECT_EQ(file(), "own\n");
    // The name has moved to its own file and is gone from the settings, while the other key
    // survives.
    EXPECT_EQ(readWholeFile(scratch.path / "settings.json"), "{\n  \"ServerPort\": 8010\n}");
    // The comparison is exact, so a permission for group or others would fail it too.
    EXPECT_EQ(status(scratch.path / "account").permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

TEST_F(AccountNameTest, IsNeverLostToAnotherGameOrAnotherName) {
    // Both are opened before a name exists, so the second holds an outdated view once the first
    // has set one.
    Device first(scratch.path), second(scratch.path);
    EXPECT_TRUE(first.config.setAccountName("first"));
    EXPECT_FALSE(second.config.setAccountName("second")) << "both began without a name";
    EXPECT_EQ(second.config.getAccountName(), "first");
    // Naming the current account correctly allows the change. The new name goes on the first line
    // and the earlier one stays below it.
    EXPECT_TRUE(second.config.setAccountName("renamed", "first"));
    EXPECT_EQ(file(), "renamed\nfirst\n");
    EXPECT_EQ(first.config.getAccountName(), "renamed");
}

TEST_F(AccountNameTest, IsNotGuessedWhenItsFilesAreDamaged) {
    // Each round damages one file: settings that end after the brace, then an account file whose
    // first line is empty although an older name follows.
    for (const auto& [name, text] : {std::pair{"settings.json", "{"}, {"account", "\nold\n"}}) {
        writeWholeFile(scratch.path / name, text);
        Device device(scratch.path);
        ASSERT_TRUE(device.config.fault()) << name;
        EXPECT_EQ(device.config.fault()->file, scratch.path / name);
        EXPECT_EQ(device.config.fault()->line, 1);
        EXPECT_FALSE(device.config.setAccountName("new"));
        // A refused change must leave the damaged text as it was, so that it can still be repaired
        // by hand.
        EXPECT_EQ(readWholeFile(scratch.path / name), text);
        // Otherwise the next round would meet this fault as well as its own.
        std::filesystem::remove(scratch.path / name);
    }
    std::filesystem::create_directory(scratch.path / "account");  // nobody can read it, whatever his rights
    EXPECT_EQ(Device(scratch.path).config.fault()->line, 0);
}

TEST(ClanMemory, BelongsToTheGameThatHasClaimedItLast) {
    const ScratchFolder scratch;
    const Files files(scratch.path);
    Settings ann(scratch.path / "settings.json"), ben(scratch.path / "settings.json");
    claimClanMemory(files, ann, 1, 5);
    EXPECT_TRUE(holdsClanMemory(ann, 1, 5));
    claimClanMemory(files, ben, 2, 6);
    // The claim was made through the other object, so the answer cannot rest on what ann remembers
    // having written.
    EXPECT_FALSE(holdsClanMemory(ann, 1, 5)) << "her clan's chat would be read to him at his next login";
    claimClanMemory(files, ann, 1, 5);
    EXPECT_TRUE(holdsClanMemory(ann, 1, 5)) << "though her game has changed nothing since it claimed them first";
}

TEST(ServerSettings, ReachGameAndServerAlike) {
    const ScratchFolder scratch;
    const auto file = scratch.path / "settings.json";
    std::map<std::string, std::string> variables;
    // The lookup happens at each call, so filling the map later changes the environment without
    // touching that of the process.
    const auto environment = [&](const char* name) {
        return variables.contains(name) ? std::optional(variables[name]) : std::nullopt;
    };
    // A port may be a number or a string of digits. A stray letter, as in 801l, or a value above
    // 65535, as in 80110, falls back to 8010.
    const std::vector<std::pair<std::string, int>> ports{{"{}", 8010},
                                                         {R"({"ServerPort": 8011})", 8011},
                                                         {R"({"ServerPort": "8011"})", 8011},
                                                         {R"({"ServerPort": "801l"})", 8010},
                                                         {R"({"ServerPort": 80110})", 8010}};
    for (const auto& [text, port] : ports) {
        writeWholeFile(file, text);
        EXPECT_EQ(serverPort(environment, Settings(file)), port) << text;
    }
    writeWholeFile(file, R"({"DesktopSign": 1234, "ServerPort": 8011})");
    EXPECT_EQ(desktopSign(environment, Settings(file)), "1234");
    // The environment wins over the file, which still says 8011 and 1234.
    variables = {{"KPNX_SERVER_PORT", "8012"}, {"KPNX_DESKTOP_SIGN", "5678"}};
    EXPECT_EQ(serverPort(environment, Settings(file)), 8012);
    EXPECT_EQ(desktopSign(environment, Settings(file)), "5678");
}

TEST(UserSteps, AreReportedWhenManyOrUrgentAndWaitForTheAccount) {
    ManualClock clock(1000);
    std::optional<UserSteps::Account> account;
    std::vector<std::string> reports;
    UserSteps steps(clock, [&] { return account; }, [&](std::string text) { reports.push_back(std::move(text)); });

    // Without an account the step is kept, not dropped.
    steps.pushUserStep(EnumUserStep::ServerError, "13");
    EXPECT_TRUE(reports.empty());
    account = {52, "abc"};
    // With the error before them these make 30 waiting steps, which are still held; the next push
    // sends all 31 in one report.
    for (int i = 0; i < 29; ++i) steps.pushUserStep(EnumUserStep::Sent, "role_info");
    EXPECT_TRUE(reports.empty());
    steps.pushUserStep(EnumUserStep::Entered);
    ASSERT_EQ(reports.size(), 1u);
    // The error was pushed before the account was known, yet it carries 52,abc: the account is
    // filled in when reporting. Steps go oldest first, and a step without detail ends in nil.
    EXPECT_TRUE(reports[0].starts_with("52,abc,3,1000,13|52,abc,2,1000,role_info|")) << reports[0];
    EXPECT_TRUE(reports[0].ends_with("52,abc,1,1000,nil|")) << reports[0];

    steps.pushUserStep(EnumUserStep::Foreground);
    EXPECT_EQ(reports.size(), 1u);
    // Going to the background sends at once, taking along the step that was waiting.
    steps.pushUserStep(EnumUserStep::Background);
    EXPECT_EQ(reports.back(), "52,abc,9,1000,nil|52,abc,4,1000,nil|");
}

TEST(SpeedupPrice, FollowsLevelAndActivity) {
    // The third figure of an entry is the price it sets: 5 for the barracks and 2 for the gold
    // mine in the checks below.
    const OpenActivities none, cheap{{200, {0, 0, 5}}, {203, {0, 0, 2}}};
    // The prices fit level minus one, held at 10 from level 11 on, with levels up to 4 free. The
    // water collector keeps them even while the activities run.
    for (auto [level, price] : std::vector<std::pair<int, int>>{{4, 0}, {5, 4}, {11, 10}, {12, 10}}) {
        EXPECT_EQ(get_zy_speedup_dem(level, GOLD_MINE, none), price);
        EXPECT_EQ(get_zy_speedup_dem(level, WATER_COLLECTOR, cheap), price);
    }
    // An activity does not put a price on a level that is free.
    EXPECT_EQ(get_zy_speedup_dem(3, GOLD_MINE, cheap), 0);
    EXPECT_EQ(get_zy_speedup_dem(8, GOLD_MINE, cheap), 2);
    EXPECT_EQ(get_zy_speedup_dem(3, OIL_DRILL, none), 15);
    EXPECT_EQ(get_by_speedup_dem(BARRACK, none), 10);
    EXPECT_EQ(get_by_speedup_dem(BARRACK, cheap), 5);
    EXPECT_EQ(get_by_speedup_dem(DARK_BARRACKS, cheap), 10);
}
