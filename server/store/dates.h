#pragma once

#include <cstdint>
#include <vector>

#include "core/type_layout.h"

// When a clock that was ahead is right again, the dates that it has left behind lie in the future. They are moved back:
// the moment that the world had reached becomes the true date, and what was still to come stays as far away as it was.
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

// Moves only dates after the true one: old letters and logs keep theirs. What is under way was worked out in the wrong
// time, and moves as a whole.
template <class T>
void moveDates(T& record, const SetBack& clock) {
    moveDates(layoutOf<T>(), &record, clock.now, clock.seconds);
}
void moveDates(Account& account, const SetBack& clock);
void moveDates(War& war, const SetBack& clock);

}  // namespace server
