#include "scene_list.h"

#include "scene/village/build_main_view.h"

void registerScenes(GameManager& manager) { registerVillageScene(manager); }
