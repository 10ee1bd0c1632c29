/*
 * Hands the manager to the register function of each group of scenes, so that it can build them
 * later. A new scene view needs its include and its call here.
 */
#include "scene_list.h"

#include "devtools/scenes/test_scene.h"
#include "scene/battle/battle_main_view.h"
#include "scene/card/card_scenes.h"
#include "scene/clan_war/clan_war_view.h"
#include "scene/layout/layout_slots.h"
#include "scene/village/build_main_view.h"
#include "scene/visit/scouting_view.h"
#include "scene/visit/watch_build_main_view.h"

void registerScenes(GameManager& manager) {
    registerVillageScene(manager);
    registerLayoutScene(manager);
    registerVisitScene(manager);
    registerClanWarScene(manager);
    registerScoutingScene(manager);
    registerBattleScenes(manager);
    registerCardScenes(manager);
    registerDeveloperScene(manager);
}
