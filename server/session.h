#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "common/constants_texts.h"
#include "common/missing.h"
#include "core/clock.h"
#include "core/random.h"
#include "net/codec.h"
#include "net/message_table.h"
#include "server/store/accounts.h"

namespace server {

class World;

ErrorCode errorOf(Missing missing);

// A player as the services see him. What is sent to him leaves when the work at hand has succeeded. A neighbour, and
// a player who is away while his time passes, has a session too, which leads nowhere.
//
// A service changes the account; what follows from that is told by itself: when gems, purses, trophies, levels, items
// or heroes differ afterwards, the client gets the new totals.
class Session {
public:
    explicit Session(World& world, Account* account = nullptr);
    virtual ~Session() = default;

    World& world;
    Account* account;  // from the login on
    Random& random;
    Accounts& accounts;
    std::int64_t now() const;

    template <class M>
    void reply(const M& message) {
        send(keyOf<M>(), encode(message));
    }
    template <class M>
    void push(const M& message) {
        send(keyOf<M>(), encode(message));
    }
    void send(std::string_view key, std::string data);

    // Answers "message_err", and takes back all that this request has changed and sent. Return right after it.
    void refuse(std::string_view key, ErrorCode code);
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

    // For the login and the server.
    enum class State { Stranger, AtTheDoor, Queued, In, Leaving };
    State state = State::Stranger;
    std::string device;   // the account that the client has connected for
    std::string serving;  // key of the request that is being served
    virtual bool isConnected() const { return false; }
    virtual void deliver(std::string_view /*key*/, std::string /*data*/) {}
};

// Gems, purses, trophies and levels, changed or not: for a client that has booked a guess of its own.
void tellTotals(Session& session);
// Those totals, and the items, heroes and counters of activities, that differ from before.
void tellChanges(Session& session, const Account& before);

}  // namespace server
