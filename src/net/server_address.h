#pragma once

#include <string>

// Where the game server listens, by the text of a setting. None, or one that is no port: where it always does.
int portOf(const std::string& text);
