#include "server/http_side.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "core/io/http_client.h"
#include "core/io/whole_file.h"
#include "core/scratch_folder.h"

using namespace server;

class HttpSideTest : public testing::Test {
protected:
    ScratchFolder scratch;
    HttpSide server{scratch.path, 0};
    HttpClient client;

    HttpReply fetch(const std::string& path, const std::string& method = "GET") {
        std::optional<HttpReply> reply;
        const auto wait = client.fetch({.url = "127.0.0.1:" + std::to_string(server.port()) + path, .method = method},
                                       [&](const HttpReply& r) { reply = r; });
        for (int i = 0; i < 30000 && !reply; ++i)
            client.poll(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return reply.value_or(HttpReply{});
    }
};

TEST_F(HttpSideTest, ServesTheNoticeAndUpdatesAndNothingElse) {
    EXPECT_NE(fetch("/gameres_ordv/hvapp/notice.txt").body.find("\"line\""), std::string::npos);
    writeWholeFile(scratch.path / "res/http/gamedata/version", "7");
    writeWholeFile(scratch.path / "accounts/10001.json", "secret");
    EXPECT_EQ(fetch("/gamedata/version").body, "7");
    for (const char* path : {"/gamedata/none", "/../../accounts/10001.json", "/%2e%2e/%2e%2e/accounts/10001.json",
                             "//accounts/10001.json"})
        EXPECT_EQ(fetch(path).status, 404) << path;
}

TEST_F(HttpSideTest, KeepsErrorReportsAsReadableLines) {
    const std::string text = "10001,石头村,2,1750000000,role_info|10001,石头村,6,1750000001,a\x1b[31m fault|";
    EXPECT_EQ(fetch("/api/error_report2.php?text=" + urlEscape(text), "POST").status, 200);
    const auto file = std::filesystem::directory_iterator(scratch.path / "reports")->path();
    EXPECT_EQ(readWholeFile(file), "10001,石头村,2,1750000000,role_info\n10001,石头村,6,1750000001,a [31m fault\n\n");
}
