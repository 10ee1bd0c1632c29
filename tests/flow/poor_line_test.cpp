#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "core/io/tcp_listener.h"
#include "core/log.h"
#include "devtools/tours/local_play.h"
#include "engine/widget/label.h"
#include "net/tcp_link.h"
#include "player/player.h"

// Stands between client and server and passes on few bytes at a time, none for a while, or hangs up in mid-packet.
class PoorLine {
public:
    PoorLine(const Clock& clock, int server) : clock_(clock), server_(server) {}

    int port() const { return listener_.port(); }
    void step() {
        if (auto called = listener_.accept(clock_)) {
            client_ = std::move(called);
            up_.clear();
            down_.clear();
            onwards_ = std::make_unique<TcpSocket>(clock_);
            onwards_->connect("127.0.0.1", server_);
        }
        if (!client_) return;
        client_->poll(up_);
        onwards_->poll(down_);
        if (onwards_->state() != TcpSocket::State::Open) return;
        pass(up_, *onwards_);
        pass(down_, *client_);
    }
    void cut() {
        client_->close();
        onwards_->close();
    }
    std::size_t bytesAtOnce = 40;
    std::size_t waiting() const { return down_.size(); }

private:
    void pass(std::string& bytes, TcpSocket& to) const {
        to.send(std::string_view(bytes).substr(0, bytesAtOnce));
        bytes.erase(0, bytesAtOnce);
    }

    const Clock& clock_;
    int server_;
    TcpListener listener_{0};
    std::unique_ptr<TcpSocket> client_, onwards_;
    std::string up_, down_;
};

class PoorLineTest : public testing::Test {
protected:
    PoorLineTest() {
        play.server.listen(0);
        line = std::make_unique<PoorLine>(play.clock, play.server.port());
        play.client.host.connect = [this]() -> std::unique_ptr<Link> {
            auto socket = std::make_unique<TcpSocket>(play.clock);
            socket->connect("127.0.0.1", line->port());
            return std::make_unique<TcpLink>(std::move(socket));
        };
    }
    // Lets frames go by until `reached` is true. Sockets need a little real time for each.
    bool comes(const std::function<bool()>& reached) {
        return play.passUntil([&] {
            line->step();
            std::this_thread::sleep_for(std::chrono::microseconds(300));
            return reached();
        });
    }
    bool inVillage() { return play.client.game->Manager && play.client.game->Manager->currentScene(); }
    void pressLogin() {
        ASSERT_TRUE(comes([&] { return shownWidget(play.client.stage, "Button_LoginGame"); }));
        shownWidget(play.client.stage, "Button_LoginGame")->press();
    }

    LogCapture log;
    LocalPlay play;
    std::unique_ptr<PoorLine> line;
};

TEST_F(PoorLineTest, TheAccountComesInPieces) {
    pressLogin();
    ASSERT_TRUE(comes([&] { return play.client.game->MyPlayer && line->waiting() > 100; }));
    line->bytesAtOnce = 0;  // stalled in mid-packet
    const double stalledSince = play.clock.steady();
    comes([&] { return play.clock.steady() > stalledSince + 5; });
    EXPECT_FALSE(inVillage());
    EXPECT_FALSE(shownWidget(play.client.stage, "Label_PromptText")) << "slow is not lost";
    line->bytesAtOnce = 40;
    EXPECT_TRUE(comes([&] { return inVillage(); }));
    EXPECT_FALSE(play.client.game->MyPlayer->buildModel.buildList.empty());
}

TEST_F(PoorLineTest, ACutLineSaysSoAndOneTapLeadsBack) {
    pressLogin();
    ASSERT_TRUE(comes([&] { return play.client.game->MyPlayer && line->waiting() > 100; }));
    line->cut();
    ASSERT_TRUE(comes([&] { return shownWidget(play.client.stage, "Label_PromptText"); }));
    EXPECT_EQ(dynamic_cast<Label*>(shownWidget(play.client.stage, "Label_PromptText"))->text(),
              "服务器链接中断，请重新登陆游戏(错误码9999)");
    shownWidget(play.client.stage, "Button_Confirm")->press();
    play.step();
    pressLogin();
    EXPECT_TRUE(comes([&] { return inVillage(); }));
}
