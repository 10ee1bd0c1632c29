/*
 * Ties Unix seconds to local calendar dates: a moment becomes a Date, and a Date's month leads
 * back to a Unix time.
 */
#pragma once

#include <cstdint>

constexpr int secondsADay = 86400;

// The local date of a moment.
struct Date {
    int year = 1970, month = 1, day = 1;

    // month must be 1 to 12, because it indexes the table.
    constexpr int daysInMonth() const {
        constexpr int days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
        return month == 2 && year % 4 == 0 ? 29 : days[month - 1];
    }
    friend constexpr bool operator==(Date, Date) = default;
};
Date dateOf(std::int64_t unixSeconds);
std::int64_t nextMidnight(std::int64_t unixSeconds);
std::int64_t startOfMonth(Date date, int monthsLater = 0);  // Unix time
