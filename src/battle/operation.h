#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "common/grid.h"
#include "common/offset.h"

// What changes the course of a fight from outside, and the fight's own reports: one after the other, one a step.
struct PlaceTroop {
    int level = 1, type = 0;
    MapPoint cell;  // a path cell, from 1
};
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

struct Operation {
    Deed deed;
    int time = 0;  // hundredths of a second since the fight began
};

// "12.34,1,3,2,41,17": time, kind, what the kind needs. A log has ';' between its records.
std::string textOf(const Operation& operation);
std::vector<Operation> readOperations(std::string_view log);  // what is no operation is left out with a log line
