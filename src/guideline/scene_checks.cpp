#include "guideline/scene_checks.h"

#include "game.h"
#include "game_manager.h"
#include "item/gained_items.h"
#include "scene/village/build_main_view.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_registry.h"

bool isTransition(const Game& game) { return !game.Manager->currentScene() || game.Manager->awaitsScene(); }

bool isInScene(const Game& game, SceneKind kind) {
    if (isTransition(game)) return false;
    const ENUM_SCENE_TYPE shown = game.Manager->currentSceneType();
    switch (kind) {
        case ST_MAIN: return shown == ENUM_SCENE_TYPE::Village;
        case ST_WATCH: return shown == ENUM_SCENE_TYPE::Visit;
        case ST_QOR_BATTLE: return shown == ENUM_SCENE_TYPE::Battle;
        case ST_FB_BATTLE: return shown == ENUM_SCENE_TYPE::Expedition;
        case ST_VIDEO_BATTLE: return shown == ENUM_SCENE_TYPE::Replay;
    }
    return false;
}

bool isVillageAtRest(const Game& game) {
    BuildMainView* village = game.Manager->sceneAs<BuildMainView>();
    if (!village || game.Manager->changingScene() || village->newBuilding().active()) return false;
    const bool isAsked = game.dialogs->anyOpen() || game.dialogs->busy.shown() || game.gain_item_ui->getVisible();
    return !isAsked && game.g_UIMgr->topPage().empty();
}
