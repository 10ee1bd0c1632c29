#pragma once
#include "common/by_id.h"

#include <array>

// Rules of the village that need no table. Prices are in the resource or in gems, times in seconds.

// What the town hall itself holds of gold, water and oil.
inline constexpr std::array<int, 3> jq_home_rom{2500, 2500, 1000};

constexpr int jq_config_by_speedup_dem = 10;  // boosting a barracks, while no activity has another price
constexpr int jq_config_fs_speedup_dem = 10;  // spell factory
constexpr int jq_config_zy_speedup_dem = 1;   // producers pay their level less this for a boost
constexpr int jq_dial_need_dem = 10;          // a draw of the lucky wheel
constexpr int jq_min_energy_value = 6;        // energy of an expedition fight

// By town-hall level.
constexpr auto jq_config_search_cast =
    byLevel({10, 50, 75, 110, 170, 250, 380, 580, 750, 1000});  // gold for an opponent
constexpr auto jq_villager_count = byLevel({5, 5, 5, 5, 5, 5, 5, 5, 5, 15});

struct SlaveConfig {
    int vassals = 0;
    int housing = 0;  // of the troops stationed at one of them
};
constexpr auto jq_slave_config =
    byLevel<SlaveConfig>({{0, 0}, {0, 0}, {1, 10}, {1, 15}, {2, 15}, {2, 20}, {3, 20}, {3, 25}, {4, 30}, {5, 35}});

// Gained for a tombstone that is cleared away.
constexpr int jq_config_tomb_price1 = 100;  // water
constexpr int jq_config_tomb_price2 = 5;    // oil

// A shield is named by its days. After buying one the same kind is off the shelf for some days.
constexpr auto jq_shield_cd_value = byId<int>({{1, 7}, {2, 14}, {7, 35}});

constexpr int jq_request_cd = 1200;       // between two requests for troops
constexpr int jq_lottery_cd = 48 * 3600;  // between two free draws from the gem chest

constexpr int shortestName = 4, longestName = 12;  // of a village; a Han character counts as two

// A new account. The guide relies on it: the first building that it teaches to buy is payable, the second isn't yet.
constexpr int startGold = 1000, startWater = 750, startOil = 0, startGems = 500;
constexpr int startHero = 50;
constexpr std::array<std::array<int, 2>, 2> startTroops{{{1, 10}, {2, 5}}};  // type, number
constexpr std::array<int, 3> startResearch{1, 2, 3};  // known at level 1; the rest waits for the laboratory

// The designers' values that no code reads yet. Whoever starts to use one moves it to its subject above.
inline constexpr std::array<int, 3> jq_shield_cd_time{1, 2, 7};  // days of the shields on sale
