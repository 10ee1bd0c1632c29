#pragma once

class Game;

// What the guides ask about the scene on the screen.

enum SceneKind { ST_MAIN = 1, ST_WATCH, ST_QOR_BATTLE, ST_FB_BATTLE, ST_VIDEO_BATTLE };

bool isTransition(const Game& game);  // another scene is asked for and not built yet
bool isInScene(const Game& game, SceneKind kind);

// The own village is shown, and the player is in the middle of nothing: no window, no question, no placing.
bool isVillageAtRest(const Game& game);
