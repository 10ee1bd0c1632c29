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

BuildList expeditionVillage(int dungeonId);  // an unknown one is fought on the first

struct TrophyStakes {
    int win = 0, loss = 0;  // of the attacker: all three stars, none
    friend bool operator==(TrophyStakes, TrophyStakes) = default;
};
TrophyStakes trophyStakes(BATTLE_TYPE battleType, int attackersTrophies, int defendersTrophies);
int trophiesWon(TrophyStakes stakes, int stars);  // below 0 for a defeat
