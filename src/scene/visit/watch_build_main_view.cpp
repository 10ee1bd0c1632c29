/*
 * Shows another player's village for looking only. The map draws from the visited account, and its
 * selection callbacks raise and hide the menu under the chosen building. Events of that account
 * are passed on to the people on the map for as long as the view listens. The exit button leads
 * back to the player's own village.
 */
#include "scene/visit/watch_build_main_view.h"

#include "engine/layout/bind.h"
#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "player/player.h"
#include "scene/map/map_targets.h"
#include "scene/scenes.h"
#include "ui/building/pages.h"
#include "ui/common/depths.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_registry.h"
#include "ui/hud/hud.h"

// The map refers to *visited_, not to the parameter, which is empty once moved from. The view
// shares ownership, so the account lives at least as long as the map drawn from it.
WatchBuildMainView::WatchBuildMainView(Game& game, std::shared_ptr<Player> visited)
    : game_(game),
      visited_(std::move(visited)),
      root_(makeLayer()),
      map_(game, *visited_, ENUM_SCENE_TYPE::Visit, VillageMap::Use::Looking),
      menu_(game.host.ui, *root_) {
    root_->add(map_.view(), depths::map);
    map_.choosedBuildCallBack = [this] {
        // The menu gets a function rather than finished content, so its buttons and label are
        // worked out from the record chosen at the time it asks.
        menu_.show([this] { return menuOfSelected(); }, [this](BuildAction action) { clickBuildMenu(action); });
    };
    map_.endchoosedBuildCallBack = [this] { menu_.hide(); };
    initCreateMenu();
    hud_init(game).attachWindows(*root_);
    listening_ = visited_->events.connect([this](const Event& event) { map_.people().follow(event); });
}

// Closes the info window: in the next scene it would describe another village's building.
WatchBuildMainView::~WatchBuildMainView() {
    if (game_.g_UIMgr) game_.g_UIMgr->closePage(build_info_ui.key);
}

std::optional<Target> WatchBuildMainView::targetNamed(const std::string& name) {
    return villageTarget(*game_.Manager, name);
}

void WatchBuildMainView::initCreateMenu() {
    constexpr std::string_view layout = "res/ui/newui/visit.json";
    const Bind bind(game_.host.ui, root_->add(game_.host.ui.load(layout), depths::hud), layout);
    bind.label("Label_UserName").setText(visited_->name);
    bind.label("LvlNum").setNumber(visited_->lev);
    bind.label("Label_CupNum").setNumber(visited_->trophy);
    showLeague(bind("Panel_League"), visited_->trophy);
    bind.widget("Button_Exit").onTap = [this] { game_.Manager->runScene(village_scene); };
}

BuildMenuContent WatchBuildMainView::menuOfSelected() const {
    const BuildRecord* chosen = visited_->buildModel.find(static_cast<int>(map_.selection.chosen()));
    // With no record for the chosen index the menu content is empty.
    if (!chosen) return {};
    return {get_watch_build_btn(*chosen), getMenuBuildLbl(*chosen)};
}

void WatchBuildMainView::clickBuildMenu(BuildAction action) {
    // Read before the selection ends, since the page still needs the index afterwards. Ending it
    // also hides the menu through the callback set in the constructor.
    const int building = static_cast<int>(map_.selection.chosen());
    map_.endChooseBuild();
    // Other actions do no more than end the selection.
    if (action == BuildAction::Info) game_.g_UIMgr->openPage(build_info_ui, {building});
}

void registerVisitScene(GameManager& manager) {
    manager.registerScene(visit_scene, [](Game& game, const std::shared_ptr<Player>& visited) {
        return std::make_unique<WatchBuildMainView>(game, visited);
    });
}
