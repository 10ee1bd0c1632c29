#pragma once

#include "ui/common/page.h"

class WindowRegistry;

inline constexpr Page<> achieve_ui{"achieve_ui"};  // achievements, daily tasks, main missions

void registerMissionWindow(WindowRegistry& windows);
