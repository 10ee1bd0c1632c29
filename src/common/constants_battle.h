#pragma once
#include "common/by_id.h"
#include "common/game_types.h"
#include "common/grid.h"

#include <array>

// Numbers that the course of a fight depends on, beside the design tables. Distances are pixels of the map.

constexpr double jq_press_time = 0.8;       // seconds until a press counts as held
constexpr double jq_press_push_tick = 0.2;  // between two troops dropped by a held press
constexpr int jq_battle_block_value = 6;    // weight of a wall on the BattleMap
constexpr int jq_battle_attackerFactor = 2;
constexpr double jq_clan_troop_push_time = 0.5;  // between two troops that leave a clan castle

constexpr double jq_config_soldier_move_speed = 4;  // px/s for each point of a unit's move_speed
constexpr int jq_config_soldier_pather_time = 3;    // steps between two rounds of path searches
constexpr int jq_config_soldier_pather_count = 40;  // searches in a round

constexpr int jq_soldier_dead_count = 3;   // units that a splitting troop leaves
constexpr int jq_skill_soldier_count = 3;  // summoned units that a troop keeps

constexpr double jq_build_weapon_speed = 250;  // of projectiles, px/s
constexpr double jq_build_soldier_speed = 400;
constexpr double jq_build_particle_time = 2;  // least seconds between two bursts of lost resources

// Height of the point that shots at a unit aim for.
constexpr auto jq_weapon_attck_soldier_y =
    byId<int>({{1, 3},   {2, 3},    {3, 3},    {4, 20},   {5, 30},   {6, 46},   {7, 20},  {8, 48},  {9, 68},
               {10, 3},  {50, 18},  {51, 16},  {52, 16},  {53, 12},  {54, 30},  {55, 12}, {56, 16}, {57, 30},
               {58, 68}, {100, 46}, {101, 28}, {102, 46}, {103, 18}, {105, 16}, {106, 48}});

// Where the shots of a defence leave it, by its facing from 1 up; one entry serves all facings.
inline constexpr std::array<Offset, 36> cannonMuzzles{
    {{-35, 94}, {-35, 99}, {-33, 108}, {-31, 114}, {-29, 116}, {-24, 117}, {-21, 121}, {-13, 126}, {-9, 133},
     {0, 132},  {10, 130}, {16, 127},  {21, 125},  {29, 120},  {34, 116},  {37, 110},  {40, 104},  {42, 99},
     {40, 95},  {38, 88},  {34, 84},   {31, 83},   {27, 80},   {24, 77},   {20, 75},   {15, 74},   {10, 71},
     {1, 69},   {-3, 71},  {-8, 75},   {-12, 75},  {-15, 77},  {-19, 81},  {-24, 83},  {-30, 83},  {-30, 89}}};
inline constexpr std::array<Offset, 5> mortarMuzzles{{{2, 100}, {-9, 92}, {-2, 86}, {14, 100}, {5, 105}}};
inline constexpr std::array<Offset, 8> arrowTowerMuzzles{
    {{0, 120}, {0, 125}, {-5, 120}, {0, 130}, {0, 120}, {10, 130}, {10, 95}, {-10, 130}}};
inline constexpr std::array<Offset, 36> crossbowMuzzles{
    {{-30, 102}, {-22, 106}, {-20, 106}, {-20, 112}, {-16, 114}, {-14, 115}, {-10, 116}, {-6, 120}, {-3, 120},
     {2, 123},   {6, 123},   {12, 120},  {15, 117},  {18, 114},  {28, 112},  {32, 108},  {29, 103}, {30, 101},
     {30, 96},   {28, 92},   {25, 90},   {24, 84},   {19, 81},   {13, 78},   {10, 78},   {6, 75},   {2, 75},
     {-3, 75},   {-8, 78},   {-12, 78},  {-8, 84},   {-18, 84},  {-22, 88},  {-26, 93},  {-26, 96}, {-30, 97}}};

constexpr Offset WeaponOffset(int buildType, int facing) {
    const auto pick = [facing](const auto& muzzles) {
        return facing < 1 || facing > static_cast<int>(muzzles.size()) ? muzzles[0] : muzzles[facing - 1];
    };
    switch (buildType) {
        case CANNON: return pick(cannonMuzzles);
        case MORTAR: return pick(mortarMuzzles);
        case ARROW_TOWER: return pick(arrowTowerMuzzles);
        case AIR_DEFENSE:
        case FIRE_TOWER: return {0, 120};
        case MAGE_TOWER: return {-20, 120};
        case HIDDEN_TOWER: return {0, -140};
        case CROSSBOW_TOWER: return pick(crossbowMuzzles);
        default: return {};
    }
}

// Where the attack figures of a defence or trap stand: the row band x 100 + level of army.csv.
constexpr auto BuildBandAttackData = byId<int>({{CANNON, 200},
                                                {MORTAR, 201},
                                                {ARROW_TOWER, 203},
                                                {AIR_DEFENSE, 204},
                                                {MAGE_TOWER, 205},
                                                {HIDDEN_TOWER, 206},
                                                {CROSSBOW_TOWER, 207},
                                                {FIRE_TOWER, 209},
                                                {BOMB, 211},
                                                {LARGE_BOMB, 212},
                                                {AIR_BOMB, 213},
                                                {HOMING_AIR_MINE, 214},
                                                {FLING_TRAP, 215}});

constexpr bool hasTwoModes(int buildType) { return buildType == CROSSBOW_TOWER || buildType == FIRE_TOWER; }

// A tower with two modes (1 and 2) has the figures of the second in the next band.
constexpr int attackBand(int buildType, int mode) {
    return BuildBandAttackData[buildType] + (hasTwoModes(buildType) && mode == 2 ? 1 : 0);
}
