// The two scenes in which buildings are put on a map for their own sake: the editor of card battles' fields, and the
// trial of placing on a grid of another size.
#include <fmt/format.h>

#include "common/level_row.h"
#include "config/tables.h"
#include "core/log.h"
#include "devtools/scenes/field_text.h"
#include "devtools/scenes/test_scene.h"
#include "engine/widget/button.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "player/player.h"
#include "ui/common/depths.h"

namespace {

// A yard, and a strip of the buildings that can be put on it.
class YardScene : public TestScene {
public:
    std::optional<Target> targetNamed(const std::string& name) override { return yard.cellNamed(name); }

protected:
    // The constructor fills the menu with one row per type. The yard is built before its view is
    // added, and the menu is bound by its member initializer before the body uses it.
    YardScene(Game& game, const MapPlan& plan, int width, std::vector<int> types)
        : TestScene(game, "res/ui/newui/map_editor.json"), yard(game.host, plan, width) {
        root()->add(yard.view(), depths::map);
        menu.show(types, std::identity{}, [this](int type, Widget& row) {
            const BuildRow* design = g_CSVHashConfig.build.find(levelRow(type, 1));
            row.name = numbered("item_", type);
            // Takes the name from the row of level 1, or shows the bare number if the table has
            // none. The cast to a reference throws if the row's widget is not a Button.
            dynamic_cast<Button&>(row).setTitle(design ? design->Name : std::to_string(type));
            // Taps come after construction, so this virtual call reaches the override of the
            // derived scene.
            row.onTap = [this, type] { newBuild(type); };
        });
    }
    virtual void newBuild(int type) { yard.newBuild(type); }

    BuildingYard yard;
    ListView& menu = bind("ListView_Buildings");
};

// Field markers come first, then the types from DECORATION_CATEGORY upwards. The table has a row
// for each level, so testing for the row of level 1 lists a type once.
std::vector<int> editorTypes() {
    std::vector<int> types = fieldMarkers();
    for (const BuildRow& row : g_CSVConfig.build)
        if (const int type = typeOfRow(row.id); row.Type >= DECORATION_CATEGORY && row.id == levelRow(type, 1))
            types.push_back(type);
    return types;
}

class BuildMainViewEdit : public YardScene {
public:
    explicit BuildMainViewEdit(Game& game)
        : YardScene(game, mapPlanOf(ENUM_SCENE_TYPE::Village), gridWidth, editorTypes()) {
        bind.widget("Button_Delete").onTap = [this] { yard.removeSelected(); };
        bind.widget("Button_Print").onTap = [this] { print(); };
        // Touching the yard clears the text that print left on the screen.
        yard.touched = [this](MapPoint) { notice(""); };
    }

private:
    void print() {
        // The same lines go to the log and to the screen, with the row for card_field.csv last.
        std::vector<std::string> lines = fieldLines(yard.standing());
        lines.push_back("card_field.csv: " + fieldRow(yard.standing()));
        for (const std::string& line : lines) devLog("{}", line);
        notice(fmt::format("{}", fmt::join(lines, "\n")));
    }
};

// Belongs with the moved corner in trialPlan: one more cell at both ends makes the grid two cells
// wider. Change them together.
constexpr int trialWidth = 42;

MapPlan trialPlan() {
    MapPlan plan = mapPlanOf(ENUM_SCENE_TYPE::Village);
    plan.cells = "res/scene/test_iso/test.tmx";
    plan.gridCorner = plan.gridCorner - Vec2{64, 32};  // a cell more on every side
    return plan;
}

// The buildings that were confirmed, for the next run of the scene.
struct TrialBuildings {
    std::vector<std::pair<int, MapPoint>> buildList{{TOWN_HALL, {4, 4}},
                                                    {CLAN_CASTLE, {8, 6}},
                                                    {GOLD_MINE, {13, 16}},
                                                    {WATER_COLLECTOR, {20, 3}},
                                                    {GOLD_STORAGE, {26, 10}}};
};

class PlacementScene : public YardScene {
public:
    explicit PlacementScene(Game& game)
        : YardScene(game, trialPlan(), trialWidth, {GOLD_MINE, BARRACK, CANNON, WALL, BUILDER_HUT, ARMY_CAMP}) {
        bind.widget("Panel_Commands").setVisible(false);
        // Refers to data kept by the player, not by the scene, so buildings added below are there
        // when the scene is opened again.
        auto& buildList = game.MyPlayer->of<TrialBuildings>().buildList;
        for (const auto& [type, anchor] : buildList) yard.put(type, anchor);
        yard.touched = [this](MapPoint cell) { notice(fmt::format("posx: {},posy: {}", cell.x, cell.y)); };
        // An empty answer means that the placing was given up. The menu returns in both cases, and
        // only a confirmed building joins the list.
        yard.answered = [this, &buildList](std::optional<YardBuilding> placed) {
            devLog("tag : {}", placed ? 2 : 1);
            if (placed) buildList.emplace_back(placed->type, placed->place.anchor);
            menu.setVisible(true);
        };
    }

private:
    // Hides the menu while a building is being placed. The answered callback is what shows it
    // again, so a path that skips it would leave the scene without a menu.
    void newBuild(int type) override {
        menu.setVisible(false);
        yard.newBuild(type);
    }
};

}  // namespace

std::unique_ptr<SceneView> makeMapEditor(Game& game) { return std::make_unique<BuildMainViewEdit>(game); }

std::unique_ptr<SceneView> testCreateBuilder(Game& game) { return std::make_unique<PlacementScene>(game); }
