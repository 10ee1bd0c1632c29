#include "core/random.h"

#include <gtest/gtest.h>

#include <array>
#include <climits>

TEST(Random, CountedDrawsStayTheSameForRecordings) {
    const std::array<int, 6> recorded{drawOf(1, 0, 1, 100), drawOf(1, 1, 1, 100), drawOf(1, 2, 1, 100),
                                      drawOf(2, 0, 1, 100), drawOf(1, 0, 1, 6),   drawOf(1, 0, INT_MIN, INT_MAX)};
    EXPECT_EQ(recorded, (std::array<int, 6>{87, 37, 95, 90, 6, 1558455292}));
}

TEST(Random, ReachesBothBoundsEvenly) {
    Random random(5);
    std::array<int, 6> fromGenerator{}, fromCount{};
    for (std::uint64_t i = 0; i < 60'000; ++i) {
        ++fromGenerator.at(random.between(1, 6) - 1);
        ++fromCount.at(drawOf(i / 100, i % 100, 1, 6) - 1);
    }
    for (const auto& faces : {fromGenerator, fromCount})
        for (const int face : faces) EXPECT_NEAR(face, 10'000, 500);
}
