#pragma once

#include <vector>

#include "scene/village/build_action.h"

class Player;
struct BuildRecord;

// What may be done with a building of the own village now, in the order of its buttons.
std::vector<BuildAction> actionsFor(const Player& player, const BuildRecord& building);
