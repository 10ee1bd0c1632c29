#pragma once

#include <cstdint>

#include "player/battle_record.h"

enum class BATTLE_TYPE { Raid = 1, ClanWar, Revenge, Expedition, Conquest, Revolt, SecondRevolt };

// All that a fight starts from. The same setup and the same operations give the same fight on every device.
struct BattleSetup {
    BattleRecord attacker, defender;
    BATTLE_TYPE battleType = BATTLE_TYPE::Raid;
    std::uint64_t seed = 0;
    int scoutingTime = 30;  // seconds to look around, until the first troop is down
    int battleTime = 180;
    bool isVedio = false;  // plays a recording: the fight starts at once and brings no operations of its own
};
