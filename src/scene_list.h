#pragma once

class GameManager;

void registerScenes(GameManager& manager);  // a line for each scene
