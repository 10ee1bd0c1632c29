#pragma once

#include <map>
#include <vector>

#include "guideline/guide_action.h"

// After the beginner's guide come pairs: a few words when the player is ready for something, and the lesson itself.
enum class EnumGuildType {
    beginner = 1,
    ArmyActivePrepare,
    ArmyActive,
    ArmyUpgradePrepare,
    ArmyUpgrade,
    HeroEvolvePrepare,
    HeroEvolve,
    EquipEvolvePrepare,
    EquipEvolve,
    EquipUpgradePrepare,
    EquipUpgrade,
    EquipDungeonPrepare,
    EquipDungeon,
};

using GuideRows = std::map<EnumGuildType, std::vector<StepList>>;
GuideRows guideRows();

struct GuideProgress {
    bool isFinish = false;
    int step = 1;        // the next list of its row
    GuideTest fun = {};  // true: the player is ready for this guide
};
std::map<int, GuideProgress> startingProgress();  // by EnumGuildType; the server may know further ones
