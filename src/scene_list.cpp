#include "scene_list.h"

#include "scene/village_scene.h"

void registerScenes(GameManager& manager) { registerVillageScene(manager); }
