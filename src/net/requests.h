#pragma once

#include <concepts>
#include <functional>
#include <list>
#include <string_view>
#include <utility>
#include <vector>

#include "common/game_types.h"
#include "core/lifetime.h"
#include "core/timers.h"
#include "net/net_mgr.h"

class Player;

template <class M>
class Request;

// What was asked and not answered yet. A reply answers the oldest request of its key. "message_err" refuses the oldest
// of the key that it names, and so does the time limit, except where no reply is due: there silence means yes.
class Requests {
public:
    Requests(NetMgr& net, Timers& timers);

    // request(c2s_x{...}).spends(cost).undo(...).then(window, ...);
    template <class M>
    Request<M> request(M message) {
        return Request<M>(*this, std::move(message));
    }

    void totalNamed(int resource);  // the server has said how much there is: nothing of it is given back any more
    bool isPending(std::string_view key) const;

    // Set by the player, whom the undo functions get.
    Player* player = nullptr;
    std::function<void(Cost)> pay, giveBack;

private:
    template <class M>
    friend class Request;
    struct Pending {
        std::string_view key;
        std::vector<Cost> spent;
        std::function<void()> undo;
        std::function<void(std::string_view data)> answer;
        Connection timeLimit;
    };

    std::list<Pending>::iterator oldest(std::string_view key);
    void wait(Pending pending);
    void receive(std::string_view key, std::string_view data);
    void refuse(std::list<Pending>::iterator pending);
    void endOfTime(std::list<Pending>::iterator pending);

    NetMgr& net_;
    Timers& timers_;
    std::list<Pending> pending_;
    Connection handled_;
};

// Sent when it goes out of scope, at the end of the statement that asked.
template <class M>
class Request {
public:
    Request(Requests& requests, M message) : requests_(requests), message_(std::move(message)) {
        pending_.key = keyOf<M>();
    }
    Request(const Request&) = delete;
    ~Request() { send(); }

    // Taken from the purse at once.
    Request& spends(Cost cost) {
        requests_.pay(cost);
        pending_.spent.push_back(cost);
        return *this;
    }
    // Already taken by whoever asks; below 0 it was a gain.
    Request& hasSpent(Cost cost) {
        if (cost.amount) pending_.spent.push_back(cost);
        return *this;
    }
    // Takes back what was changed already: void() or void(Player&).
    template <class Undo>
    Request& undo(Undo undo) {
        if constexpr (std::invocable<Undo>)
            pending_.undo = std::move(undo);
        else
            pending_.undo = [undo = std::move(undo), &player = requests_.player] { undo(*player); };
        return *this;
    }
    // Once, with the reply, while the owner (a Lifetime, a shared or weak pointer) lives.
    template <class Then>
    Request& then(std::weak_ptr<const void> owner, Then then) {
        pending_.answer = [then = whileAlive(std::move(owner), std::move(then))](std::string_view data) mutable {
            typename M::Reply reply;
            if (decode(data, reply)) then(std::as_const(reply));
        };
        return *this;
    }
    void send() {
        if (std::exchange(sent_, true)) return;
        requests_.wait(std::move(pending_));
        requests_.net_.SendMsg(message_);
    }

private:
    Requests& requests_;
    M message_;
    Requests::Pending pending_;
    bool sent_ = false;
};
