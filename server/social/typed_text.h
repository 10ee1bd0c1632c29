#pragma once

#include <string>
#include <string_view>

namespace server {

class Session;

// What a player has typed, as others may see it: one line of so many characters at most, forbidden words masked. Empty
// when nothing of it shows.
std::string tidied(std::string_view typed, int mostCharacters);

bool writesTooFast(Session& session);  // asked once for each line that goes to other players

}  // namespace server
