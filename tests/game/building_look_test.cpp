#include <gtest/gtest.h>

#include "build/build_movements.h"
#include "net/requests.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "player/player.h"
#include "support/design_tables.h"

namespace {

class BuildingLook : public testing::Test {
protected:
    BuildingLook() { loadDesignTables(); }

    BuildRecord& add(int type, int level) {
        const int id = static_cast<int>(player.buildModel.buildList.size()) + 1;
        return player.buildModel.buildList[id] = {.serverId = id, .bId = type, .pos = 50 * id, .lev = level};
    }
    BuildLook look(const BuildRecord& record) { return lookOf(player, record); }

    ManualClock clock;
    Timers timers;
    NetMgr net;
    Requests requests{net, timers};
    Player player{clock, requests};
};

}  // namespace

TEST(BuildMovements, ShowTypeLevelAndWork) {
    struct {
        BuildLook look;
        const char* movement;
        bool runs;
    } const cases[] = {
        {{.type = TOWN_HALL, .level = 0}, "gn_b1", false},
        {{.type = ARROW_TOWER, .level = 3}, "fy_jt03", true},
        {{.type = ARROW_TOWER, .level = 12}, "fy_jt12", true},
        {{.type = CLAN_CASTLE, .level = 1}, "gn_s0", true},
        {{.type = CLAN_CASTLE, .level = 5}, "gn_s4", true},
        {{.type = CLAN_CASTLE, .level = 5, .broken = true}, "gn_sp2", true},
        {{.type = GOLD_MINE, .level = 2, .working = true}, "zy_k2_run", true},
        {{.type = GOLD_STORAGE, .level = 2, .fill = 3}, "zy_t2_run", false},
        {{.type = WATER_COLLECTOR, .level = 2, .working = true}, "zy_t2", true},
        {{.type = BOMB, .level = 9}, "xh_yz3", true},
        {{.type = OPEN_TRAP, .level = 1}, "", false},
        {{.type = 959, .level = 1}, "ty5_hc", false},
    };
    for (const auto& [look, movement, runs] : cases) {
        EXPECT_EQ(movementOf(look).name, movement);
        EXPECT_EQ(movementOf(look).runs, runs) << movement;
    }
}

TEST_F(BuildingLook, ShowsTheShareOfWorkThatIsLeft) {
    BuildRecord& hall = add(TOWN_HALL, 5);
    const int whole = getSecByDHMS(g_CSVHashConfig.build.find(106)->CostTime);
    hall.upgradeTime = whole / 4;
    EXPECT_EQ(look(hall).job, (BuildJob{BuildJob::Upgrade, whole / 4, 25, false, ""}));
    hall.upgradeTime = 0;
    EXPECT_EQ(look(hall).job, BuildJob{});
}

TEST_F(BuildingLook, StoragesFillInFiveSteps) {
    BuildRecord& storage = add(GOLD_STORAGE, 1);
    const int capacity = functionValue(*storage.configData(), GoldPurse);
    for (const auto& [percent, fill] : {std::pair{0, 0}, {19, 0}, {20, 1}, {59, 2}, {80, 4}, {100, 4}, {120, 4}}) {
        storage.gold = capacity * percent / 100;
        EXPECT_EQ(look(storage).fill, fill) << percent << " %";
    }
}

TEST_F(BuildingLook, ProducersOfferWhatIsWorthATap) {
    add(GOLD_STORAGE, 1);
    BuildRecord& mine = add(GOLD_MINE, 1);
    const int least = holdingOf(*mine.configData()) / 200;
    struct {
        int stock, level;
        BuildLook::Goods goods;
    } const cases[] = {{0, 1, BuildLook::Little},
                       {least, 1, BuildLook::Little},
                       {least + 2, 1, BuildLook::Ready},
                       {least + 2, 0, BuildLook::Little}};
    for (const auto& [stock, level, goods] : cases) {
        mine.gold = stock;
        mine.lev = level;
        EXPECT_EQ(look(mine).goods, goods) << stock << " at level " << level;
    }
    mine.lev = 1;
    mine.gold = 500;
    player.gold = getAllRam(player.buildModel.buildList)[0];
    EXPECT_EQ(look(mine).goods, BuildLook::NoRoom);
    mine.upgradeTime = 60;
    const BuildLook visited = lookOf(player, mine, false);
    EXPECT_EQ(visited.goods, BuildLook::Little) << "a visitor collects nothing";
    EXPECT_EQ(visited.job.kind, BuildJob::None);
}

TEST_F(BuildingLook, AFactoryHoldsTheSpellsThatAreReady) {
    const BuildRecord& factory = add(SPELL_FACTORY, 3);
    player.spellFactory.spellCompletedList = {{5000, 1, 1}};
    player.spellFactory.spellCreatingList.add(5000, 2, 0);
    EXPECT_EQ(look(factory).held, 1);
}

TEST_F(BuildingLook, AsksForWhatThePlayerMayDo) {
    const BuildRecord& castle = add(CLAN_CASTLE, 2);
    EXPECT_EQ(look(castle).tag, BuildLook::NoTag) << "without a clan";
    player.clanData = p_clan_brief{.clan_id = 1};
    EXPECT_EQ(look(castle).tag, BuildLook::MayRequest);
    player.requestCDTime = 60;
    EXPECT_EQ(look(castle).tag, BuildLook::CoolingDown);
    player.clanTroopList[101] = {1, 1000, 1};
    EXPECT_EQ(look(castle).tag, BuildLook::CastleFull);

    BuildRecord& laboratory = add(LABORATORY, 1);
    EXPECT_EQ(look(laboratory).tag, BuildLook::NoResearch);
    laboratory.upgradeTime = 60;
    EXPECT_EQ(look(laboratory).tag, BuildLook::NoTag);
}
