#pragma once
#include <array>
#include <string_view>

// Constants of the card battles.

constexpr int ownCamp = 1, opposingCamp = 2;  // in the arena: attacker and defender
constexpr int mostCardRounds = 30;
constexpr int usualCardWaves = 3;                                  // a world boss has six
constexpr int waveWon = 1, cardBattleWon = 2, cardBattleLost = 3;  // `result` of a wave; any other is lost too

// Six cells of a formation's block of 7 rows and 9 columns, by pattern from 0.
constexpr std::array<std::array<int, 6>, 7> jq_formation_config{{{4, 1, 7, 40, 37, 43},
                                                                 {4, 10, 16, 31, 46, 52},
                                                                 {4, 20, 24, 40, 55, 61},
                                                                 {4, 10, 16, 31, 56, 60},
                                                                 {4, 1, 7, 58, 38, 42},
                                                                 {4, 1, 16, 32, 38, 60},
                                                                 {4, 1, 16, 32, 38, 60}}};

// Movement of the projectile that a figure shoots.
constexpr std::string_view jq_fb_hero_weapon(std::string_view figure) {
    return figure == "hero_53" || figure == "hero_58" ? "fsw1" : "gj1";
}
