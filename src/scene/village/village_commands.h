#pragma once

#include <cstdint>

#include "common/missing.h"

class Game;

// What windows may ask of the own village on the screen. Each command answers with what is missing for it, if anything;
// `remedy` (ui/common) offers that and repeats the command.
class VillageCommands {
public:
    virtual ~VillageCommands() = default;
    virtual Missing startPlacing(int buildingType) = 0;                     // from the shop: a ghost to drag about
    virtual Missing upgrade(std::int64_t building, int moneyType = 0) = 0;  // `moneyType` is for walls: GOLD or WATER
    virtual Missing finishNow(std::int64_t building) = 0;
    virtual Missing cancel(std::int64_t building) = 0;
    virtual void select(std::int64_t building) = 0;
    virtual void clearSelection() = 0;
    virtual void lookAt(std::int64_t building) = 0;  // moves the camera there
};

// Ends the player's selection: a building that hovers comes down. Every way out of the village calls this while the
// server can still be told.
void endSelection(Game& game);
