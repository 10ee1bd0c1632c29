#pragma once

#include "ui/common/page.h"

class WindowRegistry;

inline constexpr Page<> role_ui{"role_ui"};                    // who I am, the settings, the news
inline constexpr Page<> hero_message_ui{"hero_message_ui"};    // what there is to do for heroes
inline constexpr Page<> equip_message_ui{"equip_message_ui"};  // what there is to do for their equipment
inline constexpr Page<> gm_cmd_ui{"gm_cmd_ui"};                // only for developers

void registerHudWindows(WindowRegistry& windows);
void registerGMCmdWindow(WindowRegistry& windows);
