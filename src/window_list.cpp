#include "window_list.h"

#include "ui/common/window_registry.h"
#include "ui/hud/hud.h"

void registerWindows(WindowRegistry& windows) { registerHudWindows(windows); }
