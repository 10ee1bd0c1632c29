#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "core/signal.h"

// Calls that wait for time to pass. Each ends with its Connection; a callback may end its own.
//
// Within a step, calls come in the order of their times: a timer of 0.01 s beats three times in a frame of 0.03 s.
// Whoever steps cuts long pauses (a phone that slept) down to a frame.
class Timers {
public:
    [[nodiscard]] Connection every(double seconds, std::function<void()> function);  // first after one interval
    [[nodiscard]] Connection after(double seconds, std::function<void()> function);
    [[nodiscard]] Connection eachFrame(std::function<void(double dt)> function);

    void step(double dt);
    void breakOff() { brokenOff_ = true; }  // from a callback: what is still due in this step waits for the next one

private:
    struct Timer : Listening {
        std::function<void()> function;
        double interval = 0;  // 0: once
    };
    struct Due {
        double time;
        std::uint64_t order;  // of two at the same time, the one set first comes first
        std::weak_ptr<Timer> timer;
    };

    Connection add(double seconds, double interval, std::function<void()> function);
    void schedule(double time, std::weak_ptr<Timer> timer);
    Due takeFirst();

    std::vector<Due> queue_;  // a heap, the next one in front
    double now_ = 0;
    std::uint64_t order_ = 0;
    bool brokenOff_ = false;
    Signal<double> frame_;
    Lifetime life_;
};
