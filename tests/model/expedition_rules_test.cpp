#include "player/expedition/expedition_rules.h"

#include <gmock/gmock.h>

#include "player/expedition/expedition_awards.h"
#include "player/village.h"
#include "support/design_tables.h"

using testing::ElementsAre;
using enum CAN_ENTER_DUNGEON;

namespace {

class ExpeditionRulesTest : public testing::Test {
protected:
    static void SetUpTestSuite() { loadDesignTables(); }
    ExpeditionRulesTest() { setTownHall(10); }

    void setTownHall(int level) { village.buildModel.buildList[1] = {.serverId = 1, .bId = TOWN_HALL, .lev = level}; }
    void win(int first, int last, int stars = 3) {
        for (int id = first; id <= last; ++id) modifyExpeditionStar(state, id, stars);
    }

    DungeonMgr state{.curEnergy = 100};
    Village village;
    const ExpeditionRules rules{state, village};
};

}  // namespace

TEST_F(ExpeditionRulesTest, EnergyComesBackUpToItsMaximumAndTimeAtTheTopIsNotSavedUp) {
    struct Case {
        int energy, seconds, energyThen, countsFrom;
    };
    for (const Case& each : {Case{98, 300, 98, 0},
                             {98, 301, 99, 300},
                             {98, 601, 100, 600},
                             {98, 9000, 100, 8700},
                             {105, 9000, 105, 8700},
                             {0, 3001, 10, 3000}}) {
        DungeonMgr bar{.curEnergy = each.energy, .recoverTime = 0};
        EXPECT_EQ(recoverEnergy(bar, 0, each.seconds), each.energyThen > each.energy);
        EXPECT_EQ(bar.curEnergy, each.energyThen) << each.energy << " after " << each.seconds;
        EXPECT_EQ(bar.recoverTime, each.countsFrom) << each.energy << " after " << each.seconds;
    }
}

TEST_F(ExpeditionRulesTest, TheWayOpensWithVictoriesAndTheTownHall) {
    EXPECT_EQ(rules.getCurCanEnterDungeonId(DungeonType::Normal).id, 101);
    EXPECT_EQ(rules.getEliteExpeditionRemainCount(), 0);
    win(101, 108, 1);
    EXPECT_EQ(rules.getCurCanEnterDungeonId(DungeonType::Normal).id, 201);
    EXPECT_EQ(rules.getCurCanEnterDungeonId(DungeonType::Normal).page, 2);
    EXPECT_EQ(rules.getCurCanEnterDungeonId(DungeonType::Elite).id, 1101);
    addEnterExpedition(state, 1101, 2);
    EXPECT_EQ(rules.getCurCanEnterDungeonId(DungeonType::Elite).id, 1102);
    EXPECT_EQ(rules.getEliteExpeditionRemainCount(), 2 * 3 - 1);
    setTownHall(1);
    EXPECT_FALSE(rules.isDungeonUnlock(201));
}

TEST_F(ExpeditionRulesTest, ARefusalNamesItsFirstReason) {
    struct Case {
        int id, times, energy, gems;
        CAN_ENTER_DUNGEON entry, sweep;
    };
    win(101, 102);
    state.usedFreeTrustCount = 3;
    for (const Case& each : {Case{7, 1, 100, 99, ERROR_CONFIG, UNPASS},
                             {104, 1, 0, 99, UNLOCK, UNPASS},
                             {103, 1, 100, 99, CAN_ENTER, UNPASS},
                             {102, 10, 59, 99, ENERGY_NOT_ENOUGH, ENERGY_NOT_ENOUGH},
                             {102, 11, 100, 99, COUNT_LIMIT, COUNT_LIMIT},
                             {101, 16, 96, 80, CAN_ENTER, CAN_ENTER},
                             {101, 1, 100, 4, CAN_ENTER, GEM_NOT_ENOUGH}}) {
        state.curEnergy = each.energy;
        village.gem = each.gems;
        EXPECT_EQ(rules.canEnterDungeon(each.id, each.times), each.entry) << each.id << " x " << each.times;
        EXPECT_EQ(rules.canTrust(each.id, each.times), each.sweep) << each.id << " x " << each.times;
    }
}

TEST_F(ExpeditionRulesTest, SweepsAreBoundByFreeRunsEnergyAndEntriesUntilTheNextDay) {
    using Bounds = ExpeditionRules::SweepBounds;
    EXPECT_EQ(rules.getTrustCountInfo(101), (Bounds{3, 3, true}));
    EnterDungeonSucceed(state, 0, 102, 7, RunKind::Swept);
    EXPECT_EQ(state.usedFreeTrustCount, 3);
    EXPECT_EQ(rules.getTrustCountInfo(101), (Bounds{10, 16, false}));
    EXPECT_EQ(rules.getTrustCountInfo(102), (Bounds{3, 3, false}));
    EnterDungeonSucceed(state, 0, 4001, 5, RunKind::Fought);  // costs no energy, and was entered too often
    EXPECT_EQ(rules.getTrustCountInfo(4001), (Bounds{0, 0, false}));

    startExpeditionDay(state);
    EXPECT_EQ(rules.getEnterDungeonCount(102), 0);
    EXPECT_EQ(rules.getEnterDungeonCount(4001), 5);
    EXPECT_TRUE(rules.getTrustCountInfo(102).isFree);
}

TEST_F(ExpeditionRulesTest, AChestAsksForEveryStarOfItsOwnChapter) {
    win(1201, 1203);
    win(1204, 1204, 2);
    EXPECT_FALSE(rules.canTakenSectionAward(12));
    addEnterExpedition(state, 1204, 3);
    addEnterExpedition(state, 1204, 1);
    EXPECT_TRUE(rules.canTakenSectionAward(12));
    EXPECT_FALSE(rules.canTakenSectionAward(2));
    state.sectionList = {12};
    EXPECT_FALSE(rules.canTakenSectionAward(12));
}

TEST_F(ExpeditionRulesTest, AwardsAreListedOnceAndInOrder) {
    const ExpeditionRow& first = *getDungeonCSVConfig(101);
    EXPECT_THAT(mainDropsOf(first), ElementsAre(p_goods{10301, 0}, p_goods{4011, 0}));
    EXPECT_THAT(firstPassAwardOf(first),
                ElementsAre(p_goods{4011, 1}, p_goods{GEM, 20}, p_goods{WATER, 1150}, p_goods{GOLD, 1200}));
    EXPECT_TRUE(std::ranges::is_sorted(rareDropsOf(first), {}, &p_goods::type_id));
    EXPECT_THAT(sweptItemsOf({.item = {{4011, 1}, {77777, 1}, {4013, 1}, {4011, 2}}}),
                ElementsAre(p_goods{4013, 1}, p_goods{77777, 1}, p_goods{4011, 3}));
}
