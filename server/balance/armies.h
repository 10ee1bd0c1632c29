#pragma once

#include <vector>

#include "battle/battle_setup.h"
#include "player/village.h"

// What a village can send into a fight.
namespace server::balance {

struct Share {
    int type = 0, weight = 1;  // its part of the camps, against the other weights
};
using Mix = std::vector<Share>;

std::vector<int> troopsKnown(const Village& village);
Mix usualMix(const Village& village);  // some of everything
Troops fullCamps(const Village& village, const Mix& mix);
Troops fullFactory(const Village& village);  // the spells that it can brew, in turn

// The heroes whom a player takes along: the strongest, one for each hall.
void keepBestHeroes(BattleRecord& army, int halls);

}  // namespace server::balance
