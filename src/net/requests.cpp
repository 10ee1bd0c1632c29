#include "net/requests.h"

#include <algorithm>
#include <ranges>

#include "common/constants_texts.h"
#include "messages/account.h"
#include "messages/base.h"

namespace {

void runOnce(std::function<void()>& function) {
    if (const auto taken = std::exchange(function, nullptr)) taken();
}

void send_heart_beat(Requests& requests) { requests.request(c2s_heart_beat{}); }

}  // namespace

Requests::Requests(NetMgr& net, Timers& timers) : net_(net), timers_(timers) {
    handled_ = net.handled.connect([this](std::string_view key, std::string_view data) { receive(key, data); });
}

bool Requests::isPending(std::string_view key) const {
    return std::ranges::any_of(pending_,
                               [&](const Pending& pending) { return pending.key == key && !pending.overdue; });
}

bool Requests::isUnanswered(std::string_view key) const {
    return std::ranges::find(pending_, key, &Pending::key) != pending_.end();
}

void Requests::totalNamed(int resource) {
    for (Pending& pending : pending_) std::erase_if(pending.spent, [&](Cost cost) { return cost.type == resource; });
}

void Requests::redo(std::string_view key) {
    for (const Pending& pending : pending_)
        if (pending.key == key && pending.redo && !pending.overtaken) pending.redo();
}

void Requests::wait(Pending pending) {
    pending.replyDue = findMessage(pending.key)->form == MessageForm::Answered && pending.answerKey.empty();
    // The reply to a request that is overdue and overtaken is lost. Kept, it would take the reply to this one.
    std::erase_if(pending_, [&](const Pending& old) { return old.key == pending.key && old.overdue && old.overtaken; });
    if (couldBeMistaken(pending)) send_heart_beat(*this);
    Pending& added = pending_.emplace_back(std::move(pending));
    added.timeLimit = timers_.after(timeLimit, [this, &added] { endOfTime(added); });
}

// A refusal names only a key. After two requests of one key that the server accepts in silence it could mean either,
// unless a reply comes between them: that of a heartbeat will do.
bool Requests::couldBeMistaken(const Pending& next) const {
    if (next.replyDue) return false;
    for (const Pending& earlier : std::views::reverse(pending_)) {
        if (earlier.replyDue) return false;
        if (earlier.key == next.key && (earlier.heedsRefusal() || next.heedsRefusal())) return true;
    }
    return false;
}

void Requests::receive(std::string_view key, std::string_view data) {
    if (key == keyOf<s2c_message_err>()) {
        s2c_message_err error;
        if (!decode(data, error) || error.errcode == ERROR_LOGIN_QUEUE) return;
        return settle(std::ranges::find(pending_, error.type, &Pending::key), [&](Pending& request) {
            takeBack(request);
            if (request.refused) request.refused(error.errcode);
        });
    }
    const auto answered = std::ranges::find_if(
        pending_, [&](const Pending& pending) { return pending.key == key || pending.answerKey == key; });
    settle(answered, [&](Pending& request) {
        if (request.answer && request.key == key) request.answer(data);
        runOnce(request.accepted);
    });
}

// All leave the list before any continuation runs: one may ask again, or end the game and this with it.
void Requests::settle(List::iterator request, const std::function<void(Pending&)>& outcome) {
    if (request == pending_.end()) return;
    List over;
    for (auto next = pending_.begin(); next != request;) {
        const auto earlier = next++;
        earlier->overtaken = true;
        if (!earlier->replyDue) over.splice(over.end(), pending_, earlier);
    }
    over.splice(over.end(), pending_, request);
    for (Pending& pending : over) pending.held.reset();

    const auto alive = life_.alive();
    for (Pending& pending : over) {
        if (&pending == &over.back())
            outcome(pending);
        else
            runOnce(pending.accepted);
        runOnce(pending.finally);
        if (alive.expired()) return;
    }
}

void Requests::takeBack(Pending& refused) {
    for (const Cost cost : refused.spent) giveBack(cost);
    runOnce(refused.undo);
}

void Requests::endOfTime(Pending& pending) {
    pending.overdue = true;
    pending.held.reset();
    auto finally = std::exchange(pending.finally, nullptr);
    if (!pending.replyDue && pending.answerKey.empty()) runOnce(pending.accepted);
    runOnce(finally);
}
