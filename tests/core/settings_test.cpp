#include "core/settings.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <thread>
#include <vector>

#include "core/io/whole_file.h"
#include "core/log.h"
#include "core/scratch_folder.h"

class SettingsTest : public testing::Test {
protected:
    ScratchFolder scratch;
    std::filesystem::path file = scratch.path / "settings.json";
};

TEST_F(SettingsTest, OutliveTheRun) {
    {
        Settings settings(file);
        EXPECT_TRUE(settings.getBool("PlayerTrophyWarn", true));
        settings.setBool("PlayerTrophyWarn", false);
        settings.setInteger("SystemTraining", 2);
        settings.setDouble("SystemBGVolume", 1);
        settings.setDouble("ClanwarLatelyLogTime", 1'750'000'000.5);
        settings.setString("chatmemory1", "你好\n\"%s\"\xff");
    }
    const Settings settings(file);
    EXPECT_FALSE(settings.getBool("PlayerTrophyWarn", true));
    EXPECT_EQ(settings.getInteger("SystemTraining", 1), 2);
    EXPECT_EQ(settings.getDouble("SystemBGVolume"), 1);
    EXPECT_EQ(settings.getDouble("ClanwarLatelyLogTime"), 1'750'000'000.5);
    EXPECT_EQ(settings.getString("chatmemory1"), "你好\n\"%s\"\uFFFD");
    EXPECT_EQ(settings.getString("SystemTraining"), "2") << "who writes a port by hand may write a number";
    EXPECT_EQ(settings.getString("PlayerTrophyWarn", "another type"), "another type");
}

TEST_F(SettingsTest, ADamagedFileIsNamedByLineAndStaysAsItIs) {
    const std::vector<std::pair<std::string, int>> cases{
        {"{\n\"SystemTraining\": 2,\n\"Play", 3}, {"{\n\"a\": 1\n\"b\": 2\n}", 3},
        {"{\n\"a\": 1,\n\n\"b\": null}", 4},      {"[1, 2]", 1},
        {"{\"ServerPort\": 1e999}", 1},           {"", 1}};
    for (const auto& [damaged, line] : cases) {
        writeWholeFile(file, damaged);
        const LogCapture log;
        Settings settings(file);
        ASSERT_TRUE(settings.fault()) << damaged;
        EXPECT_EQ(settings.fault()->line, line) << damaged;
        settings.setInteger("SystemTraining", 3);
        EXPECT_EQ(settings.getInteger("SystemTraining"), 3);
        EXPECT_EQ(readWholeFile(file), damaged);

        writeWholeFile(file, R"({"SystemTraining": 2, "ServerPort": 8011})");
        settings.flush();
        settings.load();
        EXPECT_FALSE(settings.fault());
        EXPECT_EQ(Settings(file).getInteger("SystemTraining"), 3) << "the change has waited";
        EXPECT_EQ(settings.getString("ServerPort"), "8011");
    }
}

TEST_F(SettingsTest, GamesSideBySideKeepEachOthersChanges) {
    Settings first(file), second(file);
    first.setString("one", "first");
    second.setInteger("other", 2);
    first.setBool("third", true);
    second.remove("third");
    EXPECT_EQ(readWholeFile(file), "{\n  \"one\": \"first\",\n  \"other\": 2\n}");

    std::vector<std::thread> games;
    for (int game = 0; game < 4; ++game)
        games.emplace_back([&, game] {
            Settings settings(file);
            for (int change = 0; change < 20; ++change) settings.setInteger(fmt::format("{} {}", game, change), change);
        });
    for (std::thread& game : games) game.join();
    first.load();
    for (int game = 0; game < 4; ++game)
        for (int change = 0; change < 20; ++change)
            EXPECT_EQ(first.getInteger(fmt::format("{} {}", game, change), -1), change);
    for (const auto& entry : std::filesystem::directory_iterator(scratch.path)) EXPECT_EQ(entry.path(), file);
}
