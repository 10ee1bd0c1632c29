#include "server/neighbour/neighbours.h"

#include <algorithm>
#include <set>

#include "common/level_row.h"
#include "hero/hero_config.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "server/clan/clan.h"
#include "server/neighbour/village_plan.h"
#include "server/role/names.h"
#include "support/design_tables.h"
#include "support/served_world.h"

using namespace server;

using Neighbours = ServedWorld;

TEST_F(Neighbours, EachHasASoundVillageOfHisOwnWithAnArmyAndHeroes) {
    std::set<std::string> names;
    std::set<std::set<std::pair<int, int>>> looks;
    ASSERT_EQ(world->accounts.all().size(), 60u);
    for (const Account* neighbour : world->accounts.all()) {
        SCOPED_TRACE(neighbour->id);
        const Village& village = neighbour->village;
        const Build_Model& model = village.buildModel;
        EXPECT_EQ(model.townHallLevel(), (neighbour->id - 2001) / 6 + 1);
        EXPECT_TRUE(isFitName(neighbour->name) && names.insert(neighbour->name).second);
        std::set<int> cells;
        std::set<std::pair<int, int>> look;
        for (const auto& [index, record] : model.buildList) {
            const BuildRow& row = *record.configData();
            ASSERT_TRUE(standsOnGrid(row, record.pos));
            for (const int cell : getRangeNumByNumAndRange(record.pos, row.CoverRect * row.CoverRect))
                ASSERT_TRUE(cells.insert(cell).second) << "building " << record.bId;
            look.emplace(record.bId, record.pos);
        }
        EXPECT_TRUE(looks.insert(look).second);
        for (const int type : {CLAN_CASTLE, HERO_HALL, GOLD_MINE, WATER_COLLECTOR}) EXPECT_TRUE(model.firstOf(type));
        EXPECT_GE(getCurTroopCapacity(village), 12 * model.townHallLevel());
        EXPECT_EQ(getCurTroopCapacity(village), getTotalTroopCapacity(village));
        EXPECT_GE(village.heroes.size(), 2u);
        for (const auto& [id, hero] : village.heroes) EXPECT_TRUE(GetAttributeCfg(hero.type_id, hero.level));
    }
}

TEST_F(Neighbours, AWallInAnExpeditionStandsAsPlannedWhereNoPlayerMayBuildOne) {
    const int wall = levelRow(WALL, 1);
    std::vector<ExpeditionVillageRow> plans = g_CSVConfig.jq_fb_map;
    for (ExpeditionVillageRow& plan : plans) plan.buildInfo.push_back({wall, getNumByMapPoint(1, 1)});
    const OtherRows walled(&CSVConfig::jq_fb_map, &CSVHashConfig::jq_fb_map, plans);
    const BuildList village = plannedVillage(1, 0);
    const auto found = std::ranges::find(village, int{WALL}, [](const auto& entry) { return entry.second.bId; });
    ASSERT_NE(found, village.end());
    EXPECT_EQ(found->second.lev, 1);
}

TEST_F(Neighbours, FiveClansHoldOneOfEachLevelAndOneAsksForAnApplication) {
    const auto clans = world->records<Clan>().all();
    ASSERT_EQ(clans.size(), 5u);
    EXPECT_EQ(std::ranges::count(clans, ON_APPROVAL, &Clan::joinType), 1);
    for (const Clan* clan : clans) {
        std::set<int> levels;
        int leaders = 0;
        for (const auto& [id, member] : clan->members) {
            levels.insert(account(id).village.buildModel.townHallLevel());
            leaders += member.job == LEADER;
            EXPECT_EQ(account(id).clan.value().clan_id, clan->id);
        }
        EXPECT_EQ(levels.size(), 10u);
        EXPECT_EQ(leaders, 1);
        EXPECT_TRUE(g_CSVHashConfig.clanflag.find(clan->flag));
    }
    EXPECT_EQ(world->records<Clan>().add().id, 6);
}

TEST_F(Neighbours, APlunderedOneIsRefilledAndATutorialTargetNeverChanges) {
    for (const auto id : {neighbourOf(6, 1), lastTutorialTarget}) {
        const Account before = account(id);
        ASSERT_GT(before.village.gold, 0);
        world->workFor(id, [](Session& session) {
            Village& village = session.account->village;
            costResourse(village, {GOLD, village.gold});
            village.armyCampMgr.troopList.clear();
            for (auto& [index, record] : village.buildModel.buildList)
                if (isHidden(record.bId)) record.state = brokenBit;
            session.account->trophy += 30;
        });
        pass(1);
        const Account& after = *world->accounts.current(id);
        EXPECT_EQ(after.village.gold, before.village.gold);
        EXPECT_EQ(after.village.armyCampMgr.troopList, before.village.armyCampMgr.troopList);
        for (const auto& [index, record] : after.village.buildModel.buildList) EXPECT_FALSE(record.isBroke());
        EXPECT_EQ(after.trophy, before.trophy + (isNeighbour(id) ? 30 : 0));
    }
}

TEST_F(Neighbours, TroopsCanBeDroppedWhereTheTutorialPoints) {
    for (const auto& [id, cell] :
         std::map<std::int64_t, MapPoint>{{1001, {16, 15}}, {1003, {22, 12}}, {1004, {12, 21}}, {1005, {16, 15}}}) {
        for (const auto& [index, record] : account(id).village.buildModel.buildList) {
            const MapPoint anchor = getMapPointByNum(record.pos);
            const int side = record.configData()->CoverRect;
            const auto near = [&](int at, int last) { return at >= last - side && at <= last + 1; };
            EXPECT_FALSE(near(cell.x, anchor.x) && near(cell.y, anchor.y)) << id << " building " << record.bId;
        }
    }
}
