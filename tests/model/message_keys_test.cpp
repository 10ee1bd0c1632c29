// Every key of the message table is used at both ends: each request is sent and served, each reply or push told and
// heard.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "net/message_table.h"

namespace {

std::string textsIn(const std::filesystem::path& folder) {
    std::ostringstream all;
    for (const auto& file : std::filesystem::recursive_directory_iterator(PROJECT_DIR / folder))
        if (file.is_regular_file() && file.path().extension() != ".md" &&
            file.path().parent_path().filename() != "tours")
            all << std::ifstream(file.path()).rdbuf() << '\n';
    return all.str();
}

std::set<std::string> messagesNamedIn(const std::string& code) {
    std::set<std::string> names;
    for (const char* prefix : {"c2s_", "s2c_"})
        for (auto at = code.find(prefix); at != code.npos; at = code.find(prefix, at + 1))
            names.insert(code.substr(at, code.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789_", at) - at));
    return names;
}

}  // namespace

TEST(MessageKeys, HaveBothOfTheirEnds) {
    const auto client = messagesNamedIn(textsIn("src")), server = messagesNamedIn(textsIn("server"));
    const std::string schema = textsIn("proto");
    std::vector<std::string> loose;
    for (const MessageEntry& entry : msgTable()) {
        const std::string key(entry.key), request = "c2s_" + key, reply = "s2c_" + key;
        if (entry.fromClient() && !client.contains(request)) loose.push_back(key + ": not sent");
        if (entry.fromClient() && !server.contains(request)) loose.push_back(key + ": not served");
        // A reply without fields only ends its request, which takes no handler.
        if (!entry.fromServer() || (entry.fromClient() && schema.find(reply + " {}") != schema.npos)) continue;
        if (!server.contains(reply)) loose.push_back(key + ": not told");
        if (!client.contains(reply)) loose.push_back(key + ": not heard");
    }
    EXPECT_THAT(loose, testing::UnorderedElementsAre(
                           // Known to other servers; the game has no use for them.
                           "client_error: not sent", "client_error: not served", "role_social_open: not sent",
                           "role_social_open: not served", "role_social_refresh_token: not sent",
                           "role_social_refresh_token: not served",
                           // The chest is only ever pushed; the potentials' reply goes to its request's continuation.
                           "dungeon_chest: not sent", "dungeon_chest: not served", "hero_save_potential: not heard",
                           // The local server resumes no card dungeon, and its activities are always open.
                           "dungeon_relogin: not told", "activity_notice: not told"));
}
