#pragma once

#include "ui/common/page.h"

struct ExpeditionPage {
    int expedition = 0;  // the map shows it; 0: as far as the player has come
};

struct MaterialPage {
    int item = 0;
};

inline constexpr Page<MaterialPage> ui_MaterialGuide{"ui_MaterialGuide", Lies::Above};  // where an item drops
inline constexpr Page<ExpeditionPage> dungeon_map_ui{"dungeon_map_ui"};
inline constexpr Page<> buy_energy_ui{"buy_energy_ui"};
