#include "core/log.h"

#include <gtest/gtest.h>

TEST(Log, NamesAMissingThingOnceAndTakesTextAsItStands) {
    const LogCapture log;
    for (int frame = 0; frame < 3; ++frame) logOnce("a.png", "no picture {}", "a.png");
    logOnce("b.png", "no picture {}", "b.png");
    devLog("player {}", "{}%s");
    EXPECT_EQ(log.lines(), (std::vector<std::string>{"no picture a.png", "no picture b.png", "player {}%s"}));
}
