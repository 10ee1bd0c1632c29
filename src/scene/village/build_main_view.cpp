#include "scene/village/build_main_view.h"

#include "engine/node/stage.h"
#include "game.h"
#include "game_manager.h"
#include "player/building/building_requests.h"
#include "player/player.h"
#include "scene/map/map_targets.h"
#include "scene/scenes.h"
#include "ui/common/depths.h"
#include "ui/common/window_registry.h"
#include "ui/hud/hud.h"

BuildMainView::BuildMainView(Game& game)
    : game_(game),
      root_(makeLayer()),
      map_(game, *game.MyPlayer, ENUM_SCENE_TYPE::Village, VillageMap::Use::Home),
      commands_(game, map_),
      newBuilding_(game, map_),
      tombstones_(game.host, *map_.view()),
      menu_(game.host.ui, *root_) {
    tombstones_.displayAllTomb(game.MyPlayer->buildModel.tombList);
    root_->add(map_.view(), depths::map);
    map_.buildGather = [this](std::int64_t building) { commands_.gather(static_cast<int>(building)); };
    map_.moved = [this](const auto& places) {
        if (moveBuilds(*game_.MyPlayer, places)) map_.initBuild();
    };
    map_.pressedFirst = [this](MapPoint cell) { return tombstones_.collect(cell, *game_.MyPlayer); };
    map_.choosedBuildCallBack = [this] {
        menu_.show([this] { return menuOfSelected(); }, [this](BuildAction action) { clickBuildMenu(action); });
    };
    map_.endchoosedBuildCallBack = [this] { menu_.hide(); };
    attachHud();
    listening_ = game.MyPlayer->events.connect([this](const Event& event) { follow(event); });
}

// The windows may point at a newer village view already; that link must stay.
BuildMainView::~BuildMainView() {
    if (game_.g_UIMgr->village() == this) game_.g_UIMgr->setVillage(nullptr);
}

std::optional<Target> BuildMainView::targetNamed(const std::string& name) {
    return villageTarget(*game_.Manager, name);
}

// The windows outlive the village: each new one takes them over.
void BuildMainView::attachHud() {
    hud_init(game_).attach(*root_);
    game_.g_UIMgr->setVillage(this);
}

BuildMenuContent BuildMainView::menuOfSelected() const {
    const Player& player = *game_.MyPlayer;
    const BuildRecord* chosen = player.buildModel.find(static_cast<int>(map_.selection.chosen()));
    if (!chosen) return {};
    if (!map_.selection.isRow()) return {get_choose_build_btn(player, *chosen), getMenuBuildLbl(*chosen)};
    return {get_line_wall_btn(player, map_.selection.heldBuildings()), {}};
}

Missing BuildMainView::upgrade(std::int64_t building, int moneyType) {
    return commands_.upgrade(static_cast<int>(building), moneyType);
}

void BuildMainView::lookAt(std::int64_t building) {
    if (const BuildView* shown = map_.find(building)) map_.view()->lookAt(shown->position());
}

void BuildMainView::follow(const Event& event) {
    const Build_Model& model = game_.MyPlayer->buildModel;
    map_.people().follow(event);
    on<BuildingAdded>(event, [&](const BuildingAdded& added) { map_.addBuild(*model.find(added.serverId)); });
    on<BuildingGone>(event, [&](const BuildingGone& gone) { map_.clearAway(gone); });
    on<Changed>(event, [&](const Changed&) {
        map_.markStale();
        menu_.markStale();
    });
    on<LevelRose>(event, [&](const LevelRose&) { map_.markStale(); });
    on<BuildingsReset>(event, [&](const BuildingsReset&) {
        map_.initBuild();
        tombstones_.displayAllTomb(model.tombList);
    });
}

void endSelection(Game& game) {
    if (VillageCommands* village = game.g_UIMgr ? game.g_UIMgr->village() : nullptr) village->clearSelection();
}

void registerVillageScene(GameManager& manager) {
    manager.registerScene(village_scene, [](Game& game, const auto&) { return std::make_unique<BuildMainView>(game); });
}
