#pragma once

class GameManager;

// The account in plain words, until there is a village to show.
void registerAccountScene(GameManager& manager);
