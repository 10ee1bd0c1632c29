#pragma once

#include "server/card/rounds.h"

struct DungeonRow;

// What a player's heroes can do in a card dungeon, worked out from the design tables.
namespace server::balance {

// The six strongest whom he can have by then, one of them lent, with the colour, stars and pieces that go with a level.
CardTeam cardsAt(int level, int dungeon);

// The lowest level at which they win nearly always; 0: at none.
int levelFor(const DungeonRow& dungeon);

}  // namespace server::balance
