#pragma once
#include "common/by_id.h"
#include "common/grid.h"

#include <array>
#include <string_view>

// How a village is drawn: sizes, places and depths on its map, in pixels at scale 1.

inline constexpr std::array<int, 2> tilePngSize{64, 32};     // a cell
constexpr int bg_width = 2560, bg_height = 2048;             // the whole map
constexpr int landBeyondMap = 256;                           // at its left and right: no corner lies under the buttons
constexpr int tileMapDiff_X = 0, tileMapDiff_Y = 480;        // lower left corner of the grid's box in it
constexpr int tileMapDiff_fb_X = 0, tileMapDiff_fb_Y = 480;  // on expeditions

constexpr double jq_scene_max_scale = 1.2;
constexpr double jq_scene_min_scale = 0.5;
constexpr double jq_battle_view_scale = 2.2;  // card battle

constexpr double jq_default_map_scale(int sceneType) { return sceneType == 10 ? 1 : 0.75; }
constexpr Offset jq_default_map_pos(int sceneType) { return sceneType == 10 ? Offset{-600, -800} : Offset{-300, -580}; }

// Depth of what stands on the map: this less its y. What is selected or dragged takes the value itself.
constexpr int jq_config_max_zorder = 4000;

// Buildings
constexpr int jq_build_nameLbl_fontsize = 24;
inline constexpr std::array jq_build_tag_text{"研究", "制作法术", "冷却中", "训练"};
constexpr double jq_config_select_build_scale_value = 0.08;  // the bounce of a selected building
constexpr double jq_config_select_build_scale_time1 = 0.08;
constexpr double jq_config_select_build_scale_time2 = 0.12;
constexpr double jq_build_dead_remove_time = 0.15;  // seconds in which the figure of a fallen building collapses
constexpr double jq_build_canhai_show_time = 0.25;
constexpr double jq_build_ch_pos(std::string_view remains) {  // scale of the ruins
    if (remains == "ty_m2") return 0.5;
    return remains == "ty_s2" || remains == "ty_m3" || remains == "ty_m4" || remains == "ty_j1" ? 0.7 : 1;
}
constexpr double jq_build_speedup_sprite_scale = 0.8;
constexpr Offset jq_build_speedup_sprite_pos{0, -25};

inline constexpr std::array<Offset, 5> jq_gather_particle_pos{{{0, 120}, {0, 110}, {0, 80}, {0, 90}, {0, 90}}};

struct RailPlace {
    double scale, x, y;
};
constexpr auto jq_build_rail_data =
    byLevel<RailPlace>({{1, 0, 0}, {1, 0, 0}, {1, 0, 0}, {1, 0, 0}});  // fence by footprint

// The archer on an arrow tower and the mage on a mage tower, by the tower's level.
constexpr auto jq_build_gjt_soldier = byLevel<Offset>({{0, -10},
                                                       {0, -10},
                                                       {0, -10},
                                                       {0, -10},
                                                       {0, -10},
                                                       {2, -16},
                                                       {2, -16},
                                                       {2, -16},
                                                       {2, -16},
                                                       {2, -16},
                                                       {2, -16},
                                                       {2, -16}});
constexpr auto jq_build_fst_soldier =
    byLevel<Offset>({{8, 12}, {8, 12}, {8, 18}, {3, 16}, {3, 16}, {3, 13}, {0, 12}, {2, 10}});

// Clan name and flag on the clan castle
constexpr int jq_clan_name_size = 20;
constexpr double jq_clan_icon_scale = 0.5;
constexpr Offset jq_clan_icon_pos{0, 120};

// Units
constexpr double jq_soldier_dead_scale = 0.6;
constexpr double SoldierShadeScale = 0.2;

// Strolling through the village
constexpr double jq_config_soldier_move_time = 4;    // seconds between two walks of the camps' troops
constexpr int jq_config_soldier_move_count_min = 1;  // troops that set out at once
constexpr int jq_config_soldier_move_count_max = 3;
struct ChatterTimes {
    double leastWait, mostWait, shown;
};
constexpr ChatterTimes jq_main_villager_chat_show_time{12, 30, 5};

// Spells drop from above
constexpr double jq_magic_drop_time = 0.4;
constexpr double jq_magic_drop_y = 400;
constexpr double jq_magic_drop_angle = 720;

// Buttons under the selected building
constexpr int jq_show_btn_height1 = 74;   // their middle, in the village
constexpr int jq_show_btn_height2 = 220;  // in the layout editor
constexpr int jq_show_btn_levLbl_Y = 20;  // of the title above them

// The designers' values that no code reads yet. Whoever starts to use one moves it to its subject above.
constexpr double jq_config_build_scale = 1;  // figures are drawn at the size of the grid
constexpr double jq_build_blood_scale = 0.3;
constexpr Offset jq_dct_animation_pos{2, -100};  // beam of the hidden tower
constexpr double jq_config_soldier_scale = 1;
constexpr double jq_soldier_blood_scale = 0.2;
constexpr double jq_hero_blood_scale = 0.4;
constexpr int add_life_posy = -20;
constexpr auto jq_solder_weapon_pos = byId<Offset>({{2, {0, 24}},
                                                    {6, {0, 0}},
                                                    {7, {0, 28}},
                                                    {8, {0, 20}},
                                                    {9, {0, 40}},
                                                    {100, {0, 20}},
                                                    {105, {0, 24}},
                                                    {106, {0, 20}},
                                                    {51, {0, 30}},
                                                    {53, {0, 30}}});
constexpr auto jq_soldier_weapon_scale = byId<double>({{9, 1.4}}, 1);

// Place of a building's shadow and health bar. Buildings that aren't listed have only the shadow painted in their
// figure.
struct BuildShadow {
    double scale = 0;
    Offset shadow, blood;
};
constexpr auto jq_build_shadow_config =
    byId<BuildShadow>({{1, {0.9, {-30, 30}, {0, 30}}}, {18, {0.35, {-3, -11}, {}}}, {906, {0, {0, 70}, {-5, 60}}}});
