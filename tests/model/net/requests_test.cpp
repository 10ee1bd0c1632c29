#include "net/requests.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/io/files.h"
#include "core/scratch_folder.h"
#include "messages/all.h"

using testing::ElementsAre;

class RequestsTest : public testing::Test {
protected:
    Timers timers;
    NetMgr net;
    std::unique_ptr<Link> server;
    std::unique_ptr<Requests> requests = std::make_unique<Requests>(net, timers);
    std::shared_ptr<int> window = std::make_shared<int>();
    int gold = 100;
    std::vector<std::string> happened;

    void SetUp() override {
        RegisterPBFile(Files(ScratchFolder().path));
        auto [here, there] = makePipe();
        net.connect(std::move(here));
        server = std::move(there);
        net.ResvThread(timers);
        requests->pay = [this](Cost cost) { gold -= cost.amount; };
        requests->giveBack = [this](Cost cost) { gold += cost.amount; };
    }
    template <class M>
    void serverSends(const M& what) {
        server->send(encode(message{.type = std::string(keyOf<M>()), .data = encode(what)}));
    }
    void pass(double seconds) { timers.step(seconds); }
    auto note(std::string what) {
        return [this, what = std::move(what)] { happened.push_back(what); };
    }
    void operate(const std::string& name) {
        requests->request(c2s_operate_building{.type = name})
            .undo(note("undo " + name))
            .accepted(window, note(name + " accepted"))
            .finally(window, note(name + " over"));
    }
    void askForName(const std::string& name) {
        requests->pay({GOLD, 10});
        requests->request(c2s_role_change_name{.name = name})
            .hasSpent({GOLD, 10})
            .undo(note("undo " + name))
            .then(window, [this, name](const auto& reply) { happened.push_back(name + " is " + reply.name); });
    }
};

TEST_F(RequestsTest, ARequestIsAnsweredOnceTheOldestFirst) {
    askForName("a");
    askForName("b");
    std::vector<std::string> packets;
    server->poll(packets);
    EXPECT_EQ(packets.size(), 2u);
    EXPECT_EQ(gold, 80);
    for (const char* name : {"1", "2", "3"}) serverSends(s2c_role_change_name{.name = name});
    pass(0.1);
    EXPECT_THAT(happened, ElementsAre("a is 1", "b is 2"));
    pass(60);
    EXPECT_EQ(happened.size(), 2u);
    EXPECT_EQ(gold, 80);
}

TEST_F(RequestsTest, ARefusalTakesBackTheOldestOfItsKeyOnly) {
    askForName("a");
    askForName("b");
    serverSends(s2c_message_err{.type = "create_building", .errcode = 1});
    serverSends(s2c_message_err{.type = "role_change_name", .errcode = 114});  // waits in a queue
    serverSends(s2c_message_err{.type = "role_change_name", .errcode = 1});
    serverSends(s2c_role_change_name{.name = "x"});
    pass(0.1);
    EXPECT_THAT(happened, ElementsAre("undo a", "b is x"));
    EXPECT_EQ(gold, 90);
}

TEST_F(RequestsTest, TheTimeLimitFreesTouchesOnlyAndALateAnswerStillCounts) {
    askForName("a");
    auto overlay = std::make_shared<int>();
    requests->pay({GOLD, 5});
    requests->request(c2s_role_change_name{.name = "b"})
        .hasSpent({GOLD, 5})
        .holds(overlay)
        .accepted(window, note("b accepted"))
        .refused(window, [this](int code) { happened.push_back("b refused: " + std::to_string(code)); })
        .overdue(window, note("b is late"))
        .finally(window, note("b over"));
    pass(Requests::timeLimit - 0.1);
    EXPECT_TRUE(requests->isPending<c2s_role_change_name>());
    EXPECT_EQ(overlay.use_count(), 2);
    pass(0.2);
    EXPECT_TRUE(requests->isPending<c2s_role_change_name>());
    EXPECT_EQ(overlay.use_count(), 1);
    EXPECT_EQ(gold, 85);

    serverSends(s2c_role_change_name{.name = "x"});
    serverSends(s2c_message_err{.type = "role_change_name", .errcode = 7});
    pass(0.1);
    EXPECT_THAT(happened, ElementsAre("b is late", "a is x", "b refused: 7", "b over"));
    EXPECT_FALSE(requests->isPending<c2s_role_change_name>());
    EXPECT_EQ(gold, 90);
}

TEST_F(RequestsTest, WithoutAReplyDueALaterAnswerOrTheTimeLimitAccepts) {
    operate("a");
    askForName("name");
    operate("b");
    serverSends(s2c_role_change_name{.name = "x"});
    pass(0.1);
    EXPECT_THAT(happened, ElementsAre("a accepted", "a over", "name is x"));
    happened.clear();
    pass(Requests::timeLimit);
    serverSends(s2c_message_err{.type = "operate_building", .errcode = 1});
    pass(0.1);
    EXPECT_THAT(happened, ElementsAre("b accepted", "undo b", "b over"));
}

// By a server that answers only where it must, and may not even name what it refuses.
TEST_F(RequestsTest, TheRightRequestIsRefusedAndTheOthersAreAccepted) {
    for (const bool isNamed : {true, false}) {
        happened.clear();
        requests->request(c2s_heart_beat{});  // isn't answered at all
        for (const char* name : {"a", "refused", "c"}) operate(name);
        std::vector<std::string> packets;
        server->poll(packets);
        for (const std::string& packet : packets) {
            message asked;
            ASSERT_TRUE(decode(packet, asked));
            if (asked.type == "daily_sign_info") serverSends(s2c_daily_sign_info{});
            if (packet.find("refused") != std::string::npos)
                serverSends(s2c_message_err{.type = isNamed ? asked.type : "", .errcode = 1});
        }
        pass(0.1);
        EXPECT_THAT(happened,
                    ElementsAre("a accepted", "a over", "undo refused", "refused over", "c accepted", "c over"));
    }
}

TEST_F(RequestsTest, ALostReplyDoesNotShiftTheLaterOnes) {
    askForName("lost");
    requests->request(c2s_role_find_match{}).answeredBy<s2c_fight_data>().accepted(window, note("found"));
    serverSends(s2c_fight_data{});
    pass(Requests::timeLimit + 1);
    EXPECT_FALSE(requests->isPending<c2s_role_change_name>());
    askForName("b");
    serverSends(s2c_role_change_name{.name = "x"});
    pass(0.1);
    EXPECT_THAT(happened, ElementsAre("found", "b is x"));
}

TEST_F(RequestsTest, WhatSpendsWaitsForWhateverDecidesItsWare) {
    requests->sayToWait = note("wait");
    const auto asked = [this] {
        std::vector<std::string> packets, keys;
        server->poll(packets);
        for (const std::string& packet : packets) {
            message each;
            if (decode(packet, each)) keys.push_back(each.type);
        }
        return keys;
    };
    const auto buy = [&] {
        requests->request(c2s_card_pvp_shopbuy{1}).spends({GOLD, 10}).undo(note("undo")).finally(window, note("over"));
        pass(0);
    };
    requests->request(c2s_card_pvp_shoprefresh{});
    requests->request(c2s_card_pvp_shop{});
    buy();
    EXPECT_THAT(happened, ElementsAre("wait", "undo", "over"));
    EXPECT_EQ(gold, 100);
    pass(Requests::timeLimit + 1);
    buy();
    EXPECT_THAT(asked(), ElementsAre("card_pvp_shoprefresh", "daily_sign_info", "card_pvp_shop", "daily_sign_info"));
    for (int i = 0; i < 2; ++i) serverSends(s2c_daily_sign_info{});  // the shop's list is lost, and not waited for
    pass(0.1);
    buy();
    EXPECT_THAT(asked(), ElementsAre("card_pvp_shopbuy"));
    EXPECT_EQ(gold, 90);

    requests->request(c2s_get_attach{1});
    requests->request(c2s_get_attach{2});
    requests->request(c2s_get_attach{1});
    EXPECT_THAT(asked(), ElementsAre("get_attach", "get_attach"));
}

TEST_F(RequestsTest, WhatTheServerHasCountedSinceIsNotGivenBack) {
    askForName("a");
    requests->totalNamed(GOLD);
    serverSends(s2c_message_err{.type = "role_change_name"});
    pass(0.1);
    EXPECT_EQ(gold, 90);
}

TEST_F(RequestsTest, TheReplyOutlivesNeitherWindowNorGame) {
    askForName("a");
    window = std::make_shared<int>();  // the window was closed, and opened again
    serverSends(s2c_role_change_name{.name = "x"});
    pass(0.1);
    EXPECT_THAT(happened, ElementsAre());

    requests->request(c2s_account_logout{}).then(window, [this](const auto&) { requests.reset(); });
    serverSends(s2c_account_logout{});
    serverSends(s2c_role_change_name{.name = "x"});
    pass(0.1);
    EXPECT_EQ(requests, nullptr);
}

TEST_F(RequestsTest, AServerThatSpokeBeforeItHungUpWasReached) {
    serverSends(s2c_account_logout{.reason = 108});
    server->close();
    pass(0.1);
    EXPECT_EQ(net.state(), Link::State::Closed);
    EXPECT_TRUE(net.wasConnected());
}

TEST_F(RequestsTest, MessagesReachTheirHandlersWhateverElseArrives) {
    net.handlers.on<s2c_role_change_name>([this](const auto& reply) { happened.push_back(reply.name); });
    EXPECT_THROW(net.handlers.on<s2c_role_change_name>([](const auto&) {}), std::logic_error);
    const auto ended = net.disconnected.connect(note("disconnected"));
    server->send("no message at all");
    server->send("");
    server->send(encode(message{.type = "no such key"}));
    server->send(encode(message{.type = "role_change_name", .data = "\x0a\x7f cut"}));
    serverSends(s2c_role_change_name{.name = "x"});
    server->close();
    pass(0.1);
    pass(5);
    EXPECT_THAT(happened, ElementsAre("x", "disconnected"));
}
