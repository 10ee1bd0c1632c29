#pragma once

#include <optional>
#include <vector>

#include "hero/hero.h"
#include "hero/prices.h"

struct Village;

// How heroes are developed: what each step asks for, and what it does once it is paid. Chance is the server's.
enum EnumHeroDevelopType { EDT_Evolution = 1, EDT_StarUp, EDT_AptitudeAdd, EDT_AptitudeRnd, EDT_AptitudeSave };
enum FeedType { FEED_NORMAL = 1, FEED_GOLD, FEED_GEM };

// None where the hero has nothing more to reach, or the tables name no price.
std::optional<Prices> developPrices(const Hero& hero, EnumHeroDevelopType step, int feed = FEED_NORMAL);
Missing canDevelop(const Village& village, const Hero& hero, EnumHeroDevelopType step, int feed = FEED_NORMAL);

// The heroes that a window recommends for a step: it can be paid now, and there is something to win.
std::vector<std::int64_t> heroesToDevelop(const Village& village, EnumHeroDevelopType step);

bool isAptutideChange(const Hero& hero);  // a proposal waits that differs from the split
bool evolve(Hero& hero);                  // false for a hero who can't evolve any further
void takeSplit(Hero& hero, const Potentials& split);
void gainExperience(Hero& hero, int amount);  // at the top level it is lost
