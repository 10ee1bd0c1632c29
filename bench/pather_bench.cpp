/*
 * Times path searches on an 80 by 80 grid that is built once, with the start and the end moved in
 * each pass.
 */
#include <benchmark/benchmark.h>

#include <string>

#include "pather/pather.h"

// A village's path grid: blocks of buildings with lanes between them.
static void pathAcrossTheVillage(benchmark::State& state) {
    std::string map(80 * 80, 'A');
    // Blocks are six cells wide with lanes of three: x 9 to 14 is a block and 15 to 17 a lane.
    for (int y = 8; y < 72; ++y)
        for (int x = 8; x < 72; ++x)
            if (x % 9 < 6 && y % 9 < 6) map[static_cast<std::size_t>(y * 80 + x)] = 'F';
    Pather pather(map, {80, 80});
    int turn = 0;
    for (auto _ : state) {
        ++turn;
        // The start repeats after 60 turns and the end after 50, so the same pair comes back after
        // 300.
        benchmark::DoNotOptimize(pather.getPoints({7 + turn % 60, 6}, {70 - turn % 50, 74}).size());
    }
}
BENCHMARK(pathAcrossTheVillage)->Unit(benchmark::kMicrosecond);
