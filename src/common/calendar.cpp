#include "common/calendar.h"

#include <ctime>

Date dateOf(std::int64_t unixSeconds) {
    const std::time_t time = static_cast<std::time_t>(unixSeconds);
    std::tm local{};
    localtime_r(&time, &local);
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday};
}

namespace {
// A month or day beyond the last runs on into the next year or month.
std::int64_t startOf(Date date) {
    std::tm local{};
    local.tm_year = date.year - 1900;
    local.tm_mon = date.month - 1;
    local.tm_mday = date.day;
    local.tm_isdst = -1;
    return std::mktime(&local);
}
}  // namespace

std::int64_t nextMidnight(std::int64_t unixSeconds) {
    const Date today = dateOf(unixSeconds);
    return startOf({today.year, today.month, today.day + 1});
}

std::int64_t startOfMonth(Date date, int monthsLater) { return startOf({date.year, date.month + monthsLater, 1}); }
