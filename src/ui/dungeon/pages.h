#pragma once

#include "messages/dungeon.h"
#include "ui/common/page.h"

class WindowRegistry;

// The windows of the card dungeons and of the world boss, and what each is opened with.

struct DungeonPage {
    int dungeonId = 0;
};

struct ActiveDungeonsPage {
    int dungeonType = 0;  // DungeonType
};

inline constexpr Page<> dungeon_ui{"dungeon_ui"};  // the checkpoint map
inline constexpr Page<DungeonPage> dungeon_launch_ui{"dungeon_launch_ui", Lies::Above};
inline constexpr Page<DungeonPage> trust_set_ui{"trust_set_ui", Lies::Above};  // a sweep
inline constexpr Page<s2c_dungeon_trust> trust_ret_ui{"trust_ret_ui", Lies::Above};
inline constexpr Page<> extand_hero_bag_ui{"extand_hero_bag_ui", Lies::Above};  // only the console opens it

inline constexpr Page<> active_main_ui{"active_main_ui"};
inline constexpr Page<ActiveDungeonsPage> active_dungeon_ui{"active_dungeon_ui"};
inline constexpr Page<> world_boss_launch_ui{"world_boss_launch_ui"};  // the boss that was asked for last

// Over the card battle.
inline constexpr Page<DungeonPage> dungeon_formation_change_ui{"dungeon_formation_change_ui"};
inline constexpr Page<s2c_dungeon_result> dungeon_ret_succeed_ui{"dungeon_ret_succeed_ui"};
inline constexpr Page<DungeonPage> dungeon_ret_failed_ui{"dungeon_ret_failed_ui"};
inline constexpr Page<DungeonPage> world_boss_recover_ui{"world_boss_recover_ui"};

void registerCheckpointMap(WindowRegistry& windows);
void registerDungeonLaunchWindows(WindowRegistry& windows);
void registerDungeonResultWindows(WindowRegistry& windows);
void registerTrustWindows(WindowRegistry& windows);
void registerActiveWindows(WindowRegistry& windows);
void registerWorldBossWindows(WindowRegistry& windows);
void registerHeroBagPrompt(WindowRegistry& windows);
inline void registerDungeonWindows(WindowRegistry& windows) {
    registerCheckpointMap(windows);
    registerDungeonLaunchWindows(windows);
    registerDungeonResultWindows(windows);
    registerTrustWindows(windows);
    registerActiveWindows(windows);
    registerWorldBossWindows(windows);
    registerHeroBagPrompt(windows);
}
