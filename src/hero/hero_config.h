#pragma once

#include <array>
#include <optional>
#include <vector>

#include "config/tables.h"
#include "hero/hero.h"

// What the design tables say of heroes. Rows that an id alone finds have no function here: use
// g_CSVHashConfig.hero.find(type).

// The numbers by which equipment and combinations name an attribute. EnumPropertyField holds its field at the same
// place.
enum EnumPropertyType { PROPERTY_FIRST = 2, PROPERTY_DAMAGE = 3, PROPERTY_HP = 6, PROPERTY_LAST = 11 };
using HeroAttributes = HeroProRow;
inline constexpr std::array<int HeroAttributes::*, 12> EnumPropertyField{nullptr,
                                                                         nullptr,
                                                                         &HeroAttributes::move_speed,
                                                                         &HeroAttributes::damage,
                                                                         &HeroAttributes::attack_speed,
                                                                         &HeroAttributes::damage_sec,
                                                                         &HeroAttributes::hp,
                                                                         &HeroAttributes::attack_range,
                                                                         &HeroAttributes::ai_area,
                                                                         &HeroAttributes::damage_range,
                                                                         &HeroAttributes::damage_count,
                                                                         &HeroAttributes::score};
const char* GetPropertyTitleString(int property);  // "" for none

int GetColorFactor(int color);    // percent; 0 for an unknown colour
int GetStarLvlFactor(int stars);  // percent more
const HeroProRow* GetAttributeCfg(int type, int level);

// The row with colour, stars and aptitudes (a point is a percent) worked into speed, damage and hit points; none
// without a row.
std::optional<HeroAttributes> GetAttributeRealistic(int type, int level, int color, int stars,
                                                    const Potentials& potentials = {});

int GetUpgradeExperience(int level, int color);  // from the start of this level to the next one
const HeroEvolutionRow* GetEvolutionMaterial(int type);
const HeroAptAddRow* GetAptitudInfo(int total, int feedType);
const HeroAptDisRow* GetAptitudDisInfo(int total);

std::vector<const HeroCombinationRow*> GetCombinationList(int type);
std::vector<const HeroMaterialRow*> GetPromptList(int item);  // where it can be won

// Pictures by colour, "" for an unknown one.
const char* GetHeroColorImage(int color);
const char* GetHeroFrameImage(int color, bool owned = true, bool chosen = false);
const char* GetHeroFrameBackgroud(int color);
