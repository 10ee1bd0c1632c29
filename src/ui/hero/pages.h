#pragma once

#include <cstdint>

#include "ui/common/page.h"

class WindowRegistry;

// The windows of heroes and their equipment, and what each is opened with.

struct GarrisonPage {
    int hallServerId = 0;  // 0: the first one
};

enum EnumHeroDevelopPanelType { EPT_MainPanel = 1, EPT_Evolution, EPT_StarUp, EPT_AptitudeAdd, EPT_AptitudeDis };
struct DevelopPage {
    std::int64_t heroId = 0;  // 0: the one that was chosen last
    EnumHeroDevelopPanelType panel = EPT_MainPanel;
};

enum class EquipMode { Evolve = 1, Strengthen = 2 };
enum TblHeroPageTag { pageWearEquip = 1, pageUpgradeEquip };

inline constexpr Page<GarrisonPage> ui_HeroOperate{"ui_HeroOperate"};
inline constexpr Page<DevelopPage> ui_HeroDevelop{"ui_HeroDevelop"};
inline constexpr Page<EquipMode> ui_Equip{"ui_Equip"};  // the smithy
// The card mode's two windows, each with a page for wearing and one with the smithy.
inline constexpr Page<TblHeroPageTag> equip_ui{"equip_ui"};
inline constexpr Page<> ui_HeroFramework{"ui_HeroFramework"};

void registerGarrisonWindow(WindowRegistry& windows);
void registerDevelopWindow(WindowRegistry& windows);
void registerEquipWindows(WindowRegistry& windows);
inline void registerHeroWindows(WindowRegistry& windows) {
    registerGarrisonWindow(windows);
    registerDevelopWindow(windows);
    registerEquipWindows(windows);
}
