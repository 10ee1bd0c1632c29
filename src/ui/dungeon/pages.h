#pragma once

#include "messages/dungeon.h"
#include "ui/common/page.h"

struct DungeonPage {
    int dungeonId = 0;
};

inline constexpr Page<> dungeon_ui{"dungeon_ui"};  // the checkpoint map
inline constexpr Page<> active_main_ui{"active_main_ui"};

// Over the card battle.
inline constexpr Page<DungeonPage> dungeon_formation_change_ui{"dungeon_formation_change_ui"};
inline constexpr Page<s2c_dungeon_result> dungeon_ret_succeed_ui{"dungeon_ret_succeed_ui"};
inline constexpr Page<DungeonPage> dungeon_ret_failed_ui{"dungeon_ret_failed_ui"};
inline constexpr Page<DungeonPage> world_boss_recover_ui{"world_boss_recover_ui"};
