#pragma once

#include <string>
#include <vector>

#include "common/game_types.h"
#include "common/missing.h"

class Player;
struct BuildRecord;
struct BuildRow;

struct UpgradeNeed {
    std::string words;  // "需要:训练营达到2级"
    bool met = false;
};

// What a building's next level costs and asks for.
struct UpgradeOffer {
    const BuildRow* next = nullptr;  // null at the top level
    Cost price;
    bool payable = false;
    int seconds = 0;
    int townHallLevel = 0;           // that is needed and not reached; 0: it is high enough
    std::vector<UpgradeNeed> needs;  // other buildings, and with them the town hall if it is too low
};
UpgradeOffer upgradeOffer(const Player& player, const BuildRecord& record, int moneyType);

// Why the player can't order the upgrade. A missing builder doesn't count: the village offers to free one.
Missing canUpgradeBuild(const Player& player, const BuildRecord& record, int moneyType);
