/*
 * Makes the one display of the game and carries its window layer from scene to scene. The layer
 * has a single parent at a time, so each attach takes it off the old scene first. The constructor
 * makes the window registry before the main view, which needs it.
 */
#include "ui/hud/hud.h"

#include "engine/node/stage.h"
#include "game.h"
#include "game_manager.h"
#include "platform/platform_data.h"
#include "ui/clan/pages.h"
#include "ui/common/depths.h"
#include "ui/common/window_registry.h"
#include "window_list.h"

namespace {

bool mayLeaveFrom(ENUM_SCENE_TYPE scene) {
    switch (scene) {
        case ENUM_SCENE_TYPE::Village:
        case ENUM_SCENE_TYPE::Visit:
        case ENUM_SCENE_TYPE::Battle:
        case ENUM_SCENE_TYPE::Replay:
        case ENUM_SCENE_TYPE::Expedition: return true;
        default: return false;
    }
}

}  // namespace

Hud& hud_init(Game& game) {
    if (!game.hud) game.hud = std::make_unique<Hud>(game);
    return *game.hud;
}

Hud::Hud(Game& game) : game_(game) {
    game.g_UIMgr = std::make_unique<WindowRegistry>(game, makeLayer());
    registerWindows(*game.g_UIMgr);
    if (game.host.developer) registerDeveloperWindows(*game.g_UIMgr);
    qorMain = std::make_unique<QoRMainUIView>(game, *game.g_UIMgr);
    clanNews_ = followClanNews(game);
    backKey_ = game.host.stage.onBack([this] { return return_key(); });
}

Hud::~Hud() = default;

void Hud::attach(Node& scene) {
    Node& layer = game_.g_UIMgr->layer();
    scene.addChild(layer.removeFromParent(), depths::hud);
    // Undoes what attachWindows or attachInTown has set, which is why both call attach first and
    // make their own changes afterwards.
    qorMain->setVisible(true);
    qorMain->showTown(false);
    qorMain->hud_update();
}

void Hud::attachInTown(Node& scene) {
    attach(scene);
    qorMain->showTown(true);
}

void Hud::attachWindows(Node& scene) {
    // Windows opened in the last scene would otherwise come along, as they hang on the layer.
    game_.g_UIMgr->closeAll();
    attach(scene);
    qorMain->setVisible(false);
}

// The Back key asks whether to leave the game. It gets here only when no window or dialog has taken it.
bool Hud::return_key() {
    const GameManager& manager = *game_.Manager;
    // False leaves the key untaken, during a change of scene as well.
    if (manager.changingScene() || !mayLeaveFrom(manager.currentSceneType())) return false;
    game_.platform->RequestExitGame();
    return true;
}
