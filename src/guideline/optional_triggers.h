#pragma once

#include "guideline/guide_tables.h"

struct p_equip;

// Whether the player is ready for an optional guide. One that he has outgrown is marked as finished, with its lesson.
bool funCheckOptionalGuild_ArmyActive(Game& game);
bool funCheckOptionalGuild_ArmyUpgrade(Game& game);
bool funCheckOptionalGuild_HeroEvolve(Game& game);
bool funCheckOptionalGuild_EquipEvolve(Game& game);
bool funCheckOptionalGuild_EquipUpgrade(Game& game);
bool funCheckOptionalGuild_OpenDungeon(Game& game);

constexpr EnumGuildType lessonAfter(EnumGuildType preparation) {
    return static_cast<EnumGuildType>(static_cast<int>(preparation) + 1);
}

// What the lessons are about.
constexpr int guideTechnology = 1;
const p_equip* guidePiece(Game& game);  // a worn weapon of the first kind; null when there is none
