#include "core/settings.h"

#include <gtest/gtest.h>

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
    EXPECT_EQ(settings.getString("SystemTraining", "another type"), "another type");
}

TEST_F(SettingsTest, DamagedFileMeansDefaultsAndACopy) {
    for (const std::string damaged : {"{\"SystemTraining\": 2, \"Play", "[1, 2]", "{\"a\": {}}"}) {
        writeWholeFile(file, damaged);
        const LogCapture log;
        Settings settings(file);
        EXPECT_EQ(settings.getInteger("SystemTraining", 1), 1);
        EXPECT_EQ(log.lines().size(), 1u);
        settings.setInteger("SystemTraining", 3);
        EXPECT_EQ(readWholeFile(scratch.path / "settings.json.damaged"), damaged);
        EXPECT_EQ(Settings(file).getInteger("SystemTraining"), 3);
    }
}
