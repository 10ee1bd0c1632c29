#pragma once

#include <vector>

#include "battle/battle_setup.h"

// What a player of a town-hall level can bring, worked out from the design tables.
namespace server::balance {

struct Share {
    int type = 0, weight = 1;  // its part of the camps, against the other weights
};
using Mix = std::vector<Share>;

std::vector<int> troopsOpenAt(int townHall);
Mix usualMix(int townHall);  // some of everything

// Full camps, the spell factory's load, and a hero for each hall.
BattleRecord armyOf(int townHall, const Mix& mix);

}  // namespace server::balance
