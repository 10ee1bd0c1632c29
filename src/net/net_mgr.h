#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/lifetime.h"
#include "core/signal.h"
#include "core/timers.h"
#include "net/codec.h"
#include "net/handlers.h"
#include "net/link.h"
#include "net/message_table.h"

// The client's one connection to the game server. Requests of the game go through Requests; only the login sends here.
class NetMgr {
public:
    Handlers handlers;
    Signal<std::string_view> sent, received;             // the key of each message, before anything is done with it
    Signal<std::string_view, std::string_view> handled;  // key and data, when its handler is through
    std::optional<std::string> cause;  // of the message at hand: as in its envelope. Not every server names it.
    Signal<> connected;                // once; what was sent before is lost
    Signal<> disconnected;             // once; nothing comes or leaves afterwards

    void connect(std::unique_ptr<Link> link);
    bool wasConnected() const { return stood_; }
    void ResvThread(Timers& timers);  // polls every 0.1 s from now on
    void poll();                      // what has come, in its order; the rest of a flood waits for the next polls

    template <class M>
    void SendMsg(const M& message) {
        send(keyOf<M>(), encode(message));
    }
    void ReceiveMsg(std::string_view packet);
    Link::State state() const { return link_ ? link_->state() : Link::State::Closed; }

private:
    void send(std::string_view key, std::string data);

    std::unique_ptr<Link> link_;
    std::deque<std::string> waiting_;  // packets that have come
    bool stood_ = false;               // the present link has been open
    Connection polling_;
    Lifetime life_;
};
