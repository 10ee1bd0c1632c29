#pragma once

#include <cstdint>

class Player;

// A made-up war, for looking at the scene and its pages without a server's war.
constexpr std::int64_t testWarId = 458965412;

// Passes its rosters, attacks and castles through the handlers, and makes it the current war, on its battle day.
void feedTestWar(Player& player, int membersEachSide = 10);
