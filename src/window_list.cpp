#include "window_list.h"

#include "ui/building/building_window.h"
#include "ui/common/window_registry.h"
#include "ui/hud/hud.h"
#include "ui/shop/shop_window.h"

void registerWindows(WindowRegistry& windows) {
    registerHudWindows(windows);
    registerBuildingWindows(windows);
    registerShopWindows(windows);
}
