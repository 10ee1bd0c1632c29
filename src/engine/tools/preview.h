#pragma once

#include <filesystem>
#include <string>

#include "engine/draw/geometry.h"

// Draws a file as the game would show it; false, with a line in the log, when it can't.
bool drawPreview(const std::string& file, const std::filesystem::path& picture, Size pixels);
