#include "net/requests.h"

#include <algorithm>
#include <ranges>

#include "common/constants_texts.h"
#include "messages/activity.h"
#include "messages/base.h"

namespace {

// Its answer changes nothing. It shows that the server is through with all that was asked before.
using Question = c2s_daily_sign_info;

bool isQuestion(std::string_view key) { return key == keyOf<Question>(); }

void runOnce(std::function<void()>& function) {
    if (const auto taken = std::exchange(function, nullptr)) taken();
}

}  // namespace

Requests::Requests(NetMgr& net, Timers& timers) : net_(net), timers_(timers) {
    handled_ = net.handled.connect([this](std::string_view key, std::string_view data) { receive(key, data); });
}

bool Requests::anyUnanswered(const std::function<bool(const Pending&)>& isMeant) const {
    return std::ranges::any_of(pending_, [&](const Pending& earlier) { return !earlier.isLost() && isMeant(earlier); });
}

int Requests::changesOnTheirWay() const {
    return static_cast<int>(std::ranges::count_if(
        pending_, [](const Pending& pending) { return pending.changesAccount() && !pending.isLost(); }));
}

void Requests::totalNamed(int resource) {
    for (Pending& pending : pending_) std::erase_if(pending.spent, [&](Cost cost) { return cost.type == resource; });
}

void Requests::redoAll(std::string_view key) {
    for (const Pending& pending : pending_)
        if (pending.key() == key && pending.redo && !pending.overtaken) pending.redo();
}

// What the server sends unasked, or to another request, comes under the same keys.
Requests::List::iterator Requests::askerOf(std::string_view answer) {
    return std::ranges::find_if(pending_, [&](const Pending& pending) {
        return pending.isAnsweredBy(answer) && net_.cause.value_or(std::string(pending.key())) == pending.key();
    });
}

// Not every server names the request: then it is the oldest, and none that the server has passed over, if there is
// another.
Requests::List::iterator Requests::meantBy(const s2c_message_err& refusal) {
    if (refusal.type.empty()) return std::ranges::min_element(pending_, {}, &Pending::overtaken);
    return std::ranges::find(pending_, refusal.type, &Pending::key);
}

std::string_view Requests::refusedBy(const s2c_message_err& refusal) {
    const auto request = meantBy(refusal);
    return request == pending_.end() ? "" : request->key();
}

void Requests::askForAnswer() { request(Question{}); }

bool Requests::wait(Pending pending) {
    pending.replyDue = pending.line->form == MessageForm::Answered || !pending.answerKey.empty();
    // A request whose reply is lost must go, or it would take the reply to this one.
    std::erase_if(pending_, [&](const Pending& old) { return old.key() == pending.key() && old.isLost(); });
    const auto mayChangeSomething = [](const Pending& earlier) {
        return earlier.replyDue && !isQuestion(earlier.key());
    };
    if (beforeAsking && !isQuestion(pending.key()) && !anyUnanswered(mayChangeSomething)) beforeAsking();
    const auto added = pending_.insert(pending_.end(), std::move(pending));
    added->timeLimit = timers_.after(timeLimit, [this, added] { endOfTime(added); });
    return added->replyDue;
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

void Requests::receive(std::string_view key, std::string_view data) {
    if (key == keyOf<s2c_message_err>()) {
        s2c_message_err error;
        if (!decode(data, error) || error.errcode == ERROR_LOGIN_QUEUE) return;
        return settle(meantBy(error), [&](Pending& request) { refuse(request, error.errcode); });
    }
    settle(askerOf(key), [&](Pending& request) {
        if (request.answer && request.key() == key) request.answer(data);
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
    const bool mayBeLost = request->replyDue && !request->overtaken;
    if (mayBeLost && !isQuestion(request->key())) askForAnswer();

    auto accepted = request->replyDue ? nullptr : std::exchange(request->accepted, nullptr);
    auto tooLate = std::exchange(request->tooLate, nullptr);
    auto finally = request->isLost() ? std::exchange(request->finally, nullptr) : nullptr;
    for (auto* each : {&accepted, &tooLate, &finally}) runOnce(*each);
}
