#include "core/clock.h"

#include <ctime>

double SystemClock::steady() const {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

std::int64_t SystemClock::unixSeconds() const { return std::time(nullptr); }
