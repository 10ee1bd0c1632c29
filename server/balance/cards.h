#pragma once

#include "server/card/rounds.h"

struct DungeonRow;

// What a player's heroes can do in a card dungeon, worked out from the design tables.
namespace server::balance {

// The six strongest heroes that he can have when he reaches the dungeon, one of them lent, with the colour, stars and
// pieces that go with a level.
CardTeam cardsAt(int level, int dungeon);

// The lowest level at which these heroes win nearly always; 0: there is none.
int levelFor(const DungeonRow& dungeon);

}  // namespace server::balance
