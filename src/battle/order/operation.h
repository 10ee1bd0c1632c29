#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "common/grid.h"

// The attacker's orders and the fight's own reports. They share one queue, and a step performs one of them.
struct PlaceTroop {
    int level = 1, type = 0;  // the fight fills in every level from the army
    MapPoint cell;            // a path cell, from 1
};
constexpr double farthestSpell = 1e6;  // pixels from the origin, on either axis
struct CastSpell {
    int level = 1, type = 0;
    Offset point;  // of the map's building layer, in whole hundredths
};
struct PlaceClanTroops {  // all of them, one after the other
    MapPoint cell;
};
struct PlaceHero {
    std::int64_t hero = 0;
    MapPoint cell;
    int hp = 0, attack = 0, level = 1, type = 0, moveSpeed = 0;  // filled in by the fight
};
struct PlayHeroSkill {
    std::int64_t hero = 0;
};
struct TrapSprung {
    int serverId = 0;
};
struct BulletsLeft {
    int serverId = 0, count = 0;
};
using Deed = std::variant<PlaceTroop, CastSpell, PlaceClanTroops, PlaceHero, PlayHeroSkill, TrapSprung, BulletsLeft>;

// A report changes nothing in the fight; it tells the server of the defender's traps and ammunition.
inline bool isReport(const Deed& deed) {
    return std::holds_alternative<TrapSprung>(deed) || std::holds_alternative<BulletsLeft>(deed);
}

struct Operation {
    Deed deed;
    int time = 0;  // hundredths of a second since the fight began
};

// "12.34,1,3,2,41,17": time, kind, what the kind needs. A log has ';' between its records.
std::string textOf(const Operation& operation);
std::string textOf(const std::vector<Operation>& log);
std::vector<Operation> readOperations(std::string_view log);  // what is no operation is left out with a log line
