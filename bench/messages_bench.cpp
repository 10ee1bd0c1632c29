/*
 * Times the codec on one large login message, in both directions, and the registration of the
 * message sets by itself. The message is built once before each timed loop, and building it also
 * registers the sets, so this is done before the first encode.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "core/io/files.h"
#include "messages/role.h"
#include "net/codec.h"

namespace {
// What a full village sends at the login.
s2c_role_info fullAccount() {
    // As a static this runs at the first call and not again, however many benchmarks ask for the
    // message.
    static const auto lacking = RegisterPBFile(Files(std::filesystem::temp_directory_path()));
    s2c_role_info info{.base = {.id = 10001, .name = "石头村", .level = 90}, .gem = 1000};
    // The remainders vary the fields from record to record: number 45 begins with 15, 45, 6, 2.
    for (int i = 1; i <= 400; ++i)
        info.building.push_back({i % 31 + 1, i, i % 40 + 1, i / 40 + 1, 8, 0, 1000, 1000, 10});
    for (int i = 1; i <= 20; ++i) info.lab.push_back({i, 5});
    return info;
}
}  // namespace

static void encodeFullAccount(benchmark::State& state) {
    const auto info = fullAccount();
    for (auto _ : state) benchmark::DoNotOptimize(encode(info));
}
BENCHMARK(encodeFullAccount)->Unit(benchmark::kMicrosecond);

static void decodeFullAccount(benchmark::State& state) {
    const auto bytes = encode(fullAccount());
    for (auto _ : state) {
        // A new message in each pass makes decode fill empty lists, so the time includes their
        // growth.
        s2c_role_info info;
        benchmark::DoNotOptimize(decode(bytes, info));
    }
}
BENCHMARK(decodeFullAccount)->Unit(benchmark::kMicrosecond);

static void registerSets(benchmark::State& state) {
    const Files files(std::filesystem::temp_directory_path());
    for (auto _ : state) RegisterPBFile(files);
}
BENCHMARK(registerSets)->Unit(benchmark::kMillisecond);
