#include "common/calendar.h"

#include <ctime>

Date dateOf(std::int64_t unixSeconds) {
    const std::time_t time = static_cast<std::time_t>(unixSeconds);
    std::tm local{};
    localtime_r(&time, &local);
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday};
}

std::int64_t startOfMonth(Date date, int monthsLater) {
    std::tm local{};
    local.tm_year = date.year - 1900;
    local.tm_mon = date.month - 1 + monthsLater;
    local.tm_mday = 1;
    local.tm_isdst = -1;
    return std::mktime(&local);
}
