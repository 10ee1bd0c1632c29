/*
 * Declares the call that makes the village scene known to the GameManager.
 */
#pragma once

class GameManager;

void registerVillageScene(GameManager& manager);
