#include "scene_list.h"

#include "scene/account_scene.h"

void registerScenes(GameManager& manager) { registerAccountScene(manager); }
