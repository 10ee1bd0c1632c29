#include "net/requests.h"

#include <algorithm>

#include "common/constants_texts.h"
#include "messages/base.h"

namespace {
constexpr double kTimeLimit = 15;
}  // namespace

Requests::Requests(NetMgr& net, Timers& timers) : net_(net), timers_(timers) {
    handled_ = net.handled.connect([this](std::string_view key, std::string_view data) { receive(key, data); });
}

void Requests::totalNamed(int resource) {
    for (Pending& pending : pending_) std::erase_if(pending.spent, [&](Cost cost) { return cost.type == resource; });
}

bool Requests::isPending(std::string_view key) const {
    return std::ranges::any_of(pending_, [&](const Pending& pending) { return pending.key == key; });
}

std::list<Requests::Pending>::iterator Requests::oldest(std::string_view key) {
    return std::ranges::find(pending_, key, &Pending::key);
}

void Requests::wait(Pending pending) {
    const auto added = pending_.insert(pending_.end(), std::move(pending));
    added->timeLimit = timers_.after(kTimeLimit, [this, added] { endOfTime(added); });
}

void Requests::receive(std::string_view key, std::string_view data) {
    if (s2c_message_err error;
        key == keyOf<s2c_message_err>() && decode(data, error) && error.errcode != ERROR_LOGIN_QUEUE) {
        if (const auto refused = oldest(error.type); refused != pending_.end()) refuse(refused);
        return;
    }
    const auto answered = oldest(key);
    if (answered == pending_.end()) return;
    const Pending pending = std::move(*answered);
    pending_.erase(answered);
    if (pending.answer) pending.answer(data);  // may end the game, and this with it
}

void Requests::refuse(std::list<Pending>::iterator refused) {
    const Pending pending = std::move(*refused);
    pending_.erase(refused);
    for (const Cost cost : pending.spent) giveBack(cost);
    if (pending.undo) pending.undo();
}

void Requests::endOfTime(std::list<Pending>::iterator pending) {
    if (findMessage(pending->key)->form == MessageForm::Answered)
        refuse(pending);
    else
        pending_.erase(pending);
}
