#pragma once

#include "ui/common/page.h"

struct Workshop {
    int serverId = 0;  // of the building that was tapped
};

inline constexpr Page<Workshop> barrack_ui{"barrack_ui"};
inline constexpr Page<Workshop> lab_ui{"lab_ui"};
inline constexpr Page<Workshop> spell_factory_ui{"spell_factory_ui"};
