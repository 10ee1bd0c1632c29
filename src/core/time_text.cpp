/*
 * Turns counts of seconds into Chinese texts for durations and ages, and a Unix time into a date.
 * The duration and age functions split the seconds with `Parts` and differ in the units they show
 * and in what they take for no time. Nothing here keeps state between calls; only the date depends
 * on the machine, through its time zone.
 */
#include "core/time_text.h"

#include <fmt/format.h>

#include <ctime>

namespace {
// Splits by remainders: of 93784 seconds 1 day leaves 7384, 2 hours leave 184, and those are 3
// minutes and 4 seconds.
struct Parts {
    explicit Parts(std::int64_t s)
        : days(s / 86400), hours(s % 86400 / 3600), minutes(s % 3600 / 60), seconds(s % 60) {}
    std::int64_t days, hours, minutes, seconds;
};
}  // namespace

std::int64_t getSecByDHMS(std::int64_t days, std::int64_t hours, std::int64_t minutes, std::int64_t seconds) {
    return days * 86400 + hours * 3600 + minutes * 60 + seconds;
}

std::string convertTimeAsDHMS(double seconds) {
    if (seconds == 0) return "无";
    const Parts time(static_cast<std::int64_t>(seconds));
    std::string text;
    if (time.days > 0) text += fmt::format("{}天", time.days);
    if (time.hours > 0) text += fmt::format("{}小时", time.hours);
    if (time.minutes > 0) text += fmt::format("{}分钟", time.minutes);
    if (time.seconds > 0) text += fmt::format("{}秒", time.seconds);
    return text;
}

std::string getFormatTimeStrBySec(double seconds) {
    // Zero is not caught here: it runs through to the last line as "0秒".
    if (seconds < 0) return "无";
    const Parts time(static_cast<std::int64_t>(seconds));
    if (time.days > 0) return fmt::format("{}天{}小时", time.days, time.hours);
    if (time.hours > 0) return fmt::format("{}小时{}分", time.hours, time.minutes);
    if (time.minutes > 0) return fmt::format("{}分{}秒", time.minutes, time.seconds);
    return fmt::format("{}秒", time.seconds);
}

std::string getTimeElapsedString(std::int64_t now, std::int64_t then) {
    // A `then` that lies ahead of `now` gives a negative difference and ends here too.
    if (now - then < 60) return "刚刚";
    const Parts time(now - then);
    if (time.days > 0) return fmt::format("{}天{}小时{}分钟之前", time.days, time.hours, time.minutes);
    if (time.hours > 0) return fmt::format("{}小时{}分钟之前", time.hours, time.minutes);
    return fmt::format("{}分钟之前", time.minutes);
}

std::string getDateBySec(std::int64_t unixSeconds) {
    const std::time_t time = unixSeconds;
    std::tm local{};
    localtime_r(&time, &local);
    // `std::tm` counts years from 1900 and months from 0.
    return fmt::format("{}-{:02}-{:02} {:02}:{:02}:{:02}", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                       local.tm_hour, local.tm_min, local.tm_sec);
}
