// A frame of a war's map with forty castles a side, under fingers.
#include <benchmark/benchmark.h>

#include <cmath>
#include <stdexcept>

#include "devtools/test_war.h"
#include "devtools/tours/local_play.h"
#include "engine/draw/renderer.h"
#include "game.h"
#include "ui/clan_war/war_ways.h"

namespace {

void warMapFrame(benchmark::State& state, bool pinching) {
    constexpr int castles = 40;
    LocalPlay play;
    if (!play.logIn()) throw std::runtime_error("no village after the login");
    Game& game = *play.client.game;
    play.pass(3);
    feedTestWar(*game.MyPlayer, castles);
    openCurrentWar(game);
    play.pass(5);
    // Without this check a login that ended in another scene would still give a time, but for the
    // wrong picture.
    if (game.Manager->currentSceneType() != ENUM_SCENE_TYPE::ClanWarMap) throw std::runtime_error("no war map");

    Stage& stage = play.client.stage;
    // The fingers go down once, before the timing, and stay down, so each later move continues the
    // same gesture.
    stage.touchDown(1, {500, 360});
    if (pinching) stage.touchDown(2, {700, 360});
    Renderer renderer(nullptr);
    float turn = 0;
    for (auto _ : state) {
        turn += 0.05f;
        const float swing = std::sin(turn);
        // swing lies between -1 and 1. Panning moves the finger between y 60 and 660. Pinching
        // moves the first finger between x 440 and 560 while the second rests at 700, so the gap
        // goes from 260 to 140. One full swing takes about 126 frames.
        stage.touchMove(1, pinching ? Vec2{500 + 60 * swing, 360} : Vec2{500, 360 + 300 * swing});
        play.step();
        renderer.begin(designSize);
        stage.draw(renderer);
        renderer.end();
    }
}

}  // namespace

BENCHMARK_CAPTURE(warMapFrame, panning, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(warMapFrame, pinching, true)->Unit(benchmark::kMillisecond);
