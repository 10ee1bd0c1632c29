#pragma once

#include <functional>
#include <vector>

#include "player/card/card_dungeon_rules.h"

class Game;
class ListView;

struct AwardStamps {
    std::vector<CardAward> awards;
    std::function<void()> landed;  // called for each of them
    std::function<void()> done;
};

// Empties the list and stamps a cell for each award into it, one after the other. `stopRevealing(list)` ends it.
void showAwardItemOneByOne(Game& game, ListView& list, AwardStamps stamps);
