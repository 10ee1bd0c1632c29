/*
 * Runs callbacks at their due times, from a heap that `step` empties as far as the frame reaches.
 * The queue holds timers weakly and the `Connection` is given the owning pointer, so an entry
 * whose timer is gone or switched off is dropped when its turn comes. Frame callbacks follow after
 * the timers of the step.
 */
#include "core/timers.h"

#include <algorithm>

namespace {
constexpr double kRounding = 1e-9;  // ten steps of 0.1 s are one of 1 s

// The heap functions keep the greatest in front, so the comparison is turned round to have the
// earliest there.
auto later = [](const auto& a, const auto& b) { return a.time != b.time ? a.time > b.time : a.order > b.order; };
}  // namespace

Connection Timers::every(double seconds, std::function<void()> function) {
    // `step` takes an interval of 0 as "once", so such a beat is tied to the frames instead.
    if (seconds <= 0) return eachFrame([function = std::move(function)](double) { function(); });
    return add(seconds, seconds, std::move(function));
}

Connection Timers::after(double seconds, std::function<void()> function) {
    return add(seconds, 0, std::move(function));
}

Connection Timers::add(double seconds, double interval, std::function<void()> function) {
    auto timer = std::make_shared<Timer>();
    timer->function = std::move(function);
    timer->interval = interval;
    schedule(now_ + seconds, timer);
    return Connection(std::move(timer));
}

void Timers::schedule(double time, std::weak_ptr<Timer> timer) {
    queue_.push_back({time, order_++, std::move(timer)});
    std::ranges::push_heap(queue_, later);
}

Timers::Due Timers::takeFirst() {
    std::ranges::pop_heap(queue_, later);
    Due first = std::move(queue_.back());
    queue_.pop_back();
    return first;
}

Connection Timers::eachFrame(std::function<void(double dt)> function) { return frame_.connect(std::move(function)); }

void Timers::step(double dt) {
    const auto life = life_.alive();
    const double until = now_ + dt;
    brokenOff_ = false;
    while (!queue_.empty() && queue_.front().time <= until + kRounding) {
        const Due due = takeFirst();
        const auto timer = due.timer.lock();
        if (!timer || !timer->on) continue;
        // Timers set inside the callback count from this moment, not from the end of the frame.
        now_ = due.time;
        if (timer->interval > 0)
            schedule(due.time + timer->interval, timer);
        else
            timer->on = false;
        timer->function();
        // The callback may have destroyed this object, so `life` is asked before a member is read.
        if (life.expired() || brokenOff_) return;
    }
    now_ = until;
    frame_(dt);
}
