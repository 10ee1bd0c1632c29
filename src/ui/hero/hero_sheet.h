#pragma once

#include <array>
#include <string>

#include "hero/hero_config.h"
#include "hero/hero_store.h"
#include "ui/common/pieces/figure_bars.h"

// What the hero windows tell of a hero, as texts and shares.

using HeroBars = std::array<FigureBar, 4>;
HeroBars developBars(const EquipMgr& equips, const Hero& hero);    // damage, life, skill, aptitude
HeroBars evolutionBars(const EquipMgr& equips, const Hero& hero);  // the same, beside those of his next colour
HeroBars garrisonBars(const Village& village, HeroLine line);      // damage, life, rest, skill

// One of the shares of damage, life and speed, in tenths, and the figure that it raises.
struct AptitudeShare {
    int now = 0, proposed = 0;
    FigureBar figure;
};
std::array<AptitudeShare, 3> aptitudeShares(const EquipMgr& equips, const Hero& hero);

Hero evolved(Hero hero);                // himself where nothing follows
const HeroSkillRow* skillOf(int type);  // null without a row
std::string aptitudeText(int tenths);   // "12.5"
