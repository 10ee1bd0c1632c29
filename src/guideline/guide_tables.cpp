#include "guideline/guide_tables.h"

#include "guideline/beginner_lists.h"
#include "guideline/optional_lists.h"
#include "guideline/optional_triggers.h"

using enum EnumGuildType;

GuideRows guideRows() {
    return {
        {beginner, {GL_1(), GL_1_1(), GL_2(), GL_3(), GL_4(), GL_6(), GL_7_0(), GL_7_1(), GL_7_2(), GL_7_3(), GL_23()}},
        {ArmyActivePrepare, {GL_101_0()}},
        {ArmyActive, {GL_101_1(), GL_101_2()}},
        {ArmyUpgradePrepare, {GL_102_0()}},
        {ArmyUpgrade, {GL_102_1()}},
        {HeroEvolvePrepare, {GL_103_0()}},
        {HeroEvolve, {GL_103_1()}},
        {EquipEvolvePrepare, {GL_104_0()}},
        {EquipEvolve, {GL_104_1()}},
        {EquipUpgradePrepare, {GL_105_0()}},
        {EquipUpgrade, {GL_105_1()}},
        {EquipDungeonPrepare, {GL_106_0()}},
        {EquipDungeon, {GL_106_1(), GL_106_2()}},
    };
}

std::map<int, GuideProgress> startingProgress() {
    std::map<int, GuideProgress> rows;
    rows[static_cast<int>(beginner)] = {.isFinish = true, .step = 99};  // its progress is `GuideLine::step`
    for (const auto& [type, trigger] : {std::pair{ArmyActivePrepare, &funCheckOptionalGuild_ArmyActive},
                                        {ArmyUpgradePrepare, funCheckOptionalGuild_ArmyUpgrade},
                                        {HeroEvolvePrepare, funCheckOptionalGuild_HeroEvolve},
                                        {EquipEvolvePrepare, funCheckOptionalGuild_EquipEvolve},
                                        {EquipUpgradePrepare, funCheckOptionalGuild_EquipUpgrade},
                                        {EquipDungeonPrepare, funCheckOptionalGuild_OpenDungeon}}) {
        rows[static_cast<int>(type)].fun = trigger;
        rows[static_cast<int>(lessonAfter(type))] = {};
    }
    return rows;
}
