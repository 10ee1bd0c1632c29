#pragma once

#include "player/expedition/expedition_rules.h"

class Event;
class Game;

// The ways into a card dungeon, which several windows share. Each tells the player why it is barred.

bool mayEnterDungeon(Game& game, int dungeonId);
void handleEnterDungeonTouchEvent(Game& game, int dungeonId);  // to the launch window

// Leads into the battle with the formation as it stands. False: it holds no card, or one that the client doesn't know.
bool launchNewDungeon(Game& game, int dungeonId);
bool RequireDungeonWorldBossEnter(Game& game, int dungeonId, int wave);  // the battle opens with the reply

void tellDungeonNews(Game& game, const Event& event);  // a world boss has come or gone
