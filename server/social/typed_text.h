#pragma once

#include <string>
#include <string_view>

namespace server {

// What a player has typed, as others may see it: one line of so many characters at most, forbidden words masked.
std::string tidied(std::string_view typed, int mostCharacters);

}  // namespace server
