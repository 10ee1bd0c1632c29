/*
 * Computes arena prices, the honour to expect and the fight power of heroes from its arguments
 * alone, and changes nothing. The power sums look up each hero's equipment in the same village.
 */
#include "player/card/arena_rules.h"

#include <algorithm>
#include <array>

#include "hero/hero_attributes.h"
#include "hero/hero_store.h"
#include "player/village.h"

int arenaPrice(int arenaLevel) {
    constexpr std::array card_pvp_level{0, 400, 800, 1400, 2000, 2600, 3200, 5000};  // where each band begins
    constexpr std::array card_pvp_cost{10, 100, 200, 500, 700, 800, 1000};           // the last holds from there on
    // Counts the bands that begin at or below the level: 399 gives 1 and costs 10, 400 gives 2 and
    // costs 100. The clamp catches negative levels and those from 5000 on, where the count of 8
    // exceeds the seven prices.
    const auto band = std::ranges::upper_bound(card_pvp_level, arenaLevel) - card_pvp_level.begin();
    return card_pvp_cost[std::clamp<std::ptrdiff_t>(band, 1, std::ssize(card_pvp_cost)) - 1];
}

int expectedHonour(int arenaLevel, int opponentsLevel) {
    constexpr double amongEquals = 30, levelsAPoint = 35, least = 9, most = 45;
    const double lead = static_cast<double>(arenaLevel) - opponentsLevel;
    // An opponent 350 points ahead gives 30 + 10 = 40, one 700 behind gives 10. Fractions are cut
    // off.
    return static_cast<int>(std::clamp(amongEquals - lead / levelsAPoint, least, most));
}

int CalculateLeadership(int color, int grade) {
    constexpr int ofEverybody = 3;
    return ofEverybody + color + grade;
}

int fightPowerOf(const Village& village) {
    int power = 0;
    for (const auto& [id, hero] : village.heroes) power += GetHeroFightPowerData(village.equips, hero);
    return power;
}

int fightPowerOf(const Village& village, std::span<const std::int64_t> heroes) {
    int power = 0;
    // A hero listed twice counts twice.
    for (const std::int64_t id : heroes)
        if (const Hero* hero = GetHeroData(village, id)) power += GetHeroFightPowerData(village.equips, *hero);
    return power;
}
