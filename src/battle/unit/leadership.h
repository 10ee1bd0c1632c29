#pragma once

#include <cstdint>
#include <map>

#include "config/tables.h"
#include "messages/fight.h"

// What heroes do for others just by being there: in attack for troop types, in defence for building types. Of two
// heroes that lead the same type, the one with the larger id counts.
using Leadership = std::map<int, const HeroCommandRow*>;

Leadership soldierAttrListOf(const std::map<std::int64_t, p_battle_hero>& attackers);
Leadership buildAttrListOf(const std::map<std::int64_t, p_battle_hero>& defenders);
