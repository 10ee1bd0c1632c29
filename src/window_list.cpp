#include "window_list.h"

#include "ui/common/window_registry.h"

void registerWindows(WindowRegistry&) {}
