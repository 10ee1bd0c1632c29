#pragma once

#include "ui/common/page.h"

class WindowRegistry;

// The windows in which troops and spells are made and researched, and what each is opened with.

struct Workshop {
    int serverId = 0;  // of a barracks, a dark barracks or the spell factory
};
struct ArmyInfoPage {
    int armyType = 0;        // a troop or a spell
    bool isUpgrade = false;  // with its next level and the button that researches it
};

inline constexpr Page<Workshop> barrack_ui{"barrack_ui"};
inline constexpr Page<Workshop> spell_factory_ui{"spell_factory_ui"};
inline constexpr Page<> lab_ui{"lab_ui"};
inline constexpr Page<ArmyInfoPage> army_info_ui{"army_info_ui"};

void registerBarracksWindow(WindowRegistry& windows);
void registerSpellFactoryWindow(WindowRegistry& windows);
void registerLabWindow(WindowRegistry& windows);
void registerArmyInfoWindow(WindowRegistry& windows);
inline void registerArmyWindows(WindowRegistry& windows) {
    registerBarracksWindow(windows);
    registerSpellFactoryWindow(windows);
    registerLabWindow(windows);
    registerArmyInfoWindow(windows);
}
