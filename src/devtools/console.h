#pragma once

#include <string_view>

#include "core/script.h"
#include "ui/common/page.h"

class Game;
class WindowRegistry;

// The script console: how developers and tours reach what the running game never opens. It exists only with the
// developer setting, and opens from the settings.
inline constexpr Page<> debug_ui{"debug_ui"};
void registerConsole(WindowRegistry& windows);

// Runs a script in the sandbox, with the functions of script_functions.cpp.
Script::Result runScript(Game& game, std::string_view text);
