#pragma once

#include "ui/common/page.h"

class Game;
class WindowRegistry;

// The window in which a new player names his village.
inline constexpr Page<> naming_ui{"naming_ui"};

void showRenameUI(Game& game);
void registerNamingWindow(WindowRegistry& windows);
