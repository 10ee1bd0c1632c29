#pragma once

#include <string_view>

namespace server {

// For the names of players and clans: decent, not those of the game itself, and only of characters that show, with
// single spaces between them. So no name is empty to the eye, breaks a line, or differs from another by something that
// nobody sees.
bool isFitName(std::string_view name);

}  // namespace server
