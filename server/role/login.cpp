/*
 * Takes a connection from its first message to an account in play. connect gives the session a
 * device name, askForLogin checks it and sets AtTheDoor, and Door::admit finds or makes the
 * account, then queues the session or hands it to enter. That runs the beforeLogin hooks, joins
 * session and account, sends the account and runs the afterLogin hooks. sendAway pushes the reason
 * for a logout before it marks the session as Leaving.
 */
#include "server/role/login.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "messages/account.h"
#include "messages/building.h"
#include "server/fight/fight.h"
#include "server/role/role_info.h"
#include "server/village/start_village.h"
#include "server/world.h"

namespace server {
namespace {

using State = Session::State;

// A name for logging in that nobody can guess. It isn't drawn from the world's own Random, whose numbers players get to
// see.
std::string newDevice() { return fmt::format("{:016x}{:016x}", Random::fromDevice()(), Random::fromDevice()()); }

bool isAccountName(std::string_view name) {  // empty: he gets a new one
    constexpr std::size_t longest = 64;
    // Letters are taken as unsigned, so bytes from 0x80 up aren't negative. Spaces, control
    // characters and anything outside ASCII fail.
    return name.size() <= longest &&
           std::ranges::all_of(name, [](unsigned char letter) { return letter > ' ' && letter < 0x7f; });
}

// Only desktop clients can be checked here: the logins of the phones' channels are known to those channels alone.
void connect(Session& session, const c2s_account_connect& request) {
    if (session.state != State::Stranger) return session.refuse(request, ERROR_BUSY);
    if (request.agent != "game_agent_local" || request.sign != session.world.desktopSign ||
        !isAccountName(request.account))
        return sendAway(session, NOT_AUTHENTICATED);
    session.device = request.account.empty() ? newDevice() : request.account;
    session.reply(s2c_account_connect{session.device});
}

void askForLogin(Session& session, const c2s_account_login& request) {
    if (session.state != State::Stranger) return session.refuse(request, ERROR_BUSY);
    // An empty device means that connect hasn't succeeded on this session, so connect must come
    // first.
    if (session.device.empty() || request.account != session.device) return sendAway(session, NOT_AUTHENTICATED);
    session.state = State::AtTheDoor;
}

// Made from the id. Another player may already have chosen that name.
std::string firstName(const Accounts& accounts, std::int64_t id) {
    std::string name = fmt::format("首领{}", id);
    // For id 7 it tries 首领7, then 首领7-1, 首领7-2 and so on until a name is free.
    for (int other = 1; accounts.findName(name); ++other) name = fmt::format("首领{}-{}", id, other);
    return name;
}

s2c_role_info wholeAccount(Session& session) {
    s2c_role_info info = roleInfo(*session.account);
    // The hooks get the message already filled by roleInfo and may add to it or change it.
    for (const auto& hook : session.world.desk.hooks.roleInfo) hook(session, info);
    return info;
}

void tellAccount(Session& session) {
    const Account& account = *session.account;
    session.reply(s2c_account_login{account.village.serverTick});
    session.push(s2c_role_new_guilde{{account.guideStep}});  // the tutorial begins with the first village
    session.push(wholeAccount(session));
    session.push(s2c_building_index{account.village.buildModel.nextBuildServerId - 1});
}

void enter(Session& session, std::int64_t id) {
    World& world = session.world;
    session.state = State::AtTheDoor;  // not in the queue any more: a neighbour may raid him first
    // What these hooks change is already in the account that tellAccount sends; excuseBuilders,
    // for one, may move the guide step here.
    for (const auto& hook : world.desk.hooks.beforeLogin) world.workFor(id, hook);
    world.arrive(session, id);
    if (!world.workFor(id, tellAccount)) return sendAway(session, DAMAGED);
    for (const auto& hook : world.desk.hooks.afterLogin) world.workFor(id, hook);
}

// The whole account goes out only when asked for and when no fight is open. During a fight the
// reply carries just the time and the flag.
void answerHeartBeat(Session& session, const c2s_heart_beat& request) {
    const Account* account = session.account;
    if (!request.whole || !account) return session.reply(s2c_heart_beat{session.now()});
    if (openFightOf(session.world, account->id)) return session.reply(s2c_heart_beat{session.now(), {}, true});
    // The time sent is the village's serverTick, not now(), because the timers in the encoded
    // account are reckoned from that tick.
    session.reply(s2c_heart_beat{account->village.serverTick, encode(wholeAccount(session))});
}

}  // namespace

void sendAway(Session& session, LogoutReason reason) {
    session.push(s2c_account_logout{reason});
    session.state = State::Leaving;
}

// Limits new accounts over a sliding window of 60 seconds. Times are added at the back, so the
// oldest stand in front and can be dropped from there.
std::int64_t Door::makeAccount(Session& session) {
    World& world = session.world;
    while (!madeAt_.empty() && madeAt_.front() < world.clock.steady() - 60) madeAt_.pop_front();
    if (madeAt_.size() >= mostNewAccountsAMinute) return 0;
    madeAt_.push_back(world.clock.steady());
    Account& made = world.accounts.create(session.device);
    // The name is built from the id, which exists only once the account has been created.
    made.name = firstName(world.accounts, made.id);
    furnish(made, world.now());
    for (const auto& hook : world.desk.hooks.accountMade) world.workFor(made.id, hook);
    return made.id;
}

void Door::admit(Session& session) {
    World& world = session.world;
    std::int64_t id = world.accounts.idOfDevice(session.device);
    if (!id) id = makeAccount(session);
    if (!id) return sendAway(session, FULL);
    const Account* account = world.accounts.find(id);
    // The device has an id but its account can't be had. The player is sent away rather than given
    // a new account in its place.
    if (!account) return sendAway(session, DAMAGED);
    // The earlier session is logged out even if the new one then has to wait in the queue.
    if (Session* other = world.online(id)) {
        sendAway(*other, LOGGED_IN_ELSEWHERE);
        world.logOut(*other);
    }
    // One hook that returns true is enough to hold him back.
    if (std::ranges::none_of(world.desk.hooks.holds, [&](const auto& holds) { return holds(world, *account); }))
        return enter(session, id);
    // exchange returns the state from before, so the notice goes out on joining the queue and
    // isn't repeated while he waits in it.
    if (std::exchange(session.state, State::Queued) != State::Queued)
        session.push(s2c_message_err{.type = "account_login", .errcode = ERROR_LOGIN_QUEUE});
}

void serveLogin(Desk& desk) {
    desk.on<c2s_account_connect>(connect);
    desk.on<c2s_account_login>(askForLogin);
    desk.on<c2s_account_logout>([](Session& session, const auto&) { session.state = State::Leaving; });
    desk.on<c2s_heart_beat>(answerHeartBeat);
}

}  // namespace server
