#pragma once

#include <cstdint>
#include <string>

#include "messages/clan.h"

class Game;
class WindowHost;

// What the pages and panels of a war share.

// The player's events carry it to the war's scene, which slides to that side's map and selects the castle.
struct WarBaseWanted {
    bool own = true;
    int selectIndex = 1;
};
void showWarBase(Game& game, WindowHost& windows, std::int64_t warId, std::int64_t role);

// For the pages' `examples`: the clan's war, or else a made-up one.
std::int64_t exampleWar(Game& game);

std::string timeLeftOfWarDay(std::int64_t matched, std::int64_t now);
std::string timeLeftAfter(const p_war_event& attack, std::int64_t matched);
std::string timeSinceWar(std::int64_t matched, std::int64_t now);
