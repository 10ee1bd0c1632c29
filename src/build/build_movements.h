#pragma once

#include <string>
#include <string_view>

#include "build/build_look.h"

// Which figure shows a building, and which of its movements. Empty for what has none.
struct BuildMovement {
    std::string name;
    bool runs = false;  // otherwise it stands on one picture
};
BuildMovement movementOf(const BuildLook& look);
std::string figureFileOf(int buildType);  // without its ending; empty for an open trap: it is nothing to see
std::string wallPicture(int level, int joint);
// Of a weapon that turns: "gua" at rest, "act" as it shoots.
std::string weaponMovement(const BuildLook& look, int facing, std::string_view doing = "gua");
