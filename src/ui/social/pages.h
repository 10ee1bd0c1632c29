#pragma once

#include "ui/common/page.h"

inline constexpr Page<> friend_ui{"friend_ui"};
inline constexpr Page<> slave_ui{"slave_ui"};  // master and vassals
