// The scene of a fight: 200 units against everything that the highest town hall allows, all of it in sight.
#include <benchmark/benchmark.h>

#include "devtools/sample_fight.h"
#include "devtools/tours/local_play.h"
#include "engine/draw/renderer.h"
#include "scene/battle/replay_scene.h"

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
    static Fight fight;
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
    Renderer& device = fight().play.client.display.renderer();  // only there do sheets share their pages
    drawOn(device, stage);
    state.counters["draw calls"] = device.statistics().drawCalls;
}

void makeScene(benchmark::State& state) {
    fight();
    for (auto _ : state) benchmark::DoNotOptimize(fight().show());
}

}  // namespace

BENCHMARK(frameInTheThickOfIt)->Iterations(600)->Unit(benchmark::kMicrosecond);
BENCHMARK(makeScene)->Unit(benchmark::kMillisecond);
