// The own village with all that the highest town hall allows, every bubble and 60 people. Compare it only with others
// of the same run: machines are noisy.
#include <benchmark/benchmark.h>

#include "devtools/tours/local_play.h"
#include "engine/draw/renderer.h"
#include "player/army/army_camps.h"
#include "player/building/grown_village.h"
#include "scene/village/build_main_view.h"
#include "ui/hud/hud.h"

namespace {

struct GrownVillage {
    LocalPlay play;
    Player& player = *enter();

    Player* enter() {
        play.logIn();
        growVillage(*play.client.game->MyPlayer);
        return play.client.game->MyPlayer.get();
    }
    void show() { play.client.game->Manager->backHome(); }
};

GrownVillage& village() {
    // Never destroyed: as a static it would end after others that its server needs to save.
    static GrownVillage& village = *std::make_unique<GrownVillage>().release();
    return village;
}

void drawFrames(benchmark::State& state, bool moving) {
    village().show();
    Stage& stage = village().play.client.stage;
    MapView& map = *village().play.client.game->Manager->sceneAs<BuildMainView>()->map().view();
    map.camera.pinch({Vec2{640, 380}, {640, 340}}, {Vec2{640, 560}, {640, 160}});  // all of it in sight
    Renderer renderer(nullptr);
    float way = 6;
    for (auto _ : state) {
        if (moving) map.camera.pan({way = -way, 0});
        stage.step(1 / 60.0);
        renderer.begin(designSize);
        stage.draw(renderer);
        renderer.end();
    }
    state.counters["quads"] = renderer.statistics().quads;
    Renderer& device = village().play.client.display.renderer();  // sheets share their pages only on a device
    device.begin(designSize);
    stage.draw(device);
    device.end();
    state.counters["draw calls"] = device.statistics().drawCalls;
}

void villageAtRest(benchmark::State& state) { drawFrames(state, false); }
void villageUnderTheFinger(benchmark::State& state) { drawFrames(state, true); }
void everythingHasChanged(benchmark::State& state) {
    village().show();
    VillageMap& map = village().play.client.game->Manager->sceneAs<BuildMainView>()->map();
    for (auto _ : state) {
        map.markStale();
        village().play.client.stage.step(1 / 60.0);
    }
}
void figuresHaveChanged(benchmark::State& state) {
    village().show();
    for (auto _ : state) village().play.client.game->hud->qorMain->hud_update();
}
void makeVillage(benchmark::State& state) {
    for (auto _ : state) village().show();
}

}  // namespace

BENCHMARK(villageAtRest)->Unit(benchmark::kMicrosecond);
BENCHMARK(villageUnderTheFinger)->Unit(benchmark::kMicrosecond);
BENCHMARK(everythingHasChanged)->Unit(benchmark::kMicrosecond);
BENCHMARK(figuresHaveChanged)->Unit(benchmark::kMicrosecond);
BENCHMARK(makeVillage)->Unit(benchmark::kMillisecond);
