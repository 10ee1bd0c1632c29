#pragma once

#include "battle/battle_setup.h"
#include "battle/loot.h"

// What follows from a fight beside loot and trophies.

constexpr int firstLeagueBonus = 399;  // trophies

// For a won raid or revenge, by the attacker's trophies after it.
Loot leagueBonus(BATTLE_TYPE battleType, int trophies, int stars);

// Seconds until an attacking hero is well again. `hall` is the one that he guards at home, if any.
int heroHealTime(int level, double life, double fullLife, const BuildRecord* hall);
