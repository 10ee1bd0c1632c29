// The scene of a fight: 200 units against everything that the highest town hall allows, all of it in sight.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>

#include "devtools/sample_fight.h"
#include "devtools/tours/local_play.h"
#include "engine/draw/renderer.h"
#include "game.h"
#include "resource_manager.h"
#include "scene/battle/replay_scene.h"
#include "scene/scenes.h"

namespace {

constexpr double frame = 1 / 60.0;

struct Fight {
    Fight() {
        play.logIn();
        recording = sampleFight();
    }
    // Straight onto the stage, without the mist.
    std::unique_ptr<ReplayScene> show() {
        auto scene = std::make_unique<ReplayScene>(*play.client.game, recording);
        play.client.stage.runScene(scene->root());
        return scene;
    }

    LocalPlay play;
    ReplayData recording;
};

Fight& fight() {
    // Never destroyed: as a static it would end after others that its server needs to save.
    static Fight& fight = *std::make_unique<Fight>().release();
    return fight;
}

void drawOn(Renderer& renderer, Stage& stage) {
    renderer.begin(designSize);
    stage.draw(renderer);
    renderer.end();
}

// The ten seconds after the last troop has landed, with every skill and spell; the rules' own steps are part of it.
void frameInTheThickOfIt(benchmark::State& state) {
    Stage& stage = fight().play.client.stage;
    const auto scene = fight().show();
    Renderer renderer(nullptr);
    for (double passed = 0; passed < 8; passed += frame) stage.step(frame);
    state.counters["units"] = static_cast<double>(scene->battle().field().soldierList.size());
    for (auto _ : state) {
        stage.step(frame);
        drawOn(renderer, stage);
    }
    state.counters["quads"] = renderer.statistics().quads;
    Renderer& device = fight().play.client.display.renderer();  // sheets share their pages only on a device
    drawOn(device, stage);
    state.counters["draw calls"] = device.statistics().drawCalls;
}

void makeScene(benchmark::State& state) {
    fight();
    for (auto _ : state) benchmark::DoNotOptimize(fight().show());
}

double residentMegabytes() {
    double all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / (1 << 20);
}

// The first round of villages makes the pages that the largest fight needs. After it nothing may grow.
void memoryOverFiftyFights(benchmark::State& state) {
    LocalPlay play;
    play.logIn();
    Game& game = *play.client.game;
    Renderer& device = play.client.display.renderer();
    const auto watch = [&](int seconds) {
        for (int step = 1; step <= 10 * seconds; ++step) {
            play.step(0.1);
            if (step % 25 == 0) drawOn(device, play.client.stage);
        }
    };
    std::vector<ReplayData> fights;
    for (const int townHall : {2, 5, 9, 3, 7, 10, 4}) fights.push_back(sampleFight(townHall));
    std::size_t fought = 0;
    for (auto _ : state) {
        const ReplayData& next = fights[fought++ % fights.size()];
        game.ResManager->resStartBattle(&next.attacker, next.defender);
        game.Manager->runScene(replay_scene, next);
        watch(15);
        game.Manager->runScene(village_scene);
        watch(5);
        if (fought == fights.size() + 1) state.counters["MB after 8"] = residentMegabytes();
    }
    state.counters["MB after 50"] = residentMegabytes();
}

}  // namespace

BENCHMARK(frameInTheThickOfIt)->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK(makeScene)->Unit(benchmark::kMillisecond);
BENCHMARK(memoryOverFiftyFights)->Iterations(50)->Unit(benchmark::kMillisecond);
