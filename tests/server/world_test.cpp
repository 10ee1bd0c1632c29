/*
 * Checks how the world treats requests and the passing of time: what a request changes takes
 * effect as a whole or not at all, neighbours act under the players' rules, and looking around
 * saves nothing. The tests hook their own functions into the world's desk, then drive it with
 * clients and pass(). After crash() they look at what had been saved by then. Hooks belong to one
 * world's desk, so a test that needs them after a crash or restart sets them again.
 */
#include <gmock/gmock.h>

#include "player/attributes.h"
#include "server/clan/clan.h"
#include "server/neighbour/neighbours.h"
#include "support/served_world.h"

using namespace server;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A subject that an account holds beside its own fields, reached with of<Presents>(). An account
// that has none yet shows 0.
struct Presents {
    static constexpr const char* savedAs = "presents in a test";
    int got = 0;
    static void each(auto& self, auto&& field) { field("got", self.got); }
};

// No feature serves this request: the tests give it their own meaning.
using Ask = c2s_role_social_open;

class WorldTest : public ServedWorld {
protected:
    // The function is copied into the handler, but what it captures by reference must live as long
    // as requests may come.
    void onAsk(std::function<void(Session&)> serve) {
        world->desk.on<Ask>([serve](Session& session, const Ask&) { serve(session); });
    }
};

}  // namespace

TEST_F(WorldTest, ATransferHappensWhollyOrNotAtAll) {
    // The handler below reads this by reference, so the loop chooses how the next request ends.
    enum Ending { Refusal, Fault, Success } ending{};
    ServerClient giver(*world), taker(*world);
    const auto from = giver.logIn().base.id, to = taker.logIn().base.id;
    const int gems = account(to).village.gem;
    auto clans = world->records<Clan>();
    int followed = 0;
    onAsk([&](Session& session) {
        // Everything is changed before the request fails, so that a failure has something of each
        // kind to undo: both accounts, a subject, records, a message and work for later.
        session.account->village.gem -= 50;
        session.accounts.change(to)->village.gem += 50;
        world->workFor(to, [](Session& other) { ++other.account->of<Presents>().got; });
        clans.change(1)->announce = "changed";
        clans.erase(2);
        clans.add({.name = "new"});
        world->push(to, s2c_heart_beat{});
        // The counter lies outside the world, where nothing could roll it back: it shows whether
        // the work ran at all.
        world->later(1, [&](World&) { ++followed; });
        if (ending == Fault) throw std::runtime_error("a fault");
        if (ending == Refusal) session.refuse(Ask{}, ERROR_COUNT);
    });

    for (const Ending tried : {Refusal, Fault, Success}) {
        // This also sets the ending that the handler reads; the assignment must stay if the trace
        // goes.
        SCOPED_TRACE(ending = tried);
        // As a number it is 0 or 1, so the sums below expect 50 gems to move or none. Success
        // comes last: both failures are checked against an untouched world.
        const bool done = tried == Success;
        taker.received.clear();
        giver.send(Ask{});
        taker.step();
        EXPECT_EQ(giver.take<s2c_message_err>().has_value(), !done);
        EXPECT_EQ(account(from).village.gem, gems - 50 * done);
        EXPECT_EQ(account(to).village.gem, gems + 50 * done);
        EXPECT_EQ(account(to).of<Presents>().got, done);
        EXPECT_EQ(clans.find(1)->announce == "changed", done);
        EXPECT_EQ(clans.find(2) == nullptr, done);
        EXPECT_EQ(clans.all().back()->name == "new", done);
        // On success the taker hears two things: the heart_beat pushed above and a
        // role_attr_change with his gems, which the world sends by itself.
        EXPECT_EQ(taker.received.size(), 2u * done);
        pass(1);
        EXPECT_EQ(followed, done);
    }
    EXPECT_THAT(taker.keys(), ElementsAre("heart_beat", "role_attr_change"));
    EXPECT_THAT(taker.take<s2c_role_attr_change>()->kvs, ElementsAre(p_key_value{ATTR_GEM, gems + 50}));

    crash();
    EXPECT_EQ(account(from).village.gem, gems - 50);
    EXPECT_EQ(account(to).village.gem, gems + 50);
    EXPECT_EQ(account(to).of<Presents>().got, 1);
    // The table is asked for anew, as `clans` was taken from the world before the crash.
    EXPECT_EQ(world->records<Clan>().all().back()->name, "new");
}

TEST_F(WorldTest, ANeighbourActsAfterAWhileAndUnderThePlayersRules) {
    const auto neighbour = neighbourOf(3, 0);
    // A name that another neighbour bears already, so that asking for it is refused.
    const std::string taken = account(neighbourOf(4, 0)).name;
    onAsk([&](Session& session) {
        const Answer answer = world->act(neighbour, c2s_role_change_name{taken});
        EXPECT_FALSE(answer);
        EXPECT_EQ(answer.find<s2c_message_err>().value().errcode, ERROR_NAME);
        session.account->honor = 7;
        // Only queued here: the name is still the old one when the request is over, and the new
        // one must be there, and saved, ten seconds later.
        world->actSoon(neighbour, c2s_role_change_name{"新的名字"});
    });
    ServerClient client(*world);
    const auto id = client.logIn().base.id;
    client.send(Ask{});
    EXPECT_EQ(account(id).honor, 7);  // the neighbour's refusal undoes only his own request
    EXPECT_NE(account(neighbour).name, "新的名字");
    pass(10);
    crash();
    EXPECT_EQ(account(neighbour).name, "新的名字");
}

TEST_F(WorldTest, LookingAndWaitingSaveNothing) {
    ServerClient client(*world);
    const auto id = client.logIn().base.id;
    onAsk([](Session& session) { EXPECT_EQ(session.account->of<Presents>().got, 0); });
    // What the login changed is to be written before the size is taken.
    pass(1);
    pass(1);
    // SQLite's write-ahead log. A commit normally lengthens it, so the same size later means that
    // nothing was saved.
    const auto journal = folder / "world.sqlite-wal";
    const auto size = std::filesystem::file_size(journal);
    pass(600);
    client.send(Ask{});
    for (const auto host : {id, neighbourOf(1, 0), neighbourOf(10, 5), lastTutorialTarget}) {
        client.send(c2s_role_visit{host});
        EXPECT_TRUE(client.take<s2c_role_visit>());
    }
    pass(1);
    EXPECT_EQ(std::filesystem::file_size(journal), size);
}

TEST_F(WorldTest, TimeThatMovesSomethingBetweenAccountsIsSavedForBoth) {
    const auto master = neighbourOf(5, 0), vassal = neighbourOf(2, 0);
    // The master gains one honor for each second by which the vassal's account is brought up to
    // date.
    const auto levy = [&](Session& session, Span span) {
        if (session.account->id == vassal)
            session.accounts.change(master)->honor += static_cast<int>(span.now - span.from);
    };
    world->desk.asTimePasses(levy);
    pass(100);
    world->accounts.current(vassal);
    // 100 seconds are levied before the crash and the last one at the latest after it, which makes
    // 101. Had only the master's honor been saved, the vassal's 100 seconds would be levied twice;
    // had only the vassal's time been saved, they would be missing.
    pass(1);
    crash();
    world->desk.asTimePasses(levy);
    world->accounts.current(vassal);
    EXPECT_EQ(account(master).honor, 101);
}

TEST_F(WorldTest, TheWorldCatchesUpWithTheTimeThatItWasStopped) {
    account(neighbourOf(1, 0)).honor = 1;
    pass(5);
    world.reset();
    clock.advance(1000);
    restart();
    std::vector<std::int64_t> spans;
    world->desk.asWorldTimePasses([&](World&, Span span) { spans.push_back(span.now - span.from); });
    pass(0);
    // Half a second isn't a whole one yet, so the hook isn't called; the second half completes the
    // 1. The 1000 are what the clock moved while no world was there.
    pass(0.5);
    pass(0.5);
    EXPECT_THAT(spans, ElementsAre(1000, 1));
}

TEST_F(WorldTest, ALoginWaitsWhileItIsHeldAndALostLineIsALogout) {
    bool held = true;
    std::vector<std::string> called;
    const auto note = [&](const char* name) {
        return
            [&, name](Session& session) { called.push_back(name + std::string(session.isConnected() ? " here" : "")); };
    };
    Desk& desk = world->desk;
    // The hooks are set in the reverse of the order in which they must be called, so that the
    // order of setting can't pass for the right one.
    desk.atLogout(note("logout"));
    desk.afterLogin(note("after"));
    desk.beforeLogin(note("before"));
    desk.whenAccountIsMade(note("made"));
    desk.holdLoginWhile([&](World&, const Account&) { return held; });
    desk.beforeLogin([](Session& session) { session.account->trophy = 77; });
    desk.addToRoleInfo([](Session&, s2c_role_info& info) { info.honor = 5; });

    ServerClient client(*world);
    client.logIn();
    // Longer than a login may take: a held one must be told to wait, not be cut off.
    pass(2 * secondsToLogIn);
    client.step();
    EXPECT_EQ(client.take<s2c_message_err>().value().errcode, ERROR_LOGIN_QUEUE);
    EXPECT_THAT(client.keys(), IsEmpty());
    held = false;
    client.step();
    const auto info = client.take<s2c_role_info>().value();
    EXPECT_EQ(info.base.trophy, 77);
    EXPECT_EQ(info.honor, 5);

    // The line drops without a word from the client. The logout hook still runs, but finds the
    // session no longer connected, hence no "here".
    client.link->close();
    pass(0);
    EXPECT_THAT(called, ElementsAre("made", "before", "after here", "logout"));
    EXPECT_FALSE(world->isOnline(info.base.id));
    EXPECT_EQ(account(info.base.id).last_logout_time, clock.unixSeconds());
}

TEST_F(WorldTest, StrangersCannotCrowdOutPlayersOrMakeAccountsWithoutEnd) {
    ServerClient player(*world);
    player.logIn();
    std::vector<std::unique_ptr<Link>> idle;
    // Opens one line more than strangers may have, so the oldest of them must go. The player has
    // logged in and doesn't count.
    for (std::size_t i = 0; i <= mostStrangers; ++i) idle.push_back(world->connect());
    EXPECT_EQ(idle.front()->state(), Link::State::Closed);
    EXPECT_EQ(player.link->state(), Link::State::Open);
    for (int i = 0; i < 1000; ++i) idle.back()->send(encode(message{.type = "heart_beat"}));
    pass(0);
    EXPECT_EQ(idle.back()->state(), Link::State::Closed);
    idle.clear();

    // Starts at 1 because the player above already made one of this minute's accounts.
    for (std::size_t i = 1; i < mostNewAccountsAMinute; ++i) ASSERT_NE(ServerClient(*world).logIn().base.id, 0);
    ServerClient late(*world);
    late.logIn();
    EXPECT_EQ(late.take<s2c_account_logout>().value().reason, FULL);
    pass(61);
    EXPECT_NE(ServerClient(*world).logIn().base.id, 0);
}
