/*
 * Times four small core operations by themselves: a step of many timers, a signal's call, a
 * counted random draw and the search for a file. Listeners and timers are set up before the timed
 * loop. What the operations yield goes to DoNotOptimize, so that the compiler can't drop the work.
 */
#include <benchmark/benchmark.h>

#include "core/io/files.h"
#include "core/random.h"
#include "core/signal.h"
#include "core/timers.h"

// The timers of a village with its windows: what each frame costs before anything is drawn.
static void frameWithAThousandTimers(benchmark::State& state) {
    Timers timers;
    Connections all;
    int beats = 0;
    // The periods run from 0.1 to 2.098 seconds, so the timers drift apart instead of all falling
    // due in one step.
    for (int i = 0; i < 1000; ++i) all += timers.every(0.1 + i * 0.002, [&] { ++beats; });
    for (auto _ : state) timers.step(1.0 / 60);
    benchmark::DoNotOptimize(beats);
}
BENCHMARK(frameWithAThousandTimers);

static void signalToAHundredListeners(benchmark::State& state) {
    Signal<int> signal;
    Connections all;
    int heard = 0;
    for (int i = 0; i < 100; ++i) all += signal.connect([&](int n) { heard += n; });
    for (auto _ : state) signal(1);
    benchmark::DoNotOptimize(heard);
}
BENCHMARK(signalToAHundredListeners);

static void countedDraw(benchmark::State& state) {
    std::uint64_t count = 0;
    // The count rises with each pass, so no two draws have the same arguments.
    for (auto _ : state) benchmark::DoNotOptimize(drawOf(7, ++count, 1, 100));
}
BENCHMARK(countedDraw);

static void findAFile(benchmark::State& state, const char* name) {
    const Files files("/nowhere");
    for (auto _ : state) benchmark::DoNotOptimize(files.find(name));
}
BENCHMARK_CAPTURE(findAFile, shipped, "res/data/equip.csv");
BENCHMARK_CAPTURE(findAFile, missing, "missing.png");
