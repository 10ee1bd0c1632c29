#pragma once

#include <filesystem>

namespace server::balance {

// Whether a player who comes after the neighbours' attacks can still turn his clan's wars. The folder takes the worlds.
void showWars(const std::filesystem::path& folder);

}  // namespace server::balance
