#pragma once

#include <cstdint>

#include "scene/scenes.h"

class Game;
class Player;
class WindowHost;
struct p_war_event;

// The ways into the scene of a clan war, out of it, and back to where the player was.

ClanWarEntry currentWarEntry(const Player& player);  // or the search for one
void openCurrentWar(Game& game);
void openPastWar(Game& game, WindowHost& windows, std::int64_t warId);
void leaveClanWar(Game& game);

void scoutWarBase(Game& game, std::int64_t warId, std::int64_t role);
void attackWarBase(Game& game, std::int64_t warId, std::int64_t role);
void watchWarAttack(Game& game, std::int64_t warId, const p_war_event& attack);

// The base that the player scouted, attacked or watched last, as player.of<CurrentReplayRole>().
struct CurrentReplayRole {
    std::int64_t roleid = 0, warid = 0;  // 0: none
};
void backToClanWar(Game& game);  // to that base; without one, to the current war
