#include <gtest/gtest.h>

#include "player/building/building_deeds.h"
#include "player/village_time.h"
#include "server/village/start_village.h"
#include "support/design_tables.h"

using namespace server;

namespace {

struct Goal {
    int building;
    bool isNew = false;
};

int freePlace(const Village& village, int type) {
    const BuildRow& row = *g_CSVHashConfig.build.find(type * 100 + 1);
    int pos = 1;
    while (!fits(village.buildModel.buildList, row, pos)) ++pos;
    return pos;
}

Missing pursue(Village& village, Goal goal) {
    Build_Model& model = village.buildModel;
    if (!goal.isNew) return startUpgrade(village, model.firstOf(goal.building)->serverId, 0);
    const Missing missing =
        placeBuilding(village, goal.building, freePlace(village, goal.building), model.nextBuildServerId);
    if (!missing) ++model.nextBuildServerId;
    return missing;
}

void collectAll(Village& village) {
    for (const auto& [id, record] : village.buildModel.buildList)
        if (resourceOfProducer(record.bId)) collect(village, id);
}

}  // namespace

// Without raids, rewards and a single gem: whoever only builds and looks in every few minutes.
TEST(FirstDay, APatientPlayerHasTownHall3BeforeTheEvening) {
    loadDesignTables();
    Account account;
    furnish(account, 0);
    Village& village = account.village;
    const auto hours = [&] { return static_cast<double>(village.serverTick) / 3600; };

    constexpr int lookIn = 300;
    for (const Goal goal : {Goal{WATER_COLLECTOR, true}, Goal{GOLD_MINE, true}, Goal{TOWN_HALL}, Goal{GOLD_MINE, true},
                            Goal{GOLD_STORAGE, true}, Goal{BARRACK}, Goal{GOLD_STORAGE}, Goal{TOWN_HALL}}) {
        while (pursue(village, goal) && hours() < 24) {
            passTime(village, village.serverTick + lookIn);
            collectAll(village);
        }
    }
    passTime(village, village.serverTick + 1200);
    EXPECT_EQ(village.buildModel.townHallLevel(), 3);
    EXPECT_LT(hours(), 5);
}
