#pragma once

#include <climits>
#include <cstdint>

#include "battle/battle_data.h"
#include "battle/loot.h"

struct s2c_dungeon_fight;

enum class BATTLE_TYPE { Raid = 1, ClanWar, Revenge, Expedition, Conquest, Revolt, SecondRevolt };

constexpr bool movesTrophies(BATTLE_TYPE type) { return type == BATTLE_TYPE::Raid || type == BATTLE_TYPE::Revenge; }

constexpr int fullBattleTime = 180;  // seconds

struct TrophyStakes {
    int win = 0, loss = 0;  // of the attacker: won with all three stars, lost with none
    friend bool operator==(TrophyStakes, TrophyStakes) = default;
};

// What limits the attacker's heroes, as it was when the fight was opened. A recording has no such limits.
struct HeroAllowance {
    int halls = INT_MAX;  // hero halls: as many heroes fight at a time, and as many come for free
    int gems = 0;         // to pay for further ones
};
HeroAllowance heroAllowance(const BuildList& ownVillage, int gems);

// All that a fight starts from. The same setup and the same operations give the same fight on every device.
struct BattleSetup {
    BattleRecord attacker, defender;
    BATTLE_TYPE battleType = BATTLE_TYPE::Raid;
    std::uint64_t seed = 0;
    HeroAllowance heroes;
    TrophyStakes stakes;
    int scoutingTime = 30;  // seconds to look around, until the first troop is down
    int battleTime = fullBattleTime;
    bool isVedio = false;  // plays a recording: the fight starts at once and brings no operations of its own
};

// `seed` is the number that goes to the server as `rand_seed`. If the fight names no attacker, fill in that of the last
// fight first, or there is no army.
BattleSetup battleSetupOf(const BattleData& fight, int seed, HeroAllowance heroes);
BattleSetup battleSetupOf(const s2c_dungeon_fight& expedition, int seed, HeroAllowance heroes);
BattleSetup battleSetupOf(const ReplayData& replay);  // Battle::addRecording takes its `op_data`

BuildList expeditionVillage(int dungeonId);  // the first expedition's if there is none of this id
Loot lootOnOffer(const BattleSetup& setup);  // all that lies in the defender's buildings

TrophyStakes trophyStakes(BATTLE_TYPE battleType, int attackersTrophies, int defendersTrophies);
int trophiesWon(TrophyStakes stakes, int stars);  // below 0 for a defeat
int trophyChange(int won, int held);              // nobody loses more than he has
