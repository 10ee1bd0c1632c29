#include "core/command_line.h"

#include <gmock/gmock.h>

namespace {

std::vector<std::string> called(std::vector<std::string> words) {
    std::vector<char*> given;
    for (std::string& word : words) given.push_back(word.data());
    return wordsOfCall(static_cast<int>(given.size()), given.data(), "usage: play [--out DIR]\n", {"--out"});
}

}  // namespace

TEST(CommandLine, HelpAndAnUnknownOptionShowTheUsageAndDoNothingElse) {
    EXPECT_THAT(called({"play", "a", "--out", "b"}), testing::ElementsAre("a", "--out", "b"));
    EXPECT_THAT(called({"play"}), testing::IsEmpty());
    EXPECT_EXIT(called({"play", "a", "--help"}), testing::ExitedWithCode(0), "");
    EXPECT_EXIT(called({"play", "--uot"}), testing::ExitedWithCode(2), "--uot is no option\nusage: play");
}
