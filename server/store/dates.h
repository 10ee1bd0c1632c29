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

// The last local days that have begun, as one number each, in the order of their dates. A moment alone doesn't tell its
// day: that changes with the time zone. And a day that began while the clock was ahead must not begin again.
using DaysBegun = std::vector<int>;
int dayOf(std::int64_t moment);
constexpr bool areInOneMonth(int day, int other) { return day / 100 == other / 100; }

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
