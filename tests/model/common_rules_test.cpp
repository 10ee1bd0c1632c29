#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "common/calendar.h"
#include "common/facing.h"
#include "common/formation.h"
#include "common/gem_price.h"
#include "common/grid.h"
#include "common/word_filter.h"

namespace {

struct P {
    double x, y;
};

Places places(std::initializer_list<MapPoint> points) { return {points.begin(), points.end()}; }

}  // namespace

TEST(Grid, NumbersCellsRowByRowAndKnowsItsBorder) {
    struct Case {
        MapPoint cell;
        int number;
    };
    for (auto [cell, number] : std::vector<Case>{{{1, 1}, 1}, {{40, 1}, 40}, {{1, 2}, 41}, {{40, 40}, 1600}}) {
        EXPECT_EQ(getNumByMapPoint(cell.x, cell.y), number);
        EXPECT_EQ(getMapPointByNum(number), cell);
    }
    for (auto [x, y] : std::vector<MapPoint>{{0, 5}, {41, 1}, {5, 41}, {5, 0}})
        EXPECT_EQ(getNumByMapPoint(x, y), noCell);
    for (int number : {0, -3, 1601, noCell}) EXPECT_EQ(getMapPointByNum(number), MapPoint{}) << number;
    EXPECT_EQ(getNumByTinyMapPoint(80, 80), 6400);
    EXPECT_EQ(getTinyMapPointByNum(81), (MapPoint{1, 2}));
}

TEST(Grid, AreasStayOnTheGrid) {
    using Cells = std::vector<int>;
    EXPECT_EQ(getRangeNumByNumAndRange(83, 9), (Cells{83, 82, 81, 43, 42, 41, 3, 2, 1}));
    EXPECT_EQ(getRangeNumByNumAndRange(83, 1), Cells{83});
    EXPECT_EQ(getRangeNumByNumAndRange(41, 4), (Cells{41, 1}));
    EXPECT_EQ(getRangeNumByNumAndRange(noCell, 4), Cells{});
    EXPECT_EQ(getPosListByCenterPosAndRange(42, 2), (Cells{1, 2, 3, 41, 42, 43, 81, 82, 83}));
    EXPECT_EQ(getPosListByCenterPosAndRange(1, 2), (Cells{1, 2, 41, 42}));
    EXPECT_EQ(getPosListByCenterPosAndRange(42, 0), Cells{});
    EXPECT_EQ(getPosListByCenterPosAndRange(42, 1'000'000).size(), 1600u);
    EXPECT_EQ(getRangeByCenter(MapPoint{5, 5}).front(), (Neighbour{124, 4, 4}));
    EXPECT_EQ(getRangeByCenter(MapPoint{5, 5}).back(), (Neighbour{164, 4, 5}));
    EXPECT_EQ(getRangeByCenter(1).front(), (Neighbour{-40, 0, 0}));
}

TEST(Facing, FollowsTheAngle) {
    for (auto [to, angle] : std::vector<std::pair<P, double>>{
             {{1, 1}, 45}, {{-1, 0}, 180}, {{0, -1}, 270}, {{1, -1}, 315}, {{-1, -1}, 225}, {{0, 0}, 270}, {{1, 0}, 0}})
        EXPECT_DOUBLE_EQ(pointToAngle(P{0, 0}, to), angle);

    for (auto [angle, facing] : std::vector<std::pair<double, int>>{{-5, 5},
                                                                    {22.5, 5},
                                                                    {22.6, 4},
                                                                    {90, 3},
                                                                    {112.6, 2},
                                                                    {180, 1},
                                                                    {225, 8},
                                                                    {270, 7},
                                                                    {337.5, 6},
                                                                    {337.6, 5},
                                                                    {360, 5},
                                                                    {361, 0}})
        EXPECT_EQ(jq_get_type_by_angle(angle), facing) << angle;
}

TEST(Facing, LineToAPointOutsideCrossesTheScreensEdge) {
    struct Case {
        P point;
        int l;
        P edge;
    };
    for (auto [p, l, edge] : std::vector<Case>{{{-100, 360}, 1, {0, 360}},
                                               {{640, 900}, 4, {640, 720}},
                                               {{640, -20}, 2, {640, 0}},
                                               {{2000, 360}, 3, {1280, 360}},
                                               {{0, -360}, 2, {320, 0}}}) {
        const EdgePoint found = getXLine(p.x, p.y);
        EXPECT_EQ(found.l, l);
        EXPECT_DOUBLE_EQ(found.x, edge.x);
        EXPECT_DOUBLE_EQ(found.y, edge.y);
    }
}

TEST(GemPrice, GrowsWithTheTimeLeft) {
    for (auto [seconds, gems] : std::vector<std::pair<double, int>>{{-5, 0},
                                                                    {0, 0},
                                                                    {0.5, 1},
                                                                    {60, 1},
                                                                    {60.5, 2},
                                                                    {61, 2},
                                                                    {600, 4},
                                                                    {1800, 11},
                                                                    {3599, 20},
                                                                    {3600, 21},
                                                                    {3600.5, 21},
                                                                    {7200, 31},
                                                                    {86400, 261},
                                                                    {86401, 261},
                                                                    {172800, 384},
                                                                    {604800, 1001}})
        EXPECT_EQ(countTimeNeedGem(seconds), gems) << seconds << " s";
    EXPECT_GT(countTimeNeedGem(14 * 86400), 1001);
}

TEST(GemPrice, GrowsWithTheAmountBought) {
    struct Case {
        PriceKind kind;
        std::vector<std::pair<int, int>> prices;
    };
    for (const auto& [kind, prices] : std::vector<Case>{{PriceKind::GoldOrWater,
                                                         {{0, 1},
                                                          {100, 1},
                                                          {212, 1},
                                                          {213, 2},
                                                          {1000, 5},
                                                          {1224, 5},
                                                          {1225, 6},
                                                          {10000, 25},
                                                          {100000, 125},
                                                          {1000000, 600},
                                                          {8001000, 2467},
                                                          {10000000, 3000}}},
                                                        {PriceKind::Oil,
                                                         {{1, 1},
                                                          {2, 1},
                                                          {3, 2},
                                                          {4, 2},
                                                          {5, 3},
                                                          {10, 5},
                                                          {100, 25},
                                                          {1000, 125},
                                                          {10000, 600},
                                                          {100000, 3000},
                                                          {200000, 5667},
                                                          {8001000, 213693}}}})
        for (auto [amount, gems] : prices) EXPECT_EQ(x_gem_exchange_resource(kind, amount), gems) << amount;
}

TEST(WordFilter, MasksWordsInTheOrderOfTheList) {
    const WordFilter filter("ab|b||.\r\nc|d\r\n");
    struct Case {
        const char *text, *masked;
        bool clean;
    };
    for (auto [text, masked, clean] : std::vector<Case>{
             {"xaby", "x*y", false}, {"ab b ab", "* * *", false}, {"c, d", "c, d", true}, {"a.", "a*", false}}) {
        EXPECT_EQ(filter.checkWord(text).text, masked);
        EXPECT_EQ(filter.checkWord(text).clean, clean);
        EXPECT_EQ(filter.isClean(text), clean);
    }
    EXPECT_TRUE(WordFilter("").isClean("ab"));
}

TEST(Formation, StandsOnBothSidesOfTheGap) {
    const int pattern[] = {4, 1, 7, 40, 37, 43}, extra[] = {31, 0};
    const Formation up = jq_transform_formation(pattern, Direction::Up, {10, 10}, extra);
    EXPECT_EQ(up.own, places({{10, 10}, {7, 10}, {13, 10}, {10, 14}, {7, 14}, {13, 14}}));
    EXPECT_EQ(up.opposing, places({{10, 5}, {7, 5}, {13, 5}, {10, 1}, {7, 1}, {13, 1}}));
    EXPECT_EQ(up.extraOwn, (Places{MapPoint{10, 13}, std::nullopt}));
    EXPECT_EQ(up.extraOpposing, (Places{MapPoint{10, 2}, std::nullopt}));

    const Formation left = jq_transform_formation(pattern, Direction::Left, {10, 10});
    EXPECT_EQ(left.own, places({{10, 10}, {10, 13}, {10, 7}, {14, 10}, {14, 13}, {14, 7}}));
    EXPECT_EQ(left.opposing, places({{5, 10}, {5, 13}, {5, 7}, {1, 10}, {1, 13}, {1, 7}}));
}

// Players live eight hours east of the tests' zone.
TEST(Calendar, DaysAndMonthsBeginAtLocalMidnight) {
    const std::string before = std::getenv("TZ");
    const auto moveTo = [](const char* zone) {
        setenv("TZ", zone, 1);
        tzset();
    };
    moveTo("CST-8");
    constexpr std::int64_t midnight = 1'751'299'200;  // 2025-07-01 00:00 there, 2025-06-30 16:00 UTC
    EXPECT_EQ(dateOf(midnight - 1), (Date{2025, 6, 30}));
    EXPECT_EQ(dateOf(midnight), (Date{2025, 7, 1}));
    EXPECT_EQ(nextMidnight(midnight - 1), midnight);
    EXPECT_EQ(nextMidnight(midnight), midnight + secondsADay);
    EXPECT_EQ(startOfMonth({2025, 6, 30}, 1), midnight);
    moveTo(before.c_str());
}
