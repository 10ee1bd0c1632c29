// What the decoded pictures of each scene take, in one client that goes from scene to scene as on a long evening.
#include <benchmark/benchmark.h>

#include <sstream>

#include "devtools/tours/game_tour.h"
#include "engine/draw/atlas.h"
#include "engine/draw/renderer.h"

namespace {

// The village with all that the highest town hall allows.
const LocalPlayOptions grown{.account = PreparedAccount{.townHall = 10, .army = true, .spells = true, .heroes = true},
                             .developer = true};

struct Evening {
    Evening() : tour(grown) { go("log in"); }

    void go(const std::string& wayThere) {
        std::istringstream steps(wayThere);
        for (std::string step; std::getline(steps, step); watch(1))
            if (const TourResult played = tour.run(step); !played) throw std::runtime_error(played.reason);
    }
    // Pictures take memory only when they are drawn.
    void watch(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.5) {
            tour.play.step(0.5);
            device.begin(designSize);
            tour.client->stage.draw(device);
            device.end();
        }
    }

    GameTour tour;
    Renderer& device = tour.client->display.renderer();
};

struct Scene {
    const char* name;
    const char* wayThere;
    double seconds = 5;
};
const Scene scenes[] = {
    {"village", ""},
    {"the largest fight", "console fight(10)", 60},
    {"village after it", "console scene(\"village\")"},
    {"raid", "search for a raid"},
    {"visit", "console visit(2040)"},
    {"expedition",
     "console scene(\"village\")\nwait 4\nwin expeditions 101 to 103\nconsole open(\"dungeon_map_ui\")\nwait 2\n"
     "tap Point_104/Button_point\nwait 1\ntap Button_expedition\nwait for Army_1"},
    {"war map",
     "console scene(\"village\")\nwait 4\njoin clan 1\nwait 11\nsearch for a war\nwait 21\n"
     "console scene(\"clan_war\")"},
    {"war scouting", "tap Button_CheckEnemySwitch\nwait 2\ntap castle_7\nwait 1\ntap Button_Scout"},
    {"town", "console scene(\"town_hub\")"},
    {"card battle",
     "tap BTN8_Adventure\nwait 1\ntap Button_checkpoint_1\nwait 1\ntap Button_enter\nwait 1\n"
     "tap Button_Launch\nwait for Panel_Announcement"},
    {"village in the end", "console scene(\"village\")"},
};

// "MB" is what the graphics device holds, with the free room between the pictures. It must stay under 256.
void picturesOfScene(benchmark::State& state) {
    // Never destroyed: as a static it would end after others that its server needs to save.
    static Evening& evening = *std::make_unique<Evening>().release();
    const Scene& scene = scenes[state.range(0)];
    for (auto _ : state) {
        evening.go(scene.wayThere);
        evening.watch(scene.seconds);
    }
    state.SetLabel(scene.name);
    state.counters["MB"] = evening.device.atlas()->megabytes();
    state.counters["draw calls"] = evening.device.statistics().drawCalls;
}

}  // namespace

BENCHMARK(picturesOfScene)->DenseRange(0, std::ssize(scenes) - 1)->Iterations(1)->Unit(benchmark::kSecond);
