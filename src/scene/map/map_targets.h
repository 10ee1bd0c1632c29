#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "common/grid.h"
#include "engine/node/target.h"

class GameManager;

// What a guide points at and a tour taps in the village on the screen.
Target buildingTarget(GameManager& manager, std::int64_t building);
Target cellTarget(GameManager& manager, MapPoint cell);

// As tours write it: "building_10" is the first of type 10, "cell_20_21" a cell.
std::optional<Target> villageTarget(GameManager& manager, const std::string& name);
