#include "core/timers.h"

#include <gtest/gtest.h>

#include <optional>

TEST(Timers, CallInTheOrderOfTheirTimes) {
    Timers timers;
    std::string order;
    const Connection third = timers.every(0.36, [&] { order += '3'; });
    const Connection once = timers.after(0.55, [&] { order += '1'; });
    const Connection tenth = timers.every(0.1, [&] { order += '.'; });
    const Connection frame = timers.eachFrame([&](double) { order += '|'; });
    timers.step(0.05);
    timers.step(0.95);
    EXPECT_EQ(order, "|...3..1..3...|");
}

TEST(Timers, BeatTenTimesASecondAtAnyFrameRate) {
    for (const int frames : {1, 7, 10, 60}) {
        Timers timers;
        int beats = 0;
        const Connection tenth = timers.every(0.1, [&] { ++beats; });
        for (int i = 0; i < frames; ++i) timers.step(1.0 / frames);
        EXPECT_EQ(beats, 10) << frames << " frames a second";
    }
}

TEST(Timers, ACallbackMayEndItselfStartOthersOrDestroyThemAll) {
    auto timers = std::make_optional<Timers>();
    int beats = 0, chained = 0;
    Connection beat, chain, end;
    beat = timers->every(1, [&] {
        if (++beats == 3) beat.disconnect();
    });
    chain = timers->after(1, [&] { chain = timers->after(1, [&] { ++chained; }); });
    timers->step(5);
    EXPECT_EQ(beats, 3);
    EXPECT_EQ(chained, 1);
    end = timers->after(1, [&] { timers.reset(); });
    timers->step(2);
}
