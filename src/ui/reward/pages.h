#pragma once

#include "ui/common/page.h"

inline constexpr Page<> active_sign_ui{"active_sign_ui"};
inline constexpr Page<> activity_ui{"activity_ui"};
inline constexpr Page<> first_charge_ui{"first_charge_ui"};
inline constexpr Page<> vip_ui{"vip_ui"};
inline constexpr Page<> wheel_ui{"wheel_ui"};
