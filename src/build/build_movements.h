#pragma once

#include <string>
#include <string_view>

#include "build/build_look.h"

// The movement that shows a building in its figure; without a name if it has none.
struct BuildMovement {
    std::string name;
    bool runs = false;  // otherwise it stands on one picture
};
BuildMovement movementOf(const BuildLook& look);
std::string figureFileOf(int buildType);  // without its ending; empty for what has no figure, like an open trap
std::string wallPicture(int level, int joint);
// The movement of a weapon that turns: "gua" at rest, "act" as it shoots.
std::string weaponMovement(const BuildLook& look, int facing, std::string_view doing = "gua");
