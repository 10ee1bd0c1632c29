#include "config/tables.h"
#include "core/io/files.h"
#include "core/log.h"

#include <benchmark/benchmark.h>

#include <filesystem>

// Everything that the start of the game waits for; the bar is 30 ms.
static void AllDesignTables(benchmark::State& state) {
    const Files files(std::filesystem::temp_directory_path() / "design_tables_bench", {PROJECT_DIR});
    for (auto _ : state) {
        const LogCapture quiet;
        InitCSVRead(files);
    }
}
BENCHMARK(AllDesignTables)->Unit(benchmark::kMillisecond);
