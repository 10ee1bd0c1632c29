/*
 * Puts a few small rows in place of the global tables while a test runs, and builds a village to
 * go with them. SetUp swaps the tables, fills in the rows, builds the indexes and then places the
 * first buildings; TearDown swaps back and indexes once more. A derived fixture that overrides
 * either of them has to call it as well, or the global tables are left in the wrong state.
 */
#pragma once

#include <gtest/gtest.h>

#include "player/building/building_deeds.h"

// A few small tables in place of the game's, so that the cases keep their figures when designers change theirs.
class VillageRules : public testing::Test {
protected:
    void SetUp() override {
        // Until TearDown, rows_ keeps the tables that were in force before.
        std::swap(rows_, g_CSVConfig);
        addBuilding(TOWN_HALL, 3,
                    {.CoverRect = 4,
                     .funtion1 = {GoldPurse, 2500},
                     .funtion2 = {WaterPurse, 2500},
                     .funtion3 = {OilPurse, 1000}});
        addBuilding(GOLD_STORAGE, 3, {.CoverRect = 3, .funtion1 = {GoldPurse, 1000}});
        addBuilding(GOLD_MINE, 6,
                    {.CoverRect = 3,
                     .CostGold = 1001,
                     .CostTime = {0, 0, 1, 0},
                     .funtion1 = {GoldAnHour, 100},
                     .funtion2 = {GoldHeld, 500}});
        addBuilding(ARMY_CAMP, 1, {.CoverRect = 4, .funtion1 = {TroopHousing, 20}});
        addBuilding(
            BARRACK, 2,
            {.CoverRect = 3, .CostTime = {0, 0, 1, 0}, .funtion1 = {TroopHousing, 60}, .funtion2 = {UnitsMade, 1, 2}});
        addBuilding(LABORATORY, 1, {.CoverRect = 3, .funtion1 = {TimePercent, 80}});
        addBuilding(SPELL_FACTORY, 1, {.CoverRect = 3, .funtion1 = {SpellsHeld, 3}, .funtion2 = {UnitsMade, 5000}});
        addBuilding(BUILDER_HUT, 1, {.CoverRect = 2});
        addBuilding(WALL, 12, {.CoverRect = 1, .CostGold = 10, .CostHolyWater = 7});
        addBuilding(CROSSBOW_TOWER, 1, {.CoverRect = 2, .repaire = {GOLD, 50, 100}});
        addBuilding(BOMB, 1, {.Type = TRAP_CATEGORY, .CoverRect = 1, .repaire = {GOLD, 100, 1}});
        addBuilding(906, 1,
                    {.Type = OBSTACLE_CATEGORY, .CoverRect = 2, .CostHolyWater = 40, .CostTime = {0, 0, 0, 30}});
        for (int type : {GOLD_MINE, WALL, BUILDER_HUT})
            g_CSVConfig.buildlimit.push_back({type, {3, 3, 3, 3, 3, 3, 3, 3, 3, 3}});
        g_CSVConfig.soldier = {
            {.id = 101, .level = 1, .housing_space = 1, .cost_type = GOLD, .cost_value = 25, .train_sec = 20},
            {.id = 201, .level = 1, .housing_space = 5, .cost_type = GOLD, .cost_value = 50, .train_sec = 10},
            {.id = 300, .level = 0}};
        g_CSVConfig.lab = {{.id = 102, .cost_type = GOLD, .cost_value = 100, .upgrade_time = {0, 1, 30, 0}}};
        g_CSVConfig.spell = {{.id = 500001, .level = 1, .cost_type = GOLD, .cost_value = 10, .cost_sec = 20}};
        // Has to follow the last row, because the indexes are built from what the tables hold at
        // this moment.
        index();

        // Leaves room for 100 more under the 2500 that the town hall's row gives as GoldPurse.
        add(TOWN_HALL, 1).gold = 2400;
        add(BUILDER_HUT, 1);
        resetPlayerResourse(village);
        village.serverTick = 1000;
    }
    void TearDown() override {
        std::swap(rows_, g_CSVConfig);
        // The indexes still reflect the small tables until they are built again.
        index();
    }

    BuildRecord& add(int type, int level) {
        // Ids follow from the count, so they are unique only as long as no building is removed.
        const int id = static_cast<int>(village.buildModel.buildList.size()) + 1;
        // Nine in a row, four apart, which is the widest CoverRect above: id 1 stands at (4, 4),
        // id 9 at (36, 4) and id 10 at (4, 8).
        const int x = 4 + (id - 1) % 9 * 4, y = 4 + (id - 1) / 9 * 4;
        return village.buildModel.buildList[id] = {
                   .serverId = id, .bId = type, .pos = getNumByMapPoint(x, y), .lev = level};
    }
    void pass(int seconds) {
        village.serverTick += seconds;
        accelerateTick(village.accelerateTimerList, seconds);
    }

    Village village;

private:
    static void addBuilding(int type, int levels, BuildRow row) {
        for (row.Level = 1; row.Level <= levels; ++row.Level) {
            row.id = type * 100 + row.Level;
            g_CSVConfig.build.push_back(row);
            // Raised after the row is stored, so level 1 has the cost as given: a gold mine costs
            // 1001, then 1011, and 1051 at level 6. A cost of 0 stays 0.
            for (int* cost : {&row.CostGold, &row.CostHolyWater}) *cost += *cost ? 10 : 0;  // each level costs more
        }
    }
    static void index() {
        g_CSVHashConfig.build.build(g_CSVConfig.build);
        g_CSVHashConfig.buildlimit.build(g_CSVConfig.buildlimit);
        g_CSVHashConfig.soldier.build(g_CSVConfig.soldier);
        g_CSVHashConfig.spell.build(g_CSVConfig.spell);
        g_CSVHashConfig.lab.build(g_CSVConfig.lab);
    }
    CSVConfig rows_;
};
