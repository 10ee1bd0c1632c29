#include "core/io/archive.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "core/io/digest.h"
#include "core/io/whole_file.h"
#include "core/log.h"
#include "core/scratch_folder.h"

namespace fs = std::filesystem;

class ArchiveTest : public testing::Test {
protected:
    ScratchFolder scratch;
    fs::path archive = scratch.path / "update.tar.gz", target = scratch.path / "staging/7";

    void pack(const std::string& arguments) {
        const std::string command = "cd " + scratch.path.string() + " && tar -czPf update.tar.gz " + arguments;
        ASSERT_EQ(std::system(command.c_str()), 0);
    }
};

TEST_F(ArchiveTest, UnpacksIntoAFolderOfItsOwn) {
    writeWholeFile(scratch.path / "res/data/build.csv", "id,Name");
    writeWholeFile(scratch.path / "res/图.png", std::string(200'000, 'x'));
    pack("res");
    ASSERT_TRUE(unpackArchive(archive, target));
    EXPECT_EQ(readWholeFile(target / "res/data/build.csv"), "id,Name");
    EXPECT_EQ(fs::file_size(target / "res/图.png"), 200'000u);

    const LogCapture log;
    EXPECT_FALSE(unpackArchive(archive, target)) << "the folder stands already";
    EXPECT_FALSE(unpackArchive(archive, scratch.path / "small", 100'000));
    EXPECT_FALSE(fs::exists(scratch.path / "small"));
}

TEST_F(ArchiveTest, RefusesWhatLeavesTheFolder) {
    writeWholeFile(scratch.path / "plain", "fine");
    writeWholeFile(scratch.path / "inner/evil", "evil");
    fs::create_symlink("/etc", scratch.path / "link");
    fs::create_hard_link(scratch.path / "plain", scratch.path / "twin");
    const std::string absolute = (scratch.path / "plain").string();
    for (const std::string& entries : {std::string("plain -C inner ../inner/evil"), "plain " + absolute,
                                       std::string("plain link"), std::string("plain twin")}) {
        pack(entries);
        const LogCapture log;
        EXPECT_FALSE(unpackArchive(archive, target)) << entries;
        EXPECT_EQ(log.count("refused entry"), 1) << entries;
        EXPECT_FALSE(fs::exists(target)) << entries;
    }
}

TEST_F(ArchiveTest, RefusesADamagedFile) {
    writeWholeFile(scratch.path / "big", std::string(100'000, 'a') + std::to_string(std::rand()));
    pack("big");
    const std::string whole = *readWholeFile(archive);
    for (const std::string& damaged : {whole.substr(0, whole.size() / 2), std::string("no archive"), std::string()}) {
        writeWholeFile(archive, damaged);
        const LogCapture log;
        EXPECT_FALSE(unpackArchive(archive, target));
        EXPECT_EQ(log.lines().size(), 1u);
    }
}

TEST(Digest, IsTheOneThatServersList) {
    const ScratchFolder scratch;
    std::string big;
    for (int i = 0; i < 20'000; ++i) big += "123456789";
    for (const auto& [bytes, sha256] : std::vector<std::pair<std::string, std::string>>{
             {"abc", "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad"},
             {big, "349497ddacc053cc33d92a90ebaf395e53734363467b50a766065dda15b8a1f9"}}) {
        writeWholeFile(scratch.path / "file", bytes);
        const auto digest = digestOfFile(scratch.path / "file");
        ASSERT_TRUE(digest);
        EXPECT_EQ(digest->size, bytes.size());
        EXPECT_EQ(digest->sha256, sha256);
    }
    EXPECT_FALSE(digestOfFile(scratch.path / "missing"));
}
