#include "core/io/files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <iterator>

#include "core/io/whole_file.h"
#include "core/log.h"
#include "core/scratch_folder.h"

class FilesTest : public testing::Test {
protected:
    ScratchFolder scratch;
    Files files{scratch.path / "saved", {scratch.path / "game", scratch.path / "art"}};

    void ship(const std::string& name) { writeWholeFile(scratch.path / name, name); }
};

TEST_F(FilesTest, FindsAFileByAllItsNames) {
    ship("game/res/sound/click.ogg");
    ship("art/res/ui/newui/head.png");
    for (const auto* name : {"res/sound/click.ogg", "sound/click.ogg"})
        EXPECT_EQ(files.read(name), "game/res/sound/click.ogg") << name;
    for (const auto* name : {"res/ui/newui/head.png", "ui/newui/head.png", "head.png"})
        EXPECT_EQ(files.read(name), "art/res/ui/newui/head.png") << name;
    EXPECT_FALSE(files.exists("res/sound"));
}

TEST_F(FilesTest, WhatWasDownloadedHidesWhatWasShipped) {
    ship("game/res/data/build.csv");
    ASSERT_TRUE(files.writeWhole("res/data/build.csv", "newer"));
    EXPECT_EQ(files.read("res/data/build.csv"), "newer");
    files.remove("res/data/build.csv");
    files.remove("res/data/build.csv");
    EXPECT_EQ(files.read("res/data/build.csv"), "game/res/data/build.csv");
}

TEST_F(FilesTest, NamesFromOutsideStayInTheFolders) {
    ship("secret");
    const auto absolute = (scratch.path / "secret").string();
    for (const std::string& name :
         {std::string("../secret"), std::string("res/../../secret"), absolute, std::string()}) {
        EXPECT_FALSE(files.exists(name)) << name;
        EXPECT_FALSE(files.writeWhole(name, "broken")) << name;
    }
    EXPECT_EQ(readWholeFile(scratch.path / "secret"), "secret");
}

TEST_F(FilesTest, AFailedWriteLeavesTheOldFile) {
    ASSERT_TRUE(files.writeWhole("save", "old"));
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{2, before.rlim_max};  // the most bytes that a file may have
    const LogCapture log;
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_FALSE(files.writeWhole("save", "new"));
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(files.read("save"), "old");
    const std::filesystem::directory_iterator left(scratch.path / "saved");
    EXPECT_EQ(std::distance(begin(left), end(left)), 1) << "nothing beside it";
}

TEST(ShippedRoots, HoldTheProjectWhereverTheProgramStandsInIt) {
    const Files files("/nowhere");
    EXPECT_EQ(files.find("res/data/equip.csv"), std::filesystem::canonical(PROJECT_DIR "/res/data/equip.csv"));
}
