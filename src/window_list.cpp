#include "window_list.h"

#include "ui/common/window_registry.h"
#include "ui/hud/role_panel.h"

void registerWindows(WindowRegistry& windows) { registerHudWindows(windows); }
