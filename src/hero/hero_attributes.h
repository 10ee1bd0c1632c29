#pragma once

#include <map>
#include <span>

#include "hero/hero_config.h"

// What a hero is worth in a fight, with all that he wears.

std::map<int, int> GetHeroEquipAttributeData(const EquipMgr& equips, const Hero& hero);  // bonus by property
HeroAttributes GetHeroAttributeData(const EquipMgr& equips, const Hero& hero);
// As if the hero were fully developed: where the bars in his window end.
HeroAttributes GetHeroUltraAttributeData(const EquipMgr& equips, const Hero& hero);
int GetHeroFightPowerData(const EquipMgr& equips, const Hero& hero);

// Combinations that hold for a hero while these others stand in the formation with him.
std::vector<const HeroCombinationRow*> GetCombinationActivated(const HeroDataMgr& heroes, const Hero& hero,
                                                               std::span<const std::int64_t> formation);
std::map<int, int> GetCombinationAttributeData(const HeroDataMgr& heroes, const Hero& hero,
                                               std::span<const std::int64_t> formation);
