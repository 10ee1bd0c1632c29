#pragma once

#include <vector>

#include "hero/hero.h"

struct Village;

// Heroes as messages carry them: one record with all that the hero wears.
// Adds the hero or brings him up to date. False for a record without id.
bool AddHeroData(Village& village, const p_hero& record);
std::int64_t joinHero(Village& village, int type);  // a new hero, at level 1; returns his id
p_hero recordOf(const Village& village, const Hero& hero);

const Hero* GetHeroData(const Village& village, std::int64_t hero);
Hero* GetHeroData(Village& village, std::int64_t hero);
int GetCanActiveHeroCount(const HeroDataMgr& heroes);  // won and not looked at yet

// An entry of a list of heroes: one whom the player has, or the first form of one whom he lacks.
struct HeroLine {
    int type = 0;         // row of hero.csv; 0: nobody
    std::int64_t id = 0;  // 0: not won yet
    friend bool operator==(const HeroLine&, const HeroLine&) = default;
};
// The player's own heroes first, and each group by `hero_type`. Empty for a player without heroes.
std::vector<HeroLine> SortHero(const HeroDataMgr& heroes);
