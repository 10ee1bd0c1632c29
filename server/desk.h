#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "common/constants_texts.h"
#include "common/missing.h"
#include "core/clock.h"
#include "core/random.h"
#include "messages/role.h"
#include "net/codec.h"
#include "net/message_table.h"
#include "server/store/account.h"

class Accounts;

ErrorCode errorOf(Missing missing);

// One connected client, as the services see it.
//
// A service changes the account; what follows from that is told by itself: when gems, purses, trophies, levels or items
// differ after a request or a second, the client gets "role_attr_change" and "goods_update" with the new totals.
class Session {
public:
    virtual ~Session() = default;

    Account* account = nullptr;  // of the player, from the login on
    const Clock& clock;
    Random& random;
    Accounts& accounts;  // all players, those who are away too

    template <class M>
    void reply(const M& message) {
        send(keyOf<M>(), encode(message));
    }
    template <class M>
    void push(const M& message) {
        send(keyOf<M>(), encode(message));
    }

    // Answers "message_err" and takes back whatever this request has changed. Return right after it.
    void refuse(std::string_view key, ErrorCode code, std::string_view text = "");
    template <class Request>
    void refuse(const Request&, ErrorCode code) {
        refuse(keyOf<Request>(), code);
    }
    // if (session.refuses(request, upgradeBuild(village, index))) return;
    template <class Request>
    bool refuses(const Request& request, Missing missing) {
        if (missing) refuse(request, errorOf(missing));
        return static_cast<bool>(missing);
    }

    virtual void leave() = 0;  // once what was sent is out
    std::int64_t now() const { return clock.unixSeconds(); }
    virtual Session* online(std::int64_t roleId) = 0;  // another player's session; null while that one is away
    virtual void send(std::string_view key, std::string data) = 0;

    std::string device;    // the account that the client has connected for
    bool refused = false;  // the request at hand

protected:
    Session(const Clock& c, Random& r, Accounts& a) : clock(c), random(r), accounts(a) {}
};

// Who serves which request. A key that nobody serves is refused.
class Desk {
public:
    // on<c2s_x>([](Session& session, const c2s_x& request) { ... }); at most one for each key.
    template <class M>
    void on(std::function<void(Session&, const M&)> serve) {
        add(keyOf<M>(), [serve = std::move(serve)](Session& session, std::string_view data) {
            M request;
            const bool fits = decode(data, request);
            if (fits) serve(session, request);
            return fits;
        });
    }

    // Lets time pass for an account, from account.village.serverTick until now: once a second while the player is here,
    // at the login for all the time missed (the client knows nothing yet, so there is no session), and before another
    // player sees the village. Time alone isn't saved, as it can be made up for: whoever leaves something to chance
    // here says accounts.keep().
    void asTimePasses(std::function<void(Account&, Session*, std::int64_t now)> run) {
        timers_.push_back(std::move(run));
    }
    // Called right after "role_info" has left, for what a client is told unasked.
    void afterLogin(std::function<void(Session&)> greet) { greetings_.push_back(std::move(greet)); }

    // For the server.
    void serve(Session& session, std::string_view key, std::string_view data) const;
    void letTimePass(Account& account, Session* session, std::int64_t now) const;
    void greet(Session& session) const;

private:
    using Service = std::function<bool(Session&, std::string_view data)>;
    void add(std::string_view key, Service service);

    std::unordered_map<std::string, Service> services_;
    std::vector<std::function<void(Account&, Session*, std::int64_t)>> timers_;
    std::vector<std::function<void(Session&)>> greetings_;
};
