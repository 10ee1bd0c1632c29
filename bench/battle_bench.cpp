/*
 * Plays whole battles to their end with nothing drawn and times them. The design tables are loaded
 * and the setup is filled before the timed loop, and each pass then makes a new Battle from that
 * setup, so no pass inherits damage from the one before. The first benchmark places its troops and
 * steps the battle itself, while the second leaves both to raidFrom. Both report the destruction
 * reached as a counter beside the time.
 */
#include <benchmark/benchmark.h>

#include "../tests/support/battle_village.h"
#include "../tests/support/design_tables.h"
#include "battle/order/raider.h"

// 180 seconds of 200 units against a full village, without a screen.
static void wholeBattle(benchmark::State& state) {
    loadDesignTables();
    BattleSetup setup{.seed = 1};
    setup.defender.buildings = fullVillage();
    setup.defender.clanTroops = {{.type = 2, .num = 6, .level = 3}, {.type = 106, .num = 1, .level = 1}};
    setup.attacker.troops = {{.type = 1, .num = 80, .level = 5},
                             {.type = 2, .num = 80, .level = 5},
                             {.type = 4, .num = 30, .level = 5},
                             {.type = 8, .num = 10, .level = 1}};
    int steps = 0, broke = 0;
    for (auto _ : state) {
        Battle battle(setup);
        int x = 0;
        // x runs on across the troop types, so units fill columns 1 to 80 and then start again:
        // the 81st stands in column 1. Within a type, even units land on row 78 and odd ones on
        // row 3.
        for (const auto& troop : setup.attacker.troops)
            for (int i = 0; i < troop.num; ++i)
                battle.add({PlaceTroop{troop.level, troop.type, {1 + x++ % 80, i % 2 ? 3 : 78}}});
        while (battle.battleState() != Battle::Over) {
            battle.step();
            battle.takeEvents();
        }
        steps = battle.steps();
        broke = battle.battleBroke();
    }
    state.counters["steps"] = steps;
    state.counters["destroyed"] = broke;
}
BENCHMARK(wholeBattle)->Unit(benchmark::kMillisecond);

// Every kind of troop looks for its targets in its own way, so a mixed army shares the fewest searches.
static void mixedArmy(benchmark::State& state) {
    loadDesignTables();
    BattleSetup setup{.seed = 1};
    setup.defender.buildings = fullVillage();
    // Types 1 to 3 bring 30 units each and the other thirteen bring 2 each, which makes 116 units.
    for (const int type : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 100, 101, 102, 103, 105, 106})
        setup.attacker.troops.push_back({.type = type, .num = type <= 3 ? 30 : 2, .level = 3});
    for (auto _ : state) {
        Battle battle(setup);
        raidFrom(battle, 0);
        state.counters["destroyed"] = battle.battleBroke();
    }
}
BENCHMARK(mixedArmy)->Unit(benchmark::kMillisecond);
