/*
 * Runs a client's account model against a server in the same process and compares what the two
 * hold. One exchange steps the server and then polls the client, so an answer needs at least one
 * such round after its request. DoubtfulLink sits between them and refuses, delays, drops or
 * reorders packets according to its flags, which a test may change at any time through `link`.
 * expectSame then sets the client's village against the server's.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "hero/hero_store.h"
#include "messages/account.h"
#include "messages/base.h"
#include "net/net_mgr.h"
#include "net/requests.h"
#include "player/login_data.h"
#include "player/player.h"
#include "server/game_server.h"

// A way to the server on which requests can be refused before they arrive, or wait.
class DoubtfulLink : public Link {
public:
    explicit DoubtfulLink(std::unique_ptr<Link> link) : link_(std::move(link)) {}

    // Heartbeats and "daily_sign_info" still get through.
    bool refusing = false;
    bool stalled = false;            // requests wait until this ends; their refusals then come in their order
    bool dropsEmptyAnswers = false;  // to requests that need no reply
    bool comparesAccounts = true;    // not every server does
    bool namesTotalsFirst = false;   // before the answer that tells why they have changed

    void send(std::string packet) override {
        message request;
        const bool isKnown = decode(packet, request), compares = request.type == "heart_beat";
        if (compares && !comparesAccounts) return;
        // A packet that doesn't decode is not refused, as the refusal has to name the type of the
        // request.
        const bool refused = refusing && isKnown && !compares && request.type != "daily_sign_info";
        // Whether a waiting request is refused is settled now, not when the stall ends. Answering
        // it here would let the refusal overtake earlier requests, so the request keeps its type
        // and its place but carries a single byte as data, and the refusal is left to the server.
        if (stalled) return waiting_.push_back(refused ? encode(message{request.type, "\xff"}) : std::move(packet));
        if (!refused) return link_->send(std::move(packet));
        // The server never sees this request; the error is kept until the next poll.
        refusals_.push_back(encode(
            message{.type = "message_err", .data = encode(s2c_message_err{.type = request.type, .errcode = 2})}));
    }
    void poll(std::vector<std::string>& packets) override {
        for (auto& refusal : std::exchange(refusals_, {})) packets.push_back(std::move(refusal));
        link_->poll(packets);
        if (dropsEmptyAnswers) std::erase_if(packets, isEmptyAnswer);
        // Moves the totals to the front and keeps the order within both groups. With A, T1, B, T2
        // the first rotation gives T1, A, B, T2 and the second T1, T2, A, B; `front` marks the
        // place for the next one.
        auto front = packets.begin();
        for (auto packet = front; namesTotalsFirst && packet != packets.end(); ++packet)
            if (namesTotals(*packet)) std::rotate(front++, packet, packet + 1);
        if (stalled) return;
        // Goes straight to the wrapped link, since send has already made its checks. The server
        // has been polled by now, so the answers come with a later poll.
        for (auto& packet : std::exchange(waiting_, {})) link_->send(std::move(packet));
    }
    State state() const override { return link_->state(); }
    void close() override { link_->close(); }

private:
    static bool namesTotals(const std::string& packet) {
        message answer;
        return decode(packet, answer) && answer.type == "role_attr_change";
    }
    static bool isEmptyAnswer(const std::string& packet) {
        message answer;
        // Packets that don't decode, and types that the table doesn't list, give no entry and are
        // kept.
        const MessageEntry* entry = decode(packet, answer) ? findMessage(answer.type) : nullptr;
        return entry && entry->key != "heart_beat" &&
               (entry->form == MessageForm::Request || entry->form == MessageForm::Confirmed);
    }

    std::unique_ptr<Link> link_;
    std::vector<std::string> refusals_, waiting_;
};

// The client's whole account model, logged in to a server in the same process. Time passes on one clock for both.
class PlayedAccount {
    // Server and clock are borrowed, so both have to outlive the account.
    server::GameServer& server_;
    ManualClock& clock_;

public:
    PlayedAccount(server::GameServer& server, ManualClock& clock) : server_(server), clock_(clock) {
        auto way = std::make_unique<DoubtfulLink>(server.connect());
        // Taken before the ownership moves to `net`; the pointer is good only while `net` keeps
        // this link.
        link = way.get();
        net.connect(std::move(way));
        registerPlayerHandlers(net.handlers, player);
        // Second step of the login: the account named in the reply is remembered and sent back.
        // The handlers capture `this`, so the object must stay where it was built.
        net.handlers.on<s2c_account_connect>(
            [this](const auto& reply) { net.SendMsg(c2s_account_login{device = reply.account}); });
        net.handlers.on<s2c_account_login>([this](const auto& reply) { setSystemTime(player, reply.tick); });
        net.handlers.on<s2c_role_info>([this](const auto& info) { recvPlayerInfo(player, info); });
        net.handlers.on<s2c_message_err>([this](const auto& error) { refusals.push_back(error.type); });
    }

    void logIn(const std::string& as = "") {
        net.SendMsg(c2s_account_connect{
            .agent = "game_agent_local", .tick = 123, .version = 234, .sign = "4271", .account = as});
        // The login request leaves only when the reply to the first request has arrived, so one
        // round can't be enough.
        for (int i = 0; i < 4; ++i) exchange();
    }
    void exchange() {
        server_.step();
        net.poll();
    }
    void pass(int seconds) {
        exchange();
        // Goes second by second, so that timers and ticks see each one. pass(3) makes four
        // exchanges, the first of them before the clock moves.
        for (; seconds > 0; --seconds) {
            clock_.advance(1);
            timers.step(1);
            playerTick(player);
            exchange();
        }
    }
    // Looks up the id that the client holds and dereferences the result, so it needs a player whom
    // the server knows.
    server::Account& account() { return *server_.accounts.change(player.pId); }

    // The account on both sides, to be changed alike.
    std::array<Village*, 2> villages() { return {&player, &account().village}; }
    void give(Cost gain) {
        for (Village* village : villages()) allocResourse(*village, gain);
    }
    void take(Cost price) {
        for (Village* village : villages()) costResourse(*village, price);
    }
    int add(BuildRecord building) {
        // Replaces whatever id the caller has set. The client's counter serves both sides: if it
        // is 7, both villages get building 7 and go on with 8, so the counters should agree
        // beforehand.
        building.serverId = player.buildModel.nextBuildServerId;
        for (Village* village : villages()) {
            village->buildModel.buildList[building.serverId] = building;
            village->buildModel.nextBuildServerId = building.serverId + 1;
        }
        return building.serverId;
    }

    // The order of these members counts: `requests` is built from `net` and `timers`, and `player`
    // from `requests`.
    NetMgr net;
    DoubtfulLink* link = nullptr;
    Timers timers;
    Requests requests{net, timers};
    Player player{clock_, requests};
    std::string device;
    std::vector<std::string> refusals;
};

// Everything that the client reckons by itself against what the server holds.
inline void expectSame(const Village& client, const Village& server) {
    EXPECT_EQ(client.serverTick, server.serverTick);
    for (const int resource : {GOLD, WATER, OIL, GEM})
        EXPECT_EQ(held(client, resource), held(server, resource)) << getResNameByType(resource);
    EXPECT_EQ(client.items, server.items);
    EXPECT_EQ(client.equips, server.equips);
    // The loop below walks only the server's heroes, so one that only the client has shows up in
    // this count.
    EXPECT_EQ(client.heroes.size(), server.heroes.size());
    for (const auto& [id, hero] : server.heroes) {
        const Hero* ours = GetHeroData(client, id);
        // A hero that the client lacks is compared as an empty record, which reports it without
        // ending the checks.
        EXPECT_EQ(ours ? recordOf(client, *ours) : p_hero{}, recordOf(server, hero)) << "hero " << id;
    }
    EXPECT_EQ(client.buildModel.nextBuildServerId, server.buildModel.nextBuildServerId);
    EXPECT_EQ(client.buildModel.buildList.size(), server.buildModel.buildList.size());
    for (const auto& [id, theirs] : server.buildModel.buildList) {
        const BuildRecord* ours = client.buildModel.find(id);
        // Leaves this function at the first missing building, so the checks below are skipped, but
        // the calling test goes on.
        ASSERT_NE(ours, nullptr) << id;
        EXPECT_EQ(x_cf_encode_p_building_info(*ours), x_cf_encode_p_building_info(theirs))
            << theirs.bId << " with index " << id;
        EXPECT_EQ(ours->upgradeTime, theirs.upgradeTime) << theirs.bId;
        EXPECT_EQ(ours->removeTime, theirs.removeTime) << theirs.bId;
    }
    EXPECT_EQ(client.armyCampMgr.troopList, server.armyCampMgr.troopList);
    EXPECT_EQ(client.spellFactory.spellCompletedList, server.spellFactory.spellCompletedList);
    EXPECT_EQ(client.spellFactory.spellCreatingList.entries, server.spellFactory.spellCreatingList.entries);
    for (const auto& [id, barrack] : server.barrackMgr.barrackList) {
        const Barrack* ours = client.barrackMgr.getBarrack(id);
        // A barrack that the client lacks counts as one with an empty queue, so it matters only if
        // the server's is at work.
        EXPECT_EQ(ours ? ours->troopQueue.entries : std::vector<p_type_num>{}, barrack.troopQueue.entries) << id;
    }
    EXPECT_EQ(client.labMgr.technologyList, server.labMgr.technologyList);
    EXPECT_EQ(client.labMgr.upgradeType, server.labMgr.upgradeType);
    EXPECT_EQ(client.accelerateTimerList.size(), server.accelerateTimerList.size());
}
