#include "soldier/walker.h"

#include <gtest/gtest.h>

#include <cmath>

#include "core/random.h"
#include "net/requests.h"
#include "player/building/building.h"
#include "scene/map/walk_grid.h"
#include "soldier/speech_bubble.h"
#include "soldier/village_life.h"
#include "support/design_tables.h"
#include "support/game_screen.h"

namespace {

constexpr double frame = 1.0 / 30;

// A cell is a point.
Vec2 pointOf(MapPoint cell) { return {static_cast<float>(cell.x), static_cast<float>(cell.y)}; }
MapPoint cellOf(Vec2 point) { return {static_cast<int>(std::lround(point.x)), static_cast<int>(std::lround(point.y))}; }

// Builders and villagers walk 4 cells a second.
struct Walkers : testing::Test {
    Walkers() {
        loadDesignTables();
        add(TOWN_HALL, 1, {20, 20});
    }
    int add(int type, int level, MapPoint cell) {
        const int id = static_cast<int>(model.buildList.size()) + 1;
        model.buildList[id] = {.serverId = id, .bId = type, .pos = getNumByMapPoint(cell.x, cell.y), .lev = level};
        grid.setPatherGrid(model);
        return id;
    }
    bool stepUntil(Walker& walker, double seconds, auto&& condition) {
        for (; seconds > 0 && !condition(); seconds -= frame) walker.step(frame);
        return condition();
    }

    Build_Model model;
    WalkGrid grid{model};
    Random random{3};
    WalkMap map{grid, pointOf, cellOf};
};

}  // namespace

TEST_F(Walkers, BuilderStrikesFiveBlowsAStandAndGoesHomeUnseen) {
    BuilderWalker builder(map, random, 4);
    int blows = 0;
    std::vector<int> blowsByStand;
    std::vector<MapPoint> stands;
    builder.struck = [&] {
        const MapPoint stand = cellOf(builder.place());
        if (stands.empty() || blowsByStand.back() == 5) {
            stands.push_back(stand);
            blowsByStand.push_back(0);
        }
        EXPECT_EQ(stand, stands.back());
        ++blowsByStand.back();
        ++blows;
    };
    EXPECT_TRUE(builder.atHome());
    builder.putOn({60, 60});
    builder.work(1, {37, 37});
    EXPECT_TRUE(stepUntil(builder, 120, [&] { return blows == 20; }));
    EXPECT_EQ(blowsByStand, (std::vector{5, 5, 5, 5}));

    builder.goHome({60, 59});
    EXPECT_EQ(builder.state(), Walker::Walking) << "whatever blow it was at";
    EXPECT_TRUE(stepUntil(builder, 60, [&] { return builder.atHome(); }));
    EXPECT_EQ(cellOf(builder.place()), (MapPoint{60, 59}));
    EXPECT_EQ(blows, 20);
}

TEST_F(Walkers, VillagerDancesAndRestsBeforeItStrollsOn) {
    VillagerWalker villager(map, random, 4);
    villager.putOn({50, 50});
    std::set<std::string> played;
    for (int i = 0; i < 12; ++i) {
        villager.stroll(1);
        ASSERT_TRUE(stepUntil(villager, 60, [&] { return villager.state() == Walker::Acting; }));
        played.emplace(villager.movement());
        EXPECT_FALSE(stepUntil(villager, 2, [&] { return villager.state() == Walker::Standing; })) << "rests";
        ASSERT_TRUE(stepUntil(villager, 5, [&] { return villager.state() == Walker::Standing; }));
    }
    EXPECT_EQ(played, (std::set<std::string>{"act", "ran"}));
}

TEST_F(Walkers, WhoIsLockedInHopsOverTheWall) {
    for (int i = 4; i <= 8; ++i)
        for (const MapPoint cell : {MapPoint{i, 4}, {i, 8}, {4, i}, {8, i}}) add(WALL, 1, cell);
    Walker soldier(map, random, 4);
    soldier.putOn({12, 12});
    soldier.walkTo({30, 12});
    float highest = 0;
    int hops = 0;
    for (double left = 30; left > 0 && soldier.state() != Walker::Standing; left -= frame) {
        const bool hopped = soldier.state() == Walker::Hopping;
        soldier.step(frame);
        hops += !hopped && soldier.state() == Walker::Hopping;
        highest = std::max(highest, soldier.height());
    }
    EXPECT_EQ(cellOf(soldier.place()), (MapPoint{30, 12}));
    EXPECT_EQ(hops, 1);
    EXPECT_GT(highest, 30);
    EXPECT_EQ(soldier.height(), 0);
}

TEST_F(Walkers, WhoFliesTakesTheStraightWay) {
    Walker swooper(map, random, 4, true);
    swooper.putOn({30, 50});
    swooper.walkTo({50, 24});
    while (swooper.state() != Walker::Standing) {
        swooper.step(frame);
        EXPECT_NEAR((swooper.place().x - 30) * 26, (50 - swooper.place().y) * 20, 1);
    }
    EXPECT_EQ(cellOf(swooper.place()), (MapPoint{50, 24}));
}

TEST_F(Walkers, WhoLeavesIsGoneOnArrivalAndHastensIfTold) {
    const auto timeToLeave = [&](double haste) {
        Walker soldier(map, random, 4);
        soldier.putOn({60, 60});
        soldier.leave({79, 60}, haste);
        double time = 0;
        for (; soldier.state() != Walker::Gone && time < 60; time += frame) soldier.step(frame);
        return time;
    };
    EXPECT_NEAR(timeToLeave(1), 19 / 4.0, 0.1);
    EXPECT_NEAR(timeToLeave(3), 19 / 12.0, 0.1);
}

TEST(VillageLife, GuardsStrollOnlyInTheOwnVillage) {
    loadDesignTables();
    GameScreen screen;
    MapArt art{screen.files, screen.pictures, screen.ui, screen.figures};
    Timers timers;
    NetMgr net;
    Requests requests{net, timers};
    for (const bool own : {true, false}) {
        Player player{screen.clock, requests};
        player.buildModel.buildList[1] = {.serverId = 1, .bId = HERO_HALL, .pos = getNumByMapPoint(20, 20), .lev = 1};
        player.watchHeroList = {{.hero_typeid = 50, .build_idx = 1, .level = 1}};
        Node& layer = screen.newScene();
        Random random{3};
        VillageLife life(art, random, player, {layer, pointOf, cellOf}, own);
        const Vec2 post = layer.children().back()->position();
        for (int i = 0; i < 300; ++i) life.mainTick(frame);
        EXPECT_EQ(layer.children().back()->position() != post, own);
    }
}

TEST(SpeechBubble, GoesWithWhoSpeaksAndBeginsWhereItHidesNothing) {
    GameScreen screen;
    MapArt art{screen.files, screen.pictures, screen.ui, screen.figures};
    Node& layer = *screen.stage.scene();
    Random random{3};
    const std::vector<std::string> lines{"您好"};
    SpeechBubble bubble(art, layer, random, lines);
    bubble.step(60, {10, 20});
    ASSERT_FALSE(layer.children().empty());
    const Node& shown = *layer.children().back();
    const Vec2 before = shown.position();
    bubble.step(frame, {40, 60});
    EXPECT_EQ(shown.position(), before + Vec2(30, 40));

    const std::size_t shownNodes = layer.children().size();
    SpeechBubble neighbour(art, layer, random, lines);
    neighbour.step(60, {90, 60});
    EXPECT_EQ(layer.children().size(), shownNodes) << "the first one's words would be hidden";
    neighbour.step(60, {400, 60});
    EXPECT_EQ(layer.children().size(), shownNodes + 1);
    neighbour.step(frame, {90, 60});
    EXPECT_EQ(layer.children().size(), shownNodes + 1) << "nobody breaks off in mid-sentence";
    neighbour.step(frame, {400, 60}, false);
    EXPECT_EQ(layer.children().size(), shownNodes) << "something is being placed";
}
