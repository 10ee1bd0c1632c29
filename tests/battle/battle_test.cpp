#include "battle/battle.h"

#include <gtest/gtest.h>

#include "battle/build_class.h"
#include "battle/soldier_base.h"
#include "support/battle_village.h"
#include "support/design_tables.h"

namespace {

BattleSetup setupOf(BuildList village, Troops troops) {
    loadDesignTables();
    BattleSetup setup{.seed = 7};
    setup.defender.buildings = std::move(village);
    setup.attacker.troops = std::move(troops);
    return setup;
}

void runToEnd(Battle& battle) {
    while (battle.battleState() != Battle::Over) battle.step();
}

}  // namespace

TEST(Battle, ARecordingEndsInTheSameStateStepByStep) {
    BattleSetup setup = setupOf(fullVillage(), {{.type = 1, .num = 60, .level = 3},
                                                {.type = 2, .num = 40, .level = 3},
                                                {.type = 5, .num = 6, .level = 2},
                                                {.type = 8, .num = 2, .level = 1},
                                                {.type = 9, .num = 3, .level = 2},
                                                {.type = 4, .num = 5, .level = 3}});
    Battle live(setup);
    for (int i = 0; i < 40; ++i) live.step();  // a look around changes nothing
    std::vector<std::uint64_t> hashes;
    for (int i = 0; live.battleState() != Battle::Over; ++i) {
        if (i % 3 == 0 && i < 330) {
            const auto& left = live.troopsLeft();
            if (!left.empty())
                live.add({PlaceTroop{
                    left.front().level, left[static_cast<std::size_t>(i) % left.size()].type, {6 + i % 60, 4}}});
        }
        live.step();
        hashes.push_back(live.hash());
    }
    ASSERT_GT(live.battleBroke(), 10);

    std::string text;
    for (const Operation& operation : live.log()) text += textOf(operation) + ";";
    setup.isVedio = true;
    Battle replay(setup);
    for (const Operation& operation : readOperations(text)) replay.add(operation);
    for (std::size_t i = 0; i < hashes.size(); ++i) {
        replay.step();
        ASSERT_EQ(replay.hash(), hashes[i]) << "differs from step " << i + 1;
    }
    EXPECT_EQ(replay.battleStar(), live.battleStar());
}

TEST(Battle, WhoWins) {
    struct Case {
        const char* about;
        std::vector<Stands> village;
        int troop, count;
        int stars;
    };
    const Stands home{TOWN_HALL, 1, {20, 20}};
    const Case cases[]{
        {"ten men take a lonely cannon and the hall", {home, {CANNON, 1, {26, 20}}}, 1, 10, 3},
        {"one man doesn't", {home, {CANNON, 1, {26, 20}}}, 1, 1, 0},
        {"a cannon can't hit a dragon", {home, {CANNON, 5, {26, 20}}}, 9, 1, 3},
        {"rockets can",
         {home, {AIR_DEFENSE, 5, {26, 20}}, {AIR_DEFENSE, 5, {26, 24}}, {AIR_DEFENSE, 5, {22, 26}}},
         9,
         1,
         0},
        {"archers die under a mortar's shells",
         {home, {MORTAR, 5, {20, 26}}, {MORTAR, 5, {26, 26}}, {MAGE_TOWER, 5, {20, 16}}},
         2,
         8,
         0},
    };
    for (const Case& its : cases) {
        Battle battle(setupOf(villageOf(its.village), {{.type = its.troop, .num = its.count, .level = 1}}));
        for (int i = 0; i < its.count; ++i) battle.add({PlaceTroop{1, its.troop, {60, 40}}});
        runToEnd(battle);
        EXPECT_EQ(battle.battleStar(), its.stars)
            << its.about << ": " << battle.battleBroke() << " %, " << battle.battleTime() << " s left";
    }
}
