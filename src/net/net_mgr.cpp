/*
 * Fetches packets from the link on a timer, queues them and passes each, once decoded, to the
 * handlers; requests leave through the same link. ResvThread starts the timer. It stops when the
 * link has closed and the queue is empty, so it must be started again before another link is
 * polled.
 */
#include "net/net_mgr.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "core/log.h"
#include "messages/base.h"

namespace {
constexpr double kPollInterval = 0.1;
constexpr std::size_t kMostEachPoll = 500;  // so that no flood holds up a frame
}  // namespace

void NetMgr::ResvThread(Timers& timers) {
    polling_ = timers.every(kPollInterval, [this] { poll(); });
}

void NetMgr::connect(std::unique_ptr<Link> link) {
    link_ = std::move(link);
    // What the old link left behind must not reach the handlers as if it came from the new one.
    waiting_.clear();
    stood_ = false;
}

void NetMgr::poll() {
    if (!link_) return;
    const auto alive = life_.alive();  // a handler may restart the game, which ends this object
    std::vector<std::string> packets;
    link_->poll(packets);
    if (!stood_ && link_->state() == Link::State::Open) {
        stood_ = true;
        connected();
        if (alive.expired() || !link_) return;
    }
    stood_ |= !packets.empty();  // a server that refuses may have spoken and hung up within one poll
    std::ranges::move(packets, std::back_inserter(waiting_));
    for (std::size_t i = 0; i < kMostEachPoll && !waiting_.empty(); ++i) {
        const std::string packet = std::move(waiting_.front());
        waiting_.pop_front();
        ReceiveMsg(packet);
        if (alive.expired() || !link_) return;
    }
    // A closed link is kept until its last packets are handled: 1200 waiting ones take three
    // polls, 500, 500 and 200, before disconnected() is called.
    if (!waiting_.empty() || link_->state() != Link::State::Closed) return;
    link_.reset();
    polling_.disconnect();
    disconnected();
}

void NetMgr::ReceiveMsg(std::string_view packet) {
    message envelope;
    if (!decode(packet, envelope)) return devLog("dropped {} bytes that are no message", packet.size());
    if (envelope.type.empty()) return;
    const auto alive = life_.alive();
    // Set before received() and the handler run, so that both find the cause of this very message.
    cause = std::move(envelope.cause);
    received(envelope.type);
    if (!findMessage(envelope.type)) return devLog("-----not register msg type: {}", envelope.type);
    if (!handlers.handle(envelope.type, envelope.data))
        return devLog("dropped a {} that doesn't decode", envelope.type);
    if (!alive.expired()) handled(envelope.type, envelope.data);
}

void NetMgr::send(std::string_view key, std::string data) {
    sent(key);
    if (link_) link_->send(encode(message{.type = std::string(key), .data = std::move(data)}));
}
