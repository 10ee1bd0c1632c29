#pragma once

#include <concepts>
#include <functional>
#include <list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "common/game_types.h"
#include "core/lifetime.h"
#include "core/timers.h"
#include "net/net_mgr.h"

class Player;
struct s2c_message_err;

template <class M>
class Request;

// What was asked and not answered yet. A reply answers the oldest request of its key, and "message_err" refuses the
// oldest of the key that it names. To some requests no reply is due. The server works in order, so they are accepted
// once anything asked after them has been answered, and a question that every server answers follows each of them. The
// time limit frees overlay and touches and takes nothing back: a reply or refusal that comes later still belongs to its
// request.
//
// What spends or takes isn't sent while an earlier request that decides its price or its ware is unanswered
// (net/message_table.cpp). It is refused here, as the server would refuse it, and the player is told to wait.
class Requests {
public:
    static constexpr double timeLimit = 15;  // seconds

    Requests(NetMgr& net, Timers& timers);

    //     requests.request(c2s_get_attach{id})
    //         .spends(cost)
    //         .undo([id](Player& later) { ... })
    //         .holds(busy())
    //         .then(life, [this](const s2c_get_attach& reply) { ... })
    //         .refused(life, [this](int errorCode) { ... })
    //         .finally(life, [this] { markStale(); });
    template <class M>
    Request<M> request(M message) {
        return Request<M>(*this, std::move(message));
    }

    // Is an earlier request of this kind unanswered? Also past the time limit, but not once its answer is known to be
    // lost.
    template <class M>
    bool isPending() const {
        return isPending<M>([](const M&) { return true; });
    }
    template <class M>
    bool isPending(auto&& isMeant) const {  // bool(const M& asked)
        return anyUnanswered([&](const Pending& earlier) {
            return earlier.key() == keyOf<M>() && isMeant(*static_cast<const M*>(earlier.message.get()));
        });
    }
    // Would this request be refused here? Asked before it is made: to offer no price, or to keep a window open.
    template <class M>
    bool mustWait(const M& next) const {
        const MessageEntry& line = lineOf(keyOf<M>());
        if (line.onlyTheSame) return isPending<M>([&](const M& asked) { return asked == next; });
        return anyUnanswered([&](const Pending& earlier) { return line.waitsFor(earlier.key()); });
    }

    // Is an answer under this key still due?
    template <class Answer>
    bool isAwaited() const {
        return anyUnanswered([](const Pending& earlier) { return earlier.isAnsweredBy(keyOf<Answer>()); });
    }
    // For the handler of an answer that opens something: false when whoever asked has gone. An answer that nobody asked
    // for is wanted.
    template <class Answer>
    bool isWanted() {
        const auto asker = askerOf(keyOf<Answer>());
        return asker == pending_.end() || !asker->wantedBy || !asker->wantedBy->expired();
    }

    // The key of the request that a refusal means; empty when it is none of these.
    std::string_view refusedBy(const s2c_message_err& refusal);

    void totalNamed(int resource);  // the server has said how much there is: nothing of it is given back any more

    // Makes the changes again that unanswered requests of this kind have made, the oldest first.
    template <class M>
    void redo() {
        redoAll(keyOf<M>());
    }
    // How many requests change the account while the server may not know of them yet.
    int changesOnTheirWay() const;

    // Set by the player, whom the undo functions get.
    Player* player = nullptr;
    std::function<void(Cost)> pay, giveBack;
    std::function<void()> sayToWait;
    std::function<void()> beforeAsking;  // while no other answer is due

private:
    template <class M>
    friend class Request;
    struct Pending {
        const MessageEntry* line;
        std::string_view answerKey;
        std::shared_ptr<const void> message;  // the struct of this key
        std::vector<Cost> spent;
        std::function<void()> undo, redo, accepted, tooLate, finally;
        std::function<void(std::string_view data)> answer;
        std::function<void(int errorCode)> refused;
        std::shared_ptr<void> held;
        std::optional<std::weak_ptr<const void>> wantedBy;
        Connection timeLimit;
        bool hasChanged = false;  // the account, at once
        bool replyDue = false;
        bool overdue = false;    // the time limit has passed
        bool overtaken = false;  // a later request has been answered

        bool isLost() const { return overdue && overtaken; }
        std::string_view key() const { return line->key; }
        // What waits for others takes or spends something, if only with its answer.
        bool changesAccount() const { return hasChanged || !line->after.empty(); }
        bool isAnsweredBy(std::string_view push) const { return key() == push || answerKey == push; }
    };
    using List = std::list<Pending>;

    void redoAll(std::string_view key);
    bool anyUnanswered(const std::function<bool(const Pending&)>& isMeant) const;
    List::iterator askerOf(std::string_view answer);
    bool wait(Pending pending);  // whether a reply is due
    void holdBack(Pending pending);
    List::iterator meantBy(const s2c_message_err& refusal);
    void askForAnswer();
    void receive(std::string_view key, std::string_view data);
    void settle(List::iterator request, const std::function<void(Pending&)>& outcome);
    void refuse(Pending& refused, int errorCode);
    void endOfTime(List::iterator request);

    NetMgr& net_;
    Timers& timers_;
    List pending_;   // in the order of asking
    List heldBack_;  // never sent
    Connection handled_;
    Lifetime life_;
};

// A request that is still being described. It is sent when it goes out of scope, at the end of the statement that
// asked. Each continuation runs once at most, after the message's handler, and only while its owner (a Lifetime, a
// shared or weak pointer) lives.
template <class M>
class Request {
public:
    using Owner = std::weak_ptr<const void>;

    Request(Requests& requests, M message)
        : requests_(requests),
          message_(std::make_shared<const M>(std::move(message))),
          pending_{.line = &lineOf(keyOf<M>())} {}
    Request(const Request&) = delete;
    ~Request() { send(); }

    // Taken from the purse at once. A refusal gives it back, unless the server has named a new total since.
    Request& spends(Cost cost) {
        if (!pending_.line->spends()) {
            sent_ = true;
            throw std::logic_error(std::string(pending_.key()) + " spends, so net/message_table.cpp must make it wait");
        }
        requests_.pay(cost);
        return hasSpent(cost);
    }
    // For what the caller has taken from the purse itself; below 0 it was a gain.
    Request& hasSpent(Cost cost) {
        if (!cost.amount) return *this;
        pending_.spent.push_back(cost);
        pending_.hasChanged = true;
        return *this;
    }
    // Runs after a refusal: void() or void(Player&). It must be the inverse of this one change (add what was taken),
    // never an older copy written back: other requests and pushes may have changed the same record since.
    template <class Undo>
    Request& undo(Undo undo) {
        pending_.undo = withPlayer(std::move(undo));
        pending_.hasChanged = true;
        return *this;
    }
    // Makes the change again where a push replaces a whole list that the server wrote before it saw this request.
    template <class Redo>
    Request& redo(Redo redo) {
        pending_.redo = withPlayer(std::move(redo));
        return *this;
    }
    // Kept until the answer or the time limit: `Window::busy()` shows the busy overlay for that long.
    Request& holds(std::shared_ptr<void> held) {
        pending_.held = std::move(held);
        return *this;
    }
    // This push under another key accepts the request, as "fight_data" does a search.
    template <class Push>
    Request& answeredBy() {
        pending_.answerKey = keyOf<Push>();
        return *this;
    }

    // Once the owner has gone, the answer opens nothing any more: see `isWanted`.
    Request& wantedBy(Owner owner) {
        pending_.wantedBy = std::move(owner);
        return *this;
    }

    // Runs with the reply, however late that comes.
    template <class Then>
    Request& then(Owner owner, Then then) {
        pending_.answer = [then = whileAlive(std::move(owner), std::move(then))](std::string_view data) mutable {
            typename M::Reply reply;
            if (decode(data, reply)) then(std::as_const(reply));
        };
        return *this;
    }
    // Runs when the server has agreed. Where no reply is due, the server counts as agreed when no error has come within
    // the time limit.
    Request& accepted(Owner owner, std::function<void()> accepted) {
        pending_.accepted = whileAlive(std::move(owner), std::move(accepted));
        return *this;
    }
    // Runs with the error code, after the undo. The player has been shown the error's tip.
    Request& refused(Owner owner, std::function<void(int errorCode)> refused) {
        pending_.refused = whileAlive(std::move(owner), std::move(refused));
        return *this;
    }
    // Runs when the time limit has passed without an answer, to end what the player shouldn't watch any longer.
    Request& overdue(Owner owner, std::function<void()> tooLate) {
        pending_.tooLate = whileAlive(std::move(owner), std::move(tooLate));
        return *this;
    }
    // Runs last, when the request isn't pending any more: accepted, refused, or its answer is lost. The place to free
    // buttons.
    Request& finally(Owner owner, std::function<void()> finally) {
        pending_.finally = whileAlive(std::move(owner), std::move(finally));
        return *this;
    }

    void send() {
        if (std::exchange(sent_, true)) return;
        if (requests_.mustWait(*message_)) return requests_.holdBack(std::move(pending_));
        pending_.message = message_;
        const bool isAnswered = requests_.wait(std::move(pending_));
        requests_.net_.SendMsg(*message_);
        if (!isAnswered) requests_.askForAnswer();
    }

private:
    template <class Change>
    std::function<void()> withPlayer(Change change) {
        if constexpr (std::invocable<Change>)
            return change;
        else
            return [change = std::move(change), &player = requests_.player] { change(*player); };
    }

    Requests& requests_;
    std::shared_ptr<const M> message_;
    Requests::Pending pending_;
    bool sent_ = false;
};
