// A full village as the player sees it when zoomed out: 100 buildings with their parts, 250 walls, 250 trees and
// stones, 120 walkers. Compare it only with others of the same run: machines are noisy.
#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdlib>
#include <new>

#include "core/random.h"
#include "engine/draw/display.h"
#include "engine/figure/iso_map.h"
#include "engine/node/node.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"

namespace {
// Raised by the operator new below, from whatever thread calls it, hence atomic.
std::atomic<long> allocations = 0;

std::vector<std::shared_ptr<const Texture>> makePages() {
    std::vector<std::shared_ptr<const Texture>> pages;
    for (int i = 0; i < 4; ++i) pages.push_back(std::make_shared<const Texture>(2048, 2048));
    return pages;
}

// map and walkers point to nodes in the stage's scene, so they are valid as long as that scene is.
// The fixed seed gives the same village in each run, which keeps runs comparable.
struct Village {
    Stage stage;
    IsoGrid grid{40, 40, {64, 32}};
    std::vector<std::shared_ptr<const Texture>> pages = makePages();
    Node* map = nullptr;
    std::vector<Node*> walkers;
    Random random{7};

    Village() {
        stage.runScene(std::make_shared<Node>());
        map = &stage.scene()->make<Node>();
        map->setPosition({0, 40});
        map->setScale(0.5f);
        // The buildings stand in ten rows of ten, four cells apart: number 23 comes to cell {14,
        // 10}.
        for (int i = 0; i < 100; ++i) addBuilding({4 * (i % 10) + 2, 4 * (i / 10) + 2}, random.between(0, 1));
        // x is a multiple of 4 from 4 to 40, which puts these on the lines between the buildings'
        // middles at 2, 6, 10 and so on. The next loop does the same with y. Several may share a
        // cell.
        for (int i = 0; i < 250; ++i) add({random.between(0, 9) * 4 + 4, random.between(1, 40)}, 0, {64, 60});
        for (int i = 0; i < 250; ++i) add({random.between(1, 40), random.between(0, 9) * 4 + 4}, 1, {60, 90});
        for (int i = 0; i < 120; ++i) {
            Node& walker = add({random.between(1, 40), random.between(1, 40)}, 2, {50, 60});
            walker.make<Sprite>(frameOf(2, {30, 12})).setDepth(-1);
            walkers.push_back(&walker);
        }
    }

    // The corner is at most 1800 both ways, so even the largest picture here, 192 wide, ends at
    // 1992 and stays within its 2048 page. page must be 0 to 3.
    Picture frameOf(int page, Size size) {
        const Vec2 corner{float(random.between(0, 1800)), float(random.between(0, 1800))};
        return {pages[page], {corner, size}, size, {{}, size}};
    }

    Node& add(Cell cell, int page, Size size) {
        auto& sprite = map->make<Sprite>(frameOf(page, size));
        sprite.setAnchor({0.5f, 0});
        sprite.setPosition(grid.centre(cell));
        // A smaller y gives a greater depth, so what stands further down covers what is behind it:
        // y 300 gives 3700 and y 1200 gives 2800.
        sprite.setDepth(4000 - int(sprite.position().y));
        return sprite;
    }

    void addBuilding(Cell cell, int page) {
        Node& building = add(cell, page, {180, 170});
        building.make<Sprite>(frameOf(page, {192, 96})).setDepth(-1);  // the ground under it
        for (int i = 0; i < 4; ++i) building.make<Sprite>(frameOf(page, {30, 30})).setPosition({30.0f * i, 20});
        building.make<Sprite>(frameOf(3, {24, 24})).setPosition({90, 160});
    }

    void frame(Renderer& renderer) {
        for (Node* walker : walkers) {
            walker->setPosition(walker->position() + Vec2{0, random.chance(0.5) ? 1.0f : -1.0f});
            // The depth must follow the new position by the same formula as in add, or walkers
            // would keep a stale place in the drawing order. It also gives the sort something to
            // do in each frame.
            walker->setDepth(4000 - int(walker->position().y));
        }
        stage.step(1 / 60.0);
        renderer.begin(designSize);
        stage.draw(renderer);
        renderer.end();
    }
};

void measure(benchmark::State& state, Renderer& renderer, Village& village) {
    // Ten frames run uncounted, so that what is allocated once at the start doesn't weigh on the
    // average.
    for (int i = 0; i < 10; ++i) village.frame(renderer);
    const long before = allocations;
    for (auto _ : state) village.frame(renderer);
    // kAvgIterations divides the difference by the number of passes, so the counter reads as
    // allocations per frame.
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    state.counters["quads"] = renderer.statistics().quads;
    state.counters["drawCalls"] = renderer.statistics().drawCalls;
}

void updateSortAndSubmit(benchmark::State& state) {
    Village village;
    Renderer renderer(nullptr);
    measure(state, renderer, village);
}

// Also hands all corners to the graphics library.
void withDevice(benchmark::State& state) {
    // The village comes first because the display is given its stage, and so it also outlives the
    // display.
    Village village;
    Display display(village.stage, {.title = "bench", .shown = false});
    measure(state, display.renderer(), village);
}
}  // namespace

// The default new[] calls this too, so arrays are counted. The forms for over-aligned types are
// not replaced and stay uncounted. Memory comes from malloc, so both deletes below must use free.
[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

BENCHMARK(updateSortAndSubmit)->Unit(benchmark::kMicrosecond);
BENCHMARK(withDevice)->Unit(benchmark::kMicrosecond)->Iterations(60);
