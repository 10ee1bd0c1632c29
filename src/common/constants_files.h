#pragma once
#include <array>

// Folders and names of art that code puts together.

constexpr const char* buildUIPath = "res/ui/build_ui/";
constexpr const char* jq_scene_tx_path = "res/build/scene_animation/";
constexpr const char* jq_scene_fb_tx_path = "res/effect/dungeon/";
constexpr const char* jq_build_effic_path = "res/build/scene_animation/";
constexpr const char* jq_scene_fb_build_path = "res/build/scene_fb_build/";
constexpr const char* jq_solder_animation_path = "res/soldier/all/";
constexpr const char* jq_solder_weapon_path = "res/soldier/weapon/";
constexpr const char* DEFAULT_BG_IMAGE = "res/ui/newui/h_head_image007.png";

inline constexpr std::array jq_config_tomb_png{"res/build/tomb1.png", "res/build/tomb2.png"};  // water, oil
inline constexpr std::array jq_config_resourse_png{"res/ui/newui/g_img_gold.0.png", "res/ui/newui/g_img_warter.0.png",
                                                   "res/ui/newui/g_img_oil.0.png", "res/ui/newui/g_img_gem.0.png"};
inline constexpr const auto& jq_config_build_gather_png = jq_config_resourse_png;

// The figure of a building type, obstacle or decoration; null for the trap that has none.
const char* jq_build_armature_name(int buildType);

// The designers' values that no code reads yet. Whoever starts to use one moves it to its subject above.
constexpr const char* jq_load_path = "res/ui/loading/";
