#pragma once

#include <filesystem>
#include <string>

#include "engine/draw/geometry.h"

// Draws what stands and walks on maps as the game shows it at a scale of the map. Pages: "buildings 3 9" (types from,
// to), "states", "village", "units", "heroes". False when there is no such page.
bool drawShowroom(const std::string& page, const std::filesystem::path& picture, Size pixels, float scale);
