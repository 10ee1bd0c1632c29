// Windows open from layouts: the first time the file is read and arranged, afterwards only its widgets are made.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "core/io/files.h"
#include "engine/layout/ui.h"
#include "engine/widget/label.h"

namespace {
struct Made {
    Files files{std::filesystem::temp_directory_path() / "ui_bench", {PROJECT_DIR "/build/art", PROJECT_DIR}};
    Pictures pictures{files};
    Ui ui{files, pictures};
};

void firstWindow(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        auto made = std::make_unique<Made>();
        made->ui.load("res/ui/parts/award.json");  // fonts are open by then
        state.ResumeTiming();
        benchmark::DoNotOptimize(made->ui.load("res/ui/showcase.json"));
        state.PauseTiming();
        made.reset();
        state.ResumeTiming();
    }
}

void laterWindow(benchmark::State& state) {
    Made made;
    made.ui.load("res/ui/showcase.json");
    for (auto _ : state) benchmark::DoNotOptimize(made.ui.load("res/ui/showcase.json"));
}

void newText(benchmark::State& state) {
    Made made;
    Label label(made.ui);
    long long number = 1000000;
    for (auto _ : state) label.setNumber(++number);
}
}  // namespace

BENCHMARK(firstWindow)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK(laterWindow)->Unit(benchmark::kMillisecond);
BENCHMARK(newText)->Unit(benchmark::kMicrosecond);
