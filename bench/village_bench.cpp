#include <benchmark/benchmark.h>

#include "../tests/support/design_tables.h"
#include "net/requests.h"
#include "player/building/building_rules.h"
#include "player/player.h"
#include "player/village_time.h"

namespace {

// 400 buildings of every kind, with jobs, queues and boosts running.
struct FullVillage {
    FullVillage() {
        loadDesignTables();
        for (int id = 1; id <= 400; ++id) {
            const int type = id <= 2 ? id : id <= 250 ? int(WALL) : 3 + id % 14;
            player.buildModel.buildList[id] = {.serverId = id, .bId = type, .pos = id * 3, .lev = 5};
            if (type == BARRACK) player.barrackMgr.barrackList[id] = {id, {0, {{1, 40}, {2, 10}}}};
        }
        player.buildModel.find(300)->upgradeTime = 1'000'000;
        setSystemTime(player, 1'750'000'000);
    }
    ManualClock clock;
    Timers timers;
    NetMgr net;
    Requests requests{net, timers};
    Player player{clock, requests};
};

void secondOfAFullVillage(benchmark::State& state) {
    FullVillage village;
    for (auto _ : state) {
        village.clock.advance(1);
        playerTick(village.player);
    }
}

void frameBetweenTwoSeconds(benchmark::State& state) {
    FullVillage village;
    for (auto _ : state) playerTick(village.player);
}

void aWeekAway(benchmark::State& state) {
    FullVillage away;
    for (auto _ : state) {
        Village village = away.player;
        passTime(village, village.serverTick + 7 * 86400);
    }
}

BENCHMARK(secondOfAFullVillage);
BENCHMARK(frameBetweenTwoSeconds);
BENCHMARK(aWeekAway)->Unit(benchmark::kMillisecond);

}  // namespace
