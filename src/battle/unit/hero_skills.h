#pragma once

#include <memory>

#include "battle/battle_effect.h"
#include "config/tables.h"

constexpr int reachOfSkill(int tenthsOfCell) { return (tenthsOfCell + 9) / 10; }

const HeroSkillRow* skillOfHero(int heroType);  // null if he has none
bool takesSkillOrder(int heroType);             // the player starts his skill, once in a fight

// What a hero's skill does beside his blows; null for a skill that only changes his blows.
std::unique_ptr<BattleEffect> makeHeroSkill(BattleField& field, SoldierBase& hero, const HeroSkillRow& row);
