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

bool Requests::anyUnanswered(const std::function<bool(const Pending&)>& isMeant) const {
    return std::ranges::any_of(pending_, [&](const Pending& earlier) { return !earlier.isLost() && isMeant(earlier); });
}

void Requests::totalNamed(int resource) {
    for (Pending& pending : pending_) std::erase_if(pending.spent, [&](Cost cost) { return cost.type == resource; });
}

void Requests::redo(std::string_view key) {
    for (const Pending& pending : pending_)
        if (pending.key == key && pending.redo && !pending.overtaken) pending.redo();
}

// What the server sends unasked, or to another request, comes under the same keys.
Requests::List::iterator Requests::askerOf(std::string_view answer) {
    return std::ranges::find_if(pending_, [&](const Pending& pending) {
        return pending.isAnsweredBy(answer) && net_.cause.value_or(std::string(pending.key)) == pending.key;
    });
}

void Requests::wait(Pending pending) {
    pending.replyDue = findMessage(pending.key)->form == MessageForm::Answered && pending.answerKey.empty();
    // A request whose reply is lost must go, or it would take the reply to this one.
    std::erase_if(pending_, [&](const Pending& old) { return old.key == pending.key && old.isLost(); });
    if (couldBeMistaken(pending)) send_heart_beat(*this);
    if (beforeAsking && !anyUnanswered(std::mem_fn(&Pending::replyDue))) beforeAsking();
    const auto added = pending_.insert(pending_.end(), std::move(pending));
    added->timeLimit = timers_.after(timeLimit, [this, added] { endOfTime(added); });
}

// Refuses a request that isn't sent, as late as the server would: after the statement that asked.
void Requests::holdBack(Pending pending) {
    const auto added = heldBack_.insert(heldBack_.end(), std::move(pending));
    added->timeLimit = timers_.after(0, [this, added] {
        List over;
        over.splice(over.end(), heldBack_, added);
        const auto alive = life_.alive();
        if (sayToWait) sayToWait();
        refuse(over.front(), ERROR_BUSY);
        if (!alive.expired()) runOnce(over.front().finally);
    });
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
        return settle(std::ranges::find(pending_, error.type, &Pending::key),
                      [&](Pending& request) { refuse(request, error.errcode); });
    }
    settle(askerOf(key), [&](Pending& request) {
        if (request.answer && request.key == key) request.answer(data);
        runOnce(request.accepted);
    });
}

// All settled requests leave the list before any continuation runs: one may ask again, or end the game and this object.
void Requests::settle(List::iterator request, const std::function<void(Pending&)>& outcome) {
    if (request == pending_.end()) return;
    List over;
    std::vector<std::function<void()>> lost;
    for (auto next = pending_.begin(); next != request;) {
        const auto earlier = next++;
        earlier->overtaken = true;
        if (!earlier->replyDue)
            over.splice(over.end(), pending_, earlier);
        else if (earlier->isLost())
            lost.push_back(std::exchange(earlier->finally, nullptr));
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
    for (auto& finally : lost) runOnce(finally);
}

void Requests::refuse(Pending& refused, int errorCode) {
    for (const Cost cost : refused.spent) giveBack(cost);
    runOnce(refused.undo);
    if (refused.refused) refused.refused(errorCode);
}

void Requests::endOfTime(List::iterator request) {
    request->overdue = true;
    request->held.reset();
    // Only the reply to a later request shows that this one's is lost.
    const bool willShow = std::any_of(std::next(request), pending_.end(), std::mem_fn(&Pending::replyDue));
    if (!request->overtaken && !willShow && request->key != keyOf<c2s_heart_beat>()) send_heart_beat(*this);

    const bool countsAsAccepted = !request->replyDue && request->answerKey.empty();
    auto accepted = countsAsAccepted ? std::exchange(request->accepted, nullptr) : nullptr;
    auto tooLate = std::exchange(request->tooLate, nullptr);
    auto finally = request->isLost() ? std::exchange(request->finally, nullptr) : nullptr;
    for (auto* each : {&accepted, &tooLate, &finally}) runOnce(*each);
}
