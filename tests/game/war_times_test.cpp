#include <gtest/gtest.h>

#include <utility>
#include <vector>

#include "ui/clan_war/war_windows.h"

namespace {

constexpr int hour = 3600, day = 86400, matched = 1000, end = matched + 2 * day;
using Cases = std::vector<std::pair<int, const char*>>;

TEST(WarTimes, APastWarsAgeIsNeverBelowNothing) {
    for (const auto& [since, text] :
         Cases{{-100, "0小时0分前"}, {5400, "1小时30分前"}, {day, "24小时0分前"}, {3 * day + 2 * hour, "3天前"}})
        EXPECT_EQ(timeSinceWar(matched, end + since), text);
}

TEST(WarTimes, EachDayIsCountedDownOnItsOwn) {
    for (const auto& [since, text] :
         Cases{{-10, "24H0M10S"}, {10, "23H59M50S"}, {day - 1, "0H0M1S"}, {day, "24H0M0S"}, {2 * day - 61, "0H1M1S"}})
        EXPECT_EQ(timeLeftOfWarDay(matched, matched + since), text);
}

TEST(WarTimes, AnAttackTellsWhatWasLeftOfTheWar) {
    for (const auto& [left, text] :
         Cases{{14 * hour + 59, "距联盟对战结束还有14小时0分钟"}, {-90, "距联盟对战结束还有0小时0分钟"}})
        EXPECT_EQ(timeLeftAfter({.end_time = end - left}, matched), text);
}

}  // namespace
