#pragma once

#include <cstdint>
#include <vector>

#include "core/type_layout.h"

// What becomes of the dates that a clock which was ahead has left behind, once it is right again: the moment that the
// world had reached is called by its true date, and everything that was still to come keeps its distance.
namespace server {

struct Account;
struct War;

struct SetBack {
    std::int64_t now = 0;      // the true date
    std::int64_t seconds = 0;  // by which the world was ahead of it
};

// Days, as one number each, that have begun while the clock was ahead, so that they don't begin again.
using DaysAhead = std::vector<int>;
int dayOf(std::int64_t moment);
// Takes in the day that the world had reached, unless it is farther than a month: by then nobody would know why its
// gifts don't come.
void noteDayAhead(DaysAhead& days, std::int64_t reached, std::int64_t now);

// No other number that is saved is as large as a date, in seconds or milliseconds. The ids end before it.
constexpr std::int64_t earliestDate = 1'000'000'000;
void moveDates(const TypeLayout& type, void* value, std::int64_t after, std::int64_t seconds);

// Old letters and logs keep their true dates. What is under way was worked out in the wrong time, and moves as a whole.
template <class T>
void moveDates(T& record, const SetBack& clock) {
    moveDates(layoutOf<T>(), &record, clock.now, clock.seconds);
}
void moveDates(Account& account, const SetBack& clock);
void moveDates(War& war, const SetBack& clock);

}  // namespace server
