#include "server/role/login.h"

#include <algorithm>

#include "messages/account.h"
#include "messages/building.h"
#include "server/role/role_info.h"
#include "server/store/accounts.h"
#include "server/village/start_village.h"

namespace {
enum LogoutReason { NOT_AUTHENTICATED = 106, LOGGED_IN_ELSEWHERE = 109 };

bool fitsAsAccount(const std::string& name) {
    return name.size() <= 64 &&
           std::ranges::all_of(name, [](unsigned char letter) { return letter > ' ' && letter < 0x7f; });
}

void sendAway(Session& session, LogoutReason reason) {
    session.push(s2c_account_logout{reason});
    session.leave();
}

// Only desktop clients can be checked here: the logins of the phones' channels are known to those channels alone.
void connect(Session& session, const c2s_account_connect& request, const std::string& sign) {
    if (request.agent != "game_agent_local" || request.sign != sign || !fitsAsAccount(request.account))
        return sendAway(session, NOT_AUTHENTICATED);
    session.device = request.account.empty() ? Accounts::newDevice(session.random) : request.account;
    session.reply(s2c_account_connect{session.device});
}

Account& accountOf(Session& session) {
    if (Account* known = session.accounts.findDevice(session.device)) return *known;
    Account& made = session.accounts.create(session.device);
    made.name = "首领" + std::to_string(made.id);
    furnish(made, session.now());
    return made;
}

void login(Session& session, const c2s_account_login& request, const Desk& desk) {
    if (session.account) return session.refuse(request, ERROR_BUSY);
    if (session.device.empty() || request.account != session.device) return sendAway(session, NOT_AUTHENTICATED);
    Account& account = accountOf(session);
    if (Session* other = session.online(account.id)) sendAway(*other, LOGGED_IN_ELSEWHERE);
    desk.letTimePass(account, nullptr, session.now());
    session.account = &account;

    session.reply(s2c_account_login{session.now()});
    session.push(s2c_role_new_guilde{{account.guideStep}});  // the tutorial begins with the first village
    session.push(roleInfo(account));
    session.push(s2c_building_index{account.village.buildModel.nextBuildServerId - 1});
    desk.greet(session);
}
}  // namespace

void serveLogin(Desk& desk, const std::string& sign) {
    desk.on<c2s_account_connect>([sign](Session& session, const auto& request) { connect(session, request, sign); });
    desk.on<c2s_account_login>([&desk](Session& session, const auto& request) { login(session, request, desk); });
    desk.on<c2s_account_logout>([](Session& session, const auto&) { session.leave(); });
    desk.on<c2s_heart_beat>([](Session& session, const auto&) { session.reply(s2c_heart_beat{session.now()}); });
}
