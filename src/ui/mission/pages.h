#pragma once

#include "ui/common/page.h"

inline constexpr Page<> achieve_ui{"achieve_ui"};  // achievements, daily tasks, main missions
