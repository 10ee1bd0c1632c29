#pragma once

#include <string>

#include "messages/dungeon.h"
#include "ui/common/page.h"

class WindowRegistry;

// The windows of the expeditions, and what each is opened with.

struct ExpeditionPage {
    int expedition = 0;  // for the map, 0: where the player has left it
};

struct SweepPage {
    int expedition = 0;
    int count = 0;  // 0: the usual number of runs
};

struct ChestPage {
    int chapterId = 0;
};

struct JoiningHero {
    int type = 0;
};

struct MaterialPage {
    int item = 0;
};

inline constexpr Page<ExpeditionPage> dungeon_map_ui{"dungeon_map_ui"};
inline constexpr Page<ExpeditionPage> expedition_launch_ui{"expedition_launch_ui", Lies::Above};
inline constexpr Page<SweepPage> expedition_strafe_ui{"expedition_strafe_ui", Lies::Above};
inline constexpr Page<s2c_dungeon_trust> expedition_strafe_ret_ui{"expedition_strafe_ret_ui", Lies::Above};
inline constexpr Page<ChestPage> dungeon_section_award_ui{"dungeon_section_award_ui", Lies::Above};
inline constexpr Page<JoiningHero> hero_joins_ui{"hero_joins_ui", Lies::Above};
inline constexpr Page<MaterialPage> ui_MaterialGuide{"ui_MaterialGuide", Lies::Above};  // where an item drops

// The key node of an expedition's point, once the map has shown its kind. The other key nodes of these windows are
// "CloseFBLaunch" (the map's), "ExpeditionAttack", "ExpeditionSweep", "SweepStart" and "SweepTakeAward".
inline std::string expeditionPointKey(int expedition) { return "ExpeditionPoint" + std::to_string(expedition); }

void registerExpeditionWindows(WindowRegistry& windows);
