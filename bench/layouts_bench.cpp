// The layouts of a village with all that the highest town hall allows: the six slots, and a finger in the editor.
#include <benchmark/benchmark.h>

#include "devtools/tours/local_play.h"
#include "engine/draw/renderer.h"
#include "player/building/layouts.h"
#include "player/player.h"
#include "scene/layout/layout_slots.h"

namespace {

// An account at town hall 10 whose slots from 1 to lastLayout each hold the default formation of
// its own buildings. play is a member and so exists before the constructor's body logs in.
struct SixFullSlots {
    SixFullSlots() {
        play.logIn();
        Player& player = *game().MyPlayer;
        player.of<Build_Edit_Model>().activeVillage = 1;
        for (int slot = 1; slot <= lastLayout; ++slot)
            player.of<Build_Edit_Model>().formationList[slot] = defaultFormation(player.buildModel.buildList);
    }
    Game& game() { return *play.client.game; }

    LocalPlay play{{.account = PreparedAccount{.townHall = 10}}};
};

// Made at the first call and then shared by the benchmarks here. Each of them calls it before its
// timed loop, so the login is not part of a measurement.
SixFullSlots& account() {
    static SixFullSlots account;
    return account;
}

void drawFrame(Stage& stage, Renderer& renderer) {
    stage.step(1 / 60.0);
    renderer.begin(designSize);
    stage.draw(renderer);
    renderer.end();
}

void openTheSlots(benchmark::State& state) {
    Stage& stage = account().play.client.stage;
    Renderer renderer(nullptr);
    for (auto _ : state) {
        // The slots are built anew in each pass, so the time covers making them as well as their
        // first frame.
        LayoutSlots slots(account().game(), LayoutTab::Village);
        stage.runScene(slots.root());
        drawFrame(stage, renderer);
        // An empty layer takes the stage while slots still exists, so the stage has left its root
        // before slots is destroyed at the end of the pass.
        stage.runScene(makeLayer());
    }
}

// A finger that is on another cell in every frame.
void dragBetween(benchmark::State& state, BuildEditView& editor, MapPoint start, MapPoint far) {
    Stage& stage = account().play.client.stage;
    MapView& map = *editor.map().view();
    // Touches are given in stage coordinates, so the middle of a cell is converted through the
    // layer that holds the buildings.
    const auto screen = [&](MapPoint cell) { return map.buildLayer().toWorld(map.middleOf(cell)); };
    Renderer renderer(nullptr);
    stage.touchDown(1, screen(start));
    bool out = false;
    for (auto _ : state) {
        out = !out;
        // The finger swings between far and the cell one row on, for instance {15, 15} and {15,
        // 16}. If it stayed on one cell, later frames would have no move to work out.
        stage.touchMove(1, screen(out ? far : MapPoint{far.x, far.y + 1}));
        drawFrame(stage, renderer);
    }
    stage.touchUp(1);
    state.counters["buildings"] = static_cast<double>(editor.draft().onMap().buildList.size());
}

void dragABuilding(benchmark::State& state) {
    LayoutSlots slots(account().game(), LayoutTab::Village);
    account().play.client.stage.runScene(slots.root());
    slots.btn_edit_call(2);
    const BuildRecord& hall = *slots.editor()->draft().onMap().firstOf(TOWN_HALL);
    slots.editor()->map().chooseBuildMethod(hall.serverId);
    // The hall has been chosen by its serverId, and the finger goes down on the cell that its pos
    // stands for, so the drag begins at the chosen building.
    dragBetween(state, *slots.editor(), getMapPointByNum(hall.pos), {15, 15});
    account().play.client.stage.runScene(makeLayer());
}

// Some walls are put away, and drawn anew along the side of the grid.
void drawWalls(benchmark::State& state) {
    LayoutSlots slots(account().game(), LayoutTab::Village);
    account().play.client.stage.runScene(slots.root());
    slots.btn_edit_call(2);
    BuildEditView& editor = *slots.editor();
    constexpr int spare = 30;
    int key = 0;
    for (int i = 0; i < spare; ++i) {
        // The wall is copied, so its key and serverId stay valid whatever putting it away does to
        // the list. The search starts again for each wall, and the key of the last one is kept for
        // taking walls out again.
        const BuildRecord wall = *editor.draft().onMap().firstOf(WALL);
        key = warehouseKey(wall);
        editor.map().chooseBuildMethod(wall.serverId);
        editor.clickBuildMenu(BuildAction::PutAway);
    }
    editor.tableViewCall(key);
    // The first wall is set at row 8 through the selection itself, before the timing. The finger
    // then starts at row 9 and swings between rows 24 and 25. Rows 8 to 25 are 18 cells, fewer
    // than the 30 spare walls.
    editor.map().selection.grab();
    editor.map().selection.drag({gridWidth, 8});
    editor.map().selection.release();
    dragBetween(state, editor, {gridWidth, 9}, {gridWidth, 24});
    account().play.client.stage.runScene(makeLayer());
}

}  // namespace

BENCHMARK(openTheSlots)->Unit(benchmark::kMillisecond);
BENCHMARK(dragABuilding)->Unit(benchmark::kMicrosecond);
BENCHMARK(drawWalls)->Unit(benchmark::kMicrosecond);
