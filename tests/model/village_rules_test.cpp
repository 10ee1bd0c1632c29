/*
 * Tests the rules of a village on the fixture's small one, which starts with 2400 gold in a town
 * hall that holds 2500. Orders such as building, upgrading, moving or training return a Missing,
 * which is false when the order was carried out; EXPECT_FALSE therefore means success, and the
 * field what names the reason for a refusal. Time moves only when a test calls pass, after which
 * the step functions hand over what has been finished. Most expected sums can be traced from the
 * starting gold and the prices in the test.
 */
#include <gtest/gtest.h>

#include "player/army/spells.h"
#include "player/army/training.h"
#include "support/small_village.h"

// Storing fills the town hall first and then shares the rest among the storages; paying empties
// the storages first and touches the town hall last.
TEST_F(VillageRules, AmountsAreSharedByTheStorages) {
    struct Case {
        std::vector<int> before;  // the town hall first, then storages of 1000
        int amount;               // stored, or paid when below 0
        std::vector<int> after;
        int left;
    };
    // In the first case 100 of the 300 fill the hall and 200 remain for two storages with room. An
    // even share is 100 each, but one takes only 10, so the other gets 190. Paying 11 from 5 and
    // 20 likewise takes 5 and 6. The last case shows that paying does not check the funds: the
    // hall drops to -5, so callers must check first.
    for (const auto& [before, amount, after, left] :
         std::vector<Case>{{{2400, 1000, 990, 0}, 300, {2500, 1000, 1000, 190}, 0},
                           {{2500, 0, 0, 0}, 2, {2500, 2, 0, 0}, 0},
                           {{2500, 1000, 1000}, 100, {2500, 1000, 1000}, 100},
                           {{2500}, 100, {2500}, 100},
                           {{100, 5, 20, 0}, -10, {100, 0, 15, 0}, 0},
                           {{100, 5, 20, 0}, -11, {100, 0, 14, 0}, 0},
                           {{0, 1, 9, 9, 9, 9}, -3, {0, 0, 7, 9, 9, 9}, 0},
                           {{100, 0, 0}, -50, {50, 0, 0}, 0},
                           {{10, 5}, -20, {-5, 0}, 0}}) {
        // The case is const, so the figures are changed in a copy. The stores point into this
        // vector, which must not grow from here on.
        auto stocks = before;
        std::vector<Store> storages;
        for (std::size_t i = 1; i < stocks.size(); ++i) storages.push_back({&stocks[i], 1000});
        if (amount < 0)
            payResourse({&stocks[0], 2500}, storages, -amount);
        else
            EXPECT_EQ(allocResourse({&stocks[0], 2500}, storages, amount), left);
        EXPECT_EQ(stocks, after) << amount;
    }
    // A storage of level 0 counts for neither stock nor room: only the 30 of the second are added
    // to the 2400, and the gold limit is 2500 + 1000.
    add(GOLD_STORAGE, 0).gold = 70;
    add(GOLD_STORAGE, 1).gold = 30;
    resetPlayerResourse(village);
    EXPECT_EQ(village.gold, 2430);
    EXPECT_EQ(getAllRam(village.buildModel.buildList), (Purse{3500, 2500, 1000}));
}

TEST_F(VillageRules, ProducersWorkAlikeInSmallAndLargeSteps) {
    // Both are copies, so the mine in the village stays untouched.
    BuildRecord small = add(GOLD_MINE, 1), large = small;
    // The mine yields 100 an hour, one gold in 36 seconds, so steps of one second must carry their
    // fractions or they would add up to nothing.
    for (int i = 0; i < 7200; ++i) produce(small, 1);
    produce(large, 7200);
    EXPECT_EQ(small.gold, 200);
    EXPECT_EQ(large.gold, 200);
    // At 100 an hour this product is 10^11, beyond a 32-bit int; the result must still stop at the
    // mine's limit of 500.
    produce(large, 1'000'000'000);
    EXPECT_EQ(large.gold, 500);

    village.accelerateTimerList[9] = {.serverId = 9, .lastTime = 10, .value = 2};
    EXPECT_EQ(workSeconds(village.accelerateTimerList, 9, 4), 8);
    // The boost covers 10 of the 30 seconds: 10 * 2 + 20 = 40.
    EXPECT_EQ(workSeconds(village.accelerateTimerList, 9, 30), 40);

    BuildRecord& mine = add(GOLD_MINE, 1);
    mine.gold = 300;
    Purse moved{};
    // The hall has room for 100 only, so the remaining 200 stay in the mine instead of being lost.
    EXPECT_FALSE(collect(village, mine.serverId, &moved));
    EXPECT_EQ(moved[0], 100);
    EXPECT_EQ(mine.gold, 200);
    EXPECT_EQ(village.gold, 2500);
}

TEST_F(VillageRules, ConstructionIsPaidAndHalfPaidBack) {
    EXPECT_FALSE(placeBuilding(village, GOLD_MINE, getNumByMapPoint(30, 30), 50));
    // The mine costs 1001. Stopping it later returns 500, half of that rounded down.
    EXPECT_EQ(village.gold, 1399);
    EXPECT_EQ(village.buildModel.find(50)->upgradeTime, 60);
    // The only builder is at work on the first mine.
    EXPECT_EQ(placeBuilding(village, GOLD_MINE, getNumByMapPoint(30, 20), 51).what, Missing::Builder);
    EXPECT_EQ(startUpgrade(village, 50).what, Missing::Busy);
    EXPECT_FALSE(stopUpgrade(village, 50));
    EXPECT_EQ(village.gold, 1899);
    // Stopping a first construction removes the building altogether.
    EXPECT_EQ(village.buildModel.find(50), nullptr);

    EXPECT_EQ(placeBuilding(village, GOLD_MINE, getNumByMapPoint(5, 5), 50).what, Missing::Place);   // on the town hall
    EXPECT_EQ(placeBuilding(village, GOLD_MINE, getNumByMapPoint(2, 30), 50).what, Missing::Place);  // half outside
    EXPECT_EQ(placeBuilding(village, BUILDER_HUT, getNumByMapPoint(30, 30), 50), (Missing{Missing::Gems, GEM, 250}));
    village.gem = 250;
    EXPECT_FALSE(placeBuilding(village, BUILDER_HUT, getNumByMapPoint(30, 30), 50));
    EXPECT_EQ(village.gem, 0);
    // A builder hut is paid in gems and stands at level 1 at once.
    EXPECT_EQ(village.buildModel.find(50)->lev, 1);
}

TEST_F(VillageRules, AnUpgradeEmptiesItsBuilding) {
    const int mine = add(GOLD_MINE, 5).serverId, barracks = add(BARRACK, 1).serverId;
    village.buildModel.find(mine)->gold = 450;
    analysisAccelerate(village.accelerateTimerList, mine, GOLD_MINE, village.serverTick);
    village.gold = 2400;
    EXPECT_FALSE(startUpgrade(village, mine));
    // The price leaves before the mine's gold comes in. Collected first, the 450 would have found
    // only 100 of room in the hall.
    EXPECT_EQ(village.gold, 2400 - 1051 + 450);
    EXPECT_EQ(village.buildModel.find(mine)->gold, 0);
    EXPECT_FALSE(boostOf(village.accelerateTimerList, mine));

    // The second builder allows an upgrade of the barracks while the mine is still at work.
    add(BUILDER_HUT, 1);
    queueSoldiers(village, barracks, 1, 4);
    EXPECT_EQ(village.gold, 1699);
    EXPECT_FALSE(startUpgrade(village, barracks));
    // The four queued soldiers cost 25 each and are paid back in full when the upgrade empties the
    // queue. The price of the upgrade itself does not come out of the gold.
    EXPECT_EQ(village.gold, 1799);
    EXPECT_TRUE(village.barrackMgr.getBarrack(barracks)->troopQueue.entries.empty());
    EXPECT_EQ(getMinTimeUpdateBuild(village.buildModel.buildList).serverId, mine);
    EXPECT_EQ(finishJob(village, mine), (Missing{Missing::Gems, GEM, 1}));
    EXPECT_FALSE(stopUpgrade(village, mine));
    // The refund is half the price, 525, and does not take back the 450 collected at the start.
    EXPECT_EQ(village.gold, 1799 + 1051 / 2);
}

TEST_F(VillageRules, WallsRiseTogetherUpToTheirLimit) {
    std::vector<int> walls;
    for (int level : {10, 11, 12, 3}) walls.push_back(add(WALL, level).serverId);
    EXPECT_EQ(lineWallPrice(village, walls, WATER), (Cost{WATER, 144}));
    // The refusal must leave the walls as they were, or the levels at the end would not fit.
    EXPECT_EQ(raiseWalls(village, walls, WATER), (Missing{Missing::Resource, WATER, 144}));
    EXPECT_FALSE(raiseWalls(village, walls, GOLD));
    // Only the walls of levels 10 and 3 rise, for 110 and 40. Those of 11 and 12 stay and add
    // nothing to the price.
    EXPECT_EQ(village.gold, 2400 - 110 - 40);
    std::vector<int> levels;
    for (int id : walls) levels.push_back(village.buildModel.find(id)->lev);
    EXPECT_EQ(levels, (std::vector<int>{11, 11, 12, 4}));
}

TEST_F(VillageRules, RepairsCostWhatLacks) {
    BuildRecord& tower = add(CROSSBOW_TOWER, 1);
    tower.bulletCount = 30;
    tower.state = brokenBit | secondAttackBit;
    const int trap = add(BOMB, 1).serverId;
    village.buildModel.find(trap)->state = brokenBit;
    // Only the trap is listed, although the tower is broken too.
    EXPECT_EQ(getAllBrokeBombList(village.buildModel), std::vector<int>{trap});
    EXPECT_EQ(repairPriceOf(tower), (Cost{GOLD, 35}));
    const int both[] = {tower.serverId, trap}, twice[] = {trap, trap};
    // An id given twice is refused and nothing is paid: the total below holds one repair of each,
    // 35 for the tower and 100 for the trap.
    EXPECT_TRUE(mend(village, twice));
    EXPECT_FALSE(mend(village, both));
    EXPECT_EQ(village.gold, 2400 - 135);
    EXPECT_EQ(tower.bulletCount, 100);
    // Mending clears the broken bit alone and keeps the chosen attack mode.
    EXPECT_EQ(tower.state, secondAttackBit);
    EXPECT_FALSE(switchAttackMode(village, tower.serverId));
    EXPECT_EQ(tower.weaponType(), 1);
}

TEST_F(VillageRules, BuildingsMoveTogetherOrNotAtAll) {
    const int a = add(GOLD_MINE, 1).serverId, b = add(GOLD_MINE, 1).serverId, rock = add(906, 1).serverId;
    const MapPoint atA = getMapPointByNum(village.buildModel.find(a)->pos),
                   atB = getMapPointByNum(village.buildModel.find(b)->pos);
    const p_building_pos onto[] = {{a, atB.x, atB.y}}, swap[] = {{a, atB.x, atB.y}, {b, atA.x, atA.y}},
                         stone[] = {{rock, 30, 30}};
    EXPECT_EQ(moveBuildings(village, onto).what, Missing::Place);
    EXPECT_EQ(moveBuildings(village, stone).what, Missing::Unknown);
    // Each building's target is still occupied by the other, so the check must disregard the old
    // places of all that move together.
    EXPECT_FALSE(moveBuildings(village, swap));
    EXPECT_EQ(getMapPointByNum(village.buildModel.find(a)->pos), atB);
}

TEST_F(VillageRules, BoostsShortenTraining) {
    struct Case {
        int begin, left;                        // of the boost, in seconds from the unit's start
        std::vector<std::pair<int, int>> ends;  // seen after `first` seconds, the unit ends at `second`
    };
    constexpr std::int64_t start = 100'000;
    // A unit takes 20 seconds and the boost works fourfold. Begun before the unit, it ends it at
    // 20 / 4 = 5. Begun at 8, it leaves 12 seconds of work that take 3, so the end is 11. With 2
    // seconds left it does 8 of the 20, and 2 + 12 gives 14. Seen later, only what is still left
    // of the boost counts, so the end moves to 17 and then 20.
    for (const auto& [begin, left, ends] : std::vector<Case>{
             {0, 0, {{0, 20}}}, {-60, 3600, {{2, 5}}}, {8, 7200, {{10, 11}}}, {-7198, 2, {{0, 14}, {1, 17}, {2, 20}}}})
        for (auto [seen, end] : ends) {
            // Only the boost that is running out counts down; the others outlast the unit anyway.
            const int now = left - (begin < -60 ? seen : 0);
            const BoostSpan boost =
                now > 0 ? BoostSpan{now * 1000LL, start + begin * 1000LL, 7'200'000, 4} : BoostSpan{};
            EXPECT_EQ(unitWork(start, 20'000, boost, start + seen * 1000).duration, end * 1000)
                << begin << " seen after " << seen;
        }
}

TEST_F(VillageRules, FinishedTroopsWaitForRoom) {
    add(ARMY_CAMP, 1);
    const int first = add(BARRACK, 1).serverId, second = add(BARRACK, 1).serverId;
    village.armyCampMgr.troopList = {{1, 17, 1}};
    EXPECT_EQ(canAddSoldier(village, first, 3, 1).what, Missing::Unknown);
    village.labMgr.technologyList = {{3, 0}};
    EXPECT_EQ(canAddSoldier(village, first, 3, 1).what, Missing::Research);
    // The queue holds 60 places. 61 soldiers of one place are too many, while 12 of five places
    // just fit.
    EXPECT_EQ(canAddSoldier(village, first, 1, 61).what, Missing::Place);
    // At 25 gold each the price would overflow a 32-bit int, and the answer must still be the lack
    // of room.
    EXPECT_EQ(canAddSoldier(village, first, 1, 1 << 30).what, Missing::Place);
    EXPECT_FALSE(canAddSoldier(village, first, 2, 12));
    queueSoldiers(village, first, 2, 1);
    queueSoldiers(village, second, 1, 2);

    pass(20);
    const auto left = runProduce(village);
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left[0].serverID, second);
    // This unit needs 5 places and finds 3, so it waits finished in its barracks without holding
    // up the other one.
    EXPECT_TRUE(getCurTrainSoldier(village, *village.barrackMgr.getBarrack(first))->isCompleted);
    // One of the two soldiers has joined the camp, making 18, and the other has its full 20
    // seconds ahead.
    EXPECT_EQ(trainingSeconds(village, *village.barrackMgr.getBarrack(second)), 20);
    EXPECT_EQ(numOf(village.armyCampMgr.troopList, 1), 18);

    takeTroops(village.armyCampMgr.troopList, 1, 18);
    EXPECT_EQ(runProduce(village).size(), 1u);
    // With the camp emptied the waiting unit moves in and fills 5 places.
    EXPECT_EQ(getCurTroopCapacity(village), 5);
    const int gold = village.gold;
    unqueueSoldiers(village, second, 1, 5);
    // Five are asked back but one is queued, so only its 25 gold return.
    EXPECT_EQ(village.gold, gold + 25);
}

TEST_F(VillageRules, SpellsAreBrewedOneAfterTheOther) {
    add(SPELL_FACTORY, 1);
    EXPECT_FALSE(queueSpells(village, 5000, 2));
    pass(100);
    EXPECT_TRUE(brewStep(village));
    EXPECT_FALSE(brewStep(village));  // the second one started just now
    // The second spell starts when the first is handed over, so the 80 seconds that passed beyond
    // the first one's 20 are not credited to it.
    EXPECT_EQ(getRemainTime(village), 20);
    EXPECT_FALSE(queueSpells(village, 5000, 1));
    EXPECT_EQ(queueSpells(village, 5000, 1).what, Missing::Place);
    finishSpellQueue(village);
    EXPECT_EQ(numOf(village.spellFactory.spellCompletedList, 5000), 3);
}

TEST_F(VillageRules, ResearchTakesTheLaboratorysShareOfItsTime) {
    EXPECT_EQ(beginResearch(village, 1), (Missing{Missing::Building, LABORATORY, 1}));
    add(LABORATORY, 1);
    EXPECT_FALSE(beginResearch(village, 1));
    EXPECT_EQ(beginResearch(village, 2).what, Missing::Busy);
    EXPECT_EQ(village.labMgr.endTime, 1000 + 4320);
    pass(3240);
    // 3240 of 4320 seconds are 75 percent.
    EXPECT_EQ(getCurUpgradeTech(village)->progress, 75);
    pass(1080);
    EXPECT_TRUE(getCurUpgradeTech(village)->isCompleted);
    // Finished research has to be handed over by this call, after which the laboratory is free
    // again.
    EXPECT_EQ(upgradeTechCompleted(village), 2);
    EXPECT_FALSE(village.labMgr.isBusy());
}
