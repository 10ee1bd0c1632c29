#pragma once

#include "ui/common/page.h"

class WindowRegistry;

struct BuildingPage {
    int serverId = 0;
    bool upgrade = false;  // its prices and the button, in place of what the building is
    int moneyType = 0;     // a wall: GOLD or WATER
};

inline constexpr Page<BuildingPage> build_info_ui{"build_info_ui"};

void registerBuildingWindows(WindowRegistry& windows);
