#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "core/io/files.h"
#include "messages/base.h"
#include "net/server_settings.h"
#include "server/desk.h"
#include "server/figures.h"

namespace server {

// What came of a request that the server made in somebody's name.
struct Answer {
    bool accepted = false;
    std::vector<message> heard;  // what the service sent to the asker

    explicit operator bool() const { return accepted; }
    template <class M>
    std::optional<M> find() const {
        for (const message& one : heard)
            if (M found; one.type == keyOf<M>() && decode(one.data, found)) return found;
        return std::nullopt;
    }
};

// Of one player to others, for `writesTooFast`.
struct LinesWritten {
    double since = 0;  // on the steady clock: the calendar may be set back
    int count = 0;
};

// Everything that services work on: the records, who is here, and the time. server/README.md shows how.
class World {
public:
    World(const Clock& clock, Random random, const std::filesystem::path& folder);
    virtual ~World() = default;

    const Clock& clock;
    Random random;
    Files files;  // what the folder holds hides what was shipped
    Store store;
    Accounts accounts;
    Desk desk;
    bool developer = false;  // "gm_cmd" is served
    std::string desktopSign = usualDesktopSign;
    std::map<std::int64_t, LinesWritten> linesWritten;  // by account, which outlives its sessions

    // The calendar's second. It never goes back: when somebody has set the clock back, time runs on from where it was
    // while players are here, whose countdowns go by it; then GameServer moves all dates.
    std::int64_t now() const;
    template <class T>
    Records<T> records() {
        return Records<T>(store);
    }

    // Players who are here. Neighbours never are.
    bool isOnline(std::int64_t roleId) const { return online_.contains(roleId); }
    virtual bool isQueued(const Account&) const { return false; }  // his login waits
    Session* online(std::int64_t roleId);  // with its account ready to be changed; null while the player is away
    template <class M>
    void push(std::int64_t roleId, const M& message) {  // dropped while the player is away
        if (isOnline(roleId)) online_.at(roleId)->push(message);
    }
    template <class M>
    void pushToAll(const M& message) {
        const std::string data = encode(message);
        for (const auto& [id, session] : online_) session->send(keyOf<M>(), data);
    }

    // One unit of work. When it is refused or throws, every record is as before, nothing is sent or scheduled, and the
    // answer is false. Otherwise its messages leave, and then every changed player who is here hears his new totals.
    // A unit inside another can fail alone: look up again what it may have touched.
    bool work(const std::function<void()>& change);
    // A unit for one account, here or away, worked out up to now and ready to be changed. False without that account.
    bool workFor(std::int64_t roleId, const std::function<void(Session&)>& change);
    // A unit of its own, so many seconds after this one. It isn't saved: a server that is stopped does it at once, one
    // that crashes forgets it. What must happen at a date belongs into a record, and to Desk::asWorldTimePasses.
    void later(int seconds, std::function<void(World&)> change);

    // A neighbour's request, under the players' rules: now, or after the few seconds that a neighbour takes.
    template <class M>
    Answer act(std::int64_t roleId, const M& request) {
        return act(roleId, keyOf<M>(), encode(request));
    }
    template <class M>
    void actSoon(std::int64_t roleId, const M& request) {
        soon([=](World& world) { world.act(roleId, request); });
    }
    void soon(std::function<void(World&)> change) {
        later(random.between(quickestAnswer, slowestAnswer), std::move(change));
    }

    // For sessions, the login and the server.
    bool serve(Session& session, std::string_view key, std::string_view data);
    void post(Session& to, std::string_view key, std::string data);
    void refuseWork(Session& asker);
    bool isRefused() const { return !units_.empty() && units_.back().refusedTo; }
    bool hasPostFor(const Session& session) const;  // from this unit of work, for a session with a connection
    void arrive(Session& session, std::int64_t roleId);
    void logOut(Session& session);

protected:
    void runDue(double until);  // by the steady clock
    void runOnFrom(std::int64_t second);
    std::map<std::int64_t, Session*> online_;

private:
    struct Letter {
        Session* to;
        std::string key, data;
    };
    struct Unit {
        std::vector<Letter> letters;
        std::multimap<double, std::function<void(World&)>> scheduled;
        Session* refusedTo = nullptr;
    };

    Answer act(std::int64_t roleId, std::string_view key, std::string_view data);
    void commit(Unit unit);
    void withSession(Account& account, const std::function<void(Session&)>& change);
    void letTimePass(Account& account);
    void passTimeOf(Session& session);

    std::int64_t runsFrom_ = 0;  // the world's time at that moment of the steady clock
    double runsSince_ = 0;
    std::vector<Unit> units_;
    std::multimap<double, std::function<void(World&)>> scheduled_;  // by the steady time when it is due
    std::set<std::int64_t> passingTime_;  // accounts whose hooks are running, and may ask for each other
};

}  // namespace server
