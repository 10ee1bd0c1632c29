#pragma once

#include <cstdint>

#include "ui/common/page.h"

struct GarrisonPage {
    int hallServerId = 0;  // 0: the first one
};
struct DevelopPage {
    std::int64_t heroId = 0;  // 0: the one that was chosen last
};
enum class EquipMode { Evolve = 1, Strengthen = 2 };

inline constexpr Page<GarrisonPage> ui_HeroOperate{"ui_HeroOperate"};
inline constexpr Page<DevelopPage> ui_HeroDevelop{"ui_HeroDevelop"};
inline constexpr Page<EquipMode> ui_Equip{"ui_Equip"};
inline constexpr Page<> ui_HeroFramework{"ui_HeroFramework"};
