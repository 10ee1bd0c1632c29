#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "core/connection.h"
#include "core/lifetime.h"

// Calls everybody who listens, in the order in which they came.
//
// A listener may disconnect itself or others, connect more (they hear the next call), call the signal again,
// or destroy the signal (the rest then hear nothing).
template <class... Args>
class Signal {
public:
    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;
    ~Signal() { state_->listeners.clear(); }

    [[nodiscard]] Connection connect(std::function<void(Args...)> function) {
        auto& listeners = state_->listeners;
        if (state_->calls == 0 && listeners.size() == listeners.capacity()) state_->forgetTheGone();
        auto listener = std::make_shared<Listener>();
        listener->function = std::move(function);
        listeners.push_back(listener);
        return Connection(std::move(listener));
    }

    void operator()(Args... args) {
        const Call call(state_);
        const auto& listeners = call.state->listeners;
        const std::size_t count = listeners.size();
        for (std::size_t i = 0; i < count && i < listeners.size(); ++i) {
            const auto listener = listeners[i].lock();  // holds the captures until the listener returns
            if (listener && listener->on) listener->function(args...);
        }
    }

private:
    struct Listener : Listening {
        std::function<void(Args...)> function;
    };
    struct State {
        std::vector<std::weak_ptr<Listener>> listeners;  // their Connections own them
        int calls = 0;

        void forgetTheGone() {
            std::erase_if(listeners, [](const auto& listener) { return listener.expired(); });
        }
    };
    struct Call {
        explicit Call(std::shared_ptr<State> s) : state(std::move(s)) { ++state->calls; }
        ~Call() {
            if (--state->calls == 0) state->forgetTheGone();
        }
        std::shared_ptr<State> state;
    };

    std::shared_ptr<State> state_ = std::make_shared<State>();
};
