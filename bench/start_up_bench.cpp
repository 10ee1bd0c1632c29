// What a player waits for: the window after the tap on the icon, the village after the login's reply.
#include <benchmark/benchmark.h>

#include "devtools/tours/local_play.h"

namespace {

// With the graphics library but without a screen.
void firstPicture(benchmark::State& state) {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    const auto folder = std::filesystem::temp_directory_path() / "start_up_bench";
    for (auto _ : state) {
        SystemClock clock;
        auto client = std::make_unique<Client>(clock, Random(1), ClientOptions{.folder = folder});
        client->play();
        state.PauseTiming();
        client.reset();
        state.ResumeTiming();
    }
}

void villageAfterTheReply(benchmark::State& state) {
    LocalPlay play;
    play.logIn();
    for (auto _ : state) {
        play.client.game->Manager->backHome();
        play.step();
    }
}

}  // namespace

BENCHMARK(firstPicture)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK(villageAfterTheReply)->Unit(benchmark::kMillisecond);
