#pragma once

#include <cstdint>

// Everybody takes the time from a Clock, so that a test can turn an hour forward in a second.
class Clock {
public:
    virtual ~Clock() = default;
    virtual double steady() const = 0;             // seconds; never goes back, counts while the device sleeps
    virtual std::int64_t unixSeconds() const = 0;  // calendar time
};

class SystemClock : public Clock {
public:
    double steady() const override;
    std::int64_t unixSeconds() const override;
};

class ManualClock : public Clock {
public:
    explicit ManualClock(std::int64_t start = 1'750'000'000) : start_(start) {}
    double steady() const override { return passed_; }
    std::int64_t unixSeconds() const override { return start_ + static_cast<std::int64_t>(passed_); }
    void advance(double seconds) { passed_ += seconds > 0 ? seconds : 0; }

private:
    std::int64_t start_;
    double passed_ = 0;
};
