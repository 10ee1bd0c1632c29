/*
 * Keeps fixed design values as compile-time constants: numbers, window texts, and picture names,
 * some of them chosen by colour. A colour lookup goes through ColourImages, which checks the range
 * and falls back to a set picture. DesignConfig builds most of its colour tables from the shared
 * lists in design_images, so a change to one list reaches several members. Other code reads the
 * values through the one constant g_DesignConfig.
 */
#pragma once
#include <array>

// A picture for each colour (rarity) from 1 to 5.
struct ColourImages {
    // Holds pointers, not copies, so the names put in must outlive the table; string literals do.
    std::array<const char*, 5> images;
    const char* otherwise;  // for a colour out of range

    // Both bounds are checked before the shift by one: colour 1 reads images[0], colour 5 reads
    // images[4], and 0 or 6 gives otherwise.
    constexpr const char* operator[](int colour) const {
        return colour < 1 || colour > 5 ? otherwise : images[colour - 1];
    }
};

namespace design_images {

// The position is the colour, so the order counts here and in the lists below. A list with fewer
// than five names would still compile and leave null pointers at its end.
constexpr ColourImages rims{
    {"h_head_image_w.png", "h_head_image_l.png", "h_head_image_b.png", "h_head_image_z.png", "h_head_image_h.png"},
    "h_head_image_w.png"};
constexpr ColourImages thinRims{
    {"h_head_image_w1.png", "h_head_image_l1.png", "h_head_image_b1.png", "h_head_image_z1.png", "h_head_image_h1.png"},
    "h_head_image_w1.png"};
constexpr ColourImages plainRims{
    {"h_head_image_w2.png", "h_head_image_l2.png", "h_head_image_b2.png", "h_head_image_z2.png", "h_head_image_h2.png"},
    "h_head_image_w2.png"};
// The number in a name can't be computed from the colour: colour 2 is h_head_image1.png, but
// colour 1 is h_head_image005.png.
constexpr ColourImages grounds{
    {"h_head_image005.png", "h_head_image1.png", "h_head_image2.png", "h_head_image3.png", "h_head_image4.png"},
    "h_head_image005.png"};

// Heroes of an unknown colour show no picture, items show that of colour 1.
constexpr ColourImages forHeroes(ColourImages images) { return {images.images, ""}; }

}  // namespace design_images

// Named design values that need no table. "%s" and "%d" are filled by the code that shows the text.
struct DesignConfig {
    // Kinds of entries in the clan chat
    int chat_type_none = 0;
    int chat_type_guildapply = 1;
    // Shares its number with chat_type_accepted, so a switch can't have a case for each, and the
    // two have to change together.
    int chat_type_approved = 2;
    int chat_type_accepted = 2;  // the list asks for it under this name
    int chat_type_joined = 3;
    int chat_type_leaved = 4;
    int chat_type_kicked = 5;
    int chat_type_raised = 6;
    int chat_type_lowered = 7;
    int chat_type_share_video = 8;
    // Skips 9 and 10, which belong to the two war entries among the unread values at the end; a
    // new kind that took them would clash.
    int chat_type_refused = 11;
    int chat_type_troops_request = 99;

    // In these prompts %s is whoever accepted, refused, admitted, kicked, raised or lowered
    // somebody. The texts for asking to join and for having left have no placeholder.
    const char* chat_prompt_clan_accepted = "%s接受了该请求";
    const char* chat_prompt_clan_refused = "%s拒绝了该请求";
    const char* chat_prompt_clan_approve = "我想加入你们联盟";
    const char* chat_prompt_clan_joined = "被%s允许加入联盟";
    const char* chat_prompt_clan_leaved = "已离开联盟";
    const char* chat_prompt_clan_kicked = "被%s踢出联盟了";
    const char* chat_prompt_clan_raised = "被%s升职了";
    const char* chat_prompt_clan_lowered = "被%s降职了";

    // Costs, limits and times; a VIP level adds to those marked with VIP
    int base_daily_sign_recover_cost_value = 10;
    int daily_sign_recover_cost_value = 10;  // more for each day already made up this month
    int buy_energy_cost = 100;
    int max_buy_energy_count = 0;  // VIP
    int max_energy_count = 100;    // VIP
    int energy_recover_time = 300;
    int free_trust_count = 0;  // VIP
    int trust_cost_value = 5;
    int expedition_normal_chapter_count = 6;
    int lottery_gem_cost = 268;
    // Nine single draws cost 9 x 268 = 2412 and ten cost 2680, so this price saves gems only if a
    // batch holds at least ten. Check that again when either price changes.
    int batch_lottery_gem_cost = 2480;
    int clan_create_expend_money = 40000;
    int reinforce_limit = 5;
    int clan_war_attack_time = 2;
    int clan_war_duration_time_each_stage = 86400;
    int clan_war_duration_time_calculate = 210;
    int clan_war_max_map_cell = 8;
    int clan_war_role_in_map_cell = 5;
    int hero_max_level_num = 99;
    // One less than the five colours of a ColourImages, so it can't serve as the bound of those
    // tables.
    int hero_max_color_num = 4;
    int hero_max_star_num = 7;
    int hero_max_aptitude_num = 300;
    int min_equip_grade = 0;
    int max_equip_grade = 9;  // the first grade out of range
    int max_vip_level = 12;
    // DungeonRow has room for exactly six waves, m1 to m6, so a higher number needs more columns
    // there as well.
    int world_boss_wave_num = 6;
    double window_scale_start = 0.96;
    double window_shake_time = 0.2;

    // Texts in windows
    const char* clan_war_tip_clanwar_log = "联盟战日志为空。";
    const char* clan_war_tip_search_max = "搜索结果过多，无法显示出所有结果。";
    const char* clan_war_warn_warn = "!";
    const char* mail_default_text = "你好!";
    const char* reinforce_request_string = "我需要支援,请求增援!";
    const char* request_confirm_msg = "请求增援处于CD中，是否要立即请求？这将花费%d个宝石。";
    // The titles read deploy, rest and swap; the fourth of the series, heal, stands among the
    // unread values at the end.
    const char* ui_garrison_button_title_1 = "出战";
    const char* ui_garrison_button_title_2 = "休息";
    const char* ui_garrison_button_title_3 = "交换";
    const char* ui_hero_framework_title_1 = "英雄装备";
    const char* ui_hero_framework_title_2 = "装备进阶";

    const char* chat_log_filename = "chatlog.dat";
    const char* guideline_chat_filename = "res/ui/newui/newbie_chat.json";

    // Rims and grounds by colour
    ColourImages common_icon_frame = design_images::rims;
    ColourImages material_icon_frame = design_images::plainRims;
    // Shares its pictures with hero_icon_color and differs only out of range: colour 0 gives the
    // first ground here, but the fallback of forHeroes there.
    ColourImages item_icon_color = design_images::grounds;
    ColourImages hero_icon_color = design_images::forHeroes(design_images::grounds);
    // Holds whole paths, while the tables above hold bare file names, so code that accepts either
    // must know which kind it got.
    ColourImages hero_frame_color{{"res/ui/newui/h_lb_rareframe.6.png", "res/ui/newui/h_lb_rareframe.66.png",
                                   "res/ui/newui/h_lb_rareframe.77.png", "res/ui/newui/h_lb_rareframe.88.png",
                                   "res/ui/newui/h_lb_rareframe.99.png"},
                                  ""};
    // The order sets the variants: 1 is rims, 2 thinRims, 3 plainRims. A fourth set needs a larger
    // array and a higher bound in hero_icon_frame.
    std::array<ColourImages, 3> hero_icon_frames{design_images::forHeroes(design_images::rims),
                                                 design_images::forHeroes(design_images::thinRims),
                                                 design_images::forHeroes(design_images::plainRims)};
    // The same picture as common_icon_frame[1], but written out again, so a renamed file has to be
    // changed here and in rims.
    const char* resource_icon_frame = "h_head_image_w.png";
    // From colour 2 on, each name is also the folder and file stem in item_effect_path, as pzk_lv
    // in pzk_lv/pzk_lv.ExportJson; keep both tables in the same order.
    ColourImages item_effect_color{{"", "pzk_lv", "pzk_lan", "pzk_zi", "pzk_h"}, ""};

    // Variant 1 to 3 of a hero's rim.
    constexpr const char* hero_icon_frame(int colour, int variant) const {
        // The variant is checked here and the colour by ColourImages, so both may be out of range.
        // Colour 2 with variant 3 reads plainRims and gives h_head_image_l2.png.
        return variant < 1 || variant > 3 ? "" : hero_icon_frames[variant - 1][colour];
    }

    // Lines of the info windows
    const char* info_icon_army = "res/ui/newui/s_attrib_population.0.png";
    const char* info_icon_demage = "res/ui/newui/s_attrib_dmg.0.png";
    const char* info_icon_gold = "res/ui/newui/s_attrib_gold.0.png";
    const char* info_icon_gold_capacity = "res/ui/newui/s_attrib_goldcontent.0.png";
    const char* info_icon_hp = "res/ui/newui/s_attrib_life.0.png";
    const char* info_icon_oil = "res/ui/newui/s_attrib_oil.0.png";
    const char* info_icon_oil_capacity = "res/ui/newui/s_attrib_oilcontent.0.png";
    const char* info_icon_speed = "res/ui/newui/s_attrib_speed.0.png";
    const char* info_icon_spell = "res/ui/newui/s_attrib_spellnumber.0.png";
    const char* info_icon_split = "res/ui/newui/s_attrib_split.0.png";
    const char* info_icon_time = "res/ui/newui/s_attrib_time.0.png";
    const char* info_icon_water = "res/ui/newui/s_attrib_water.0.png";
    const char* info_icon_water_capacity = "res/ui/newui/s_attrib_watercontent.0.png";

    // Maps of dungeons and expeditions
    const char* img_unlock_dungeon_btn = "res/ui/newui/h_btn_stage.0.png";
    const char* img_lock_dungeon_btn = "res/ui/newui/h_btn_stage.1.png";
    const char* img_newest_dungeon_btn = "res/ui/newui/h_btn_stage.2.png";
    // Boss buttons repeat the order unlocked, locked, newest three numbers higher: a locked
    // dungeon is h_btn_stage.1.png, a locked boss h_btn_stage.4.png.
    const char* img_unlock_dungeon_boss_btn = "res/ui/newui/h_btn_stage.3.png";
    const char* img_lock_dungeon_boss_btn = "res/ui/newui/h_btn_stage.4.png";
    const char* img_newest_dungeon_boss_btn = "res/ui/newui/h_btn_stage.5.png";
    const char* expedition_chest_close = "res/ui/newui/fb_bx.png";
    const char* expedition_chest_open = "res/ui/newui/fb_bxdk.png";

    // Other window parts
    const char* vip_page_point_select = "res/ui/newui/vip_11.png";
    const char* vip_page_point_unselect = "res/ui/newui/vip_10.png";
    const char* ui_trend_arrow_up = "res/ui/newui/c_arrow_up.0.png";
    const char* ui_trend_arrow_down = "res/ui/newui/c_arrow_down.0.png";
    const char* ui_trend_arrow_un = "res/ui/newui/c_arrow_unchange.png";
    const char* clan_locked_icon = "res/ui/newui/s_game_guide.0.png";
    const char* ui_hero_effect_path_1 = "res/effect/hero_evolution/yx_jingjie_cg.ExportJson";
    const char* ui_hero_effect_path_2 = "res/effect/unlock/tx_yxjs.ExportJson";

    // The designers' values that no code reads yet. Whoever starts to use one moves it to its subject above.
    int chat_type_war_opened = 9;
    int chat_type_war_canceled = 10;
    int max_trust_count = 1;
    int expedition_elite_chapter_count = 6;
    const char* ui_garrison_button_title_4 = "治疗";
    const char* loading_bg = "res/ui/update/loading_bd.png";
    // Not passed through forHeroes, so a colour out of range still shows h_head_image_w1.png.
    ColourImages item_icon_frame = design_images::thinRims;
    const char* hero_icon_frame_sp = "res/ui/newui/h_head_image_sp.png";  // formation windows: a hero with a grade
    const char* hero_icon_frame_no = "res/ui/newui/h_head_image_no.png";
    ColourImages item_effect_path{
        {"", "res/effect/dungeon/pzk_lv/pzk_lv.ExportJson", "res/effect/dungeon/pzk_lan/pzk_lan.ExportJson",
         "res/effect/dungeon/pzk_zi/pzk_zi.ExportJson", "res/effect/dungeon/pzk_h/pzk_h.ExportJson"},
        ""};
    const char* icon_gold = "res/ui/newui/g_img_gold.0.png";
    const char* icon_water = "res/ui/newui/g_img_warter.0.png";
    const char* icon_oil = "res/ui/newui/g_img_oil.0.png";
    const char* icon_gem = "res/ui/newui/g_img_gem.0.png";
    const char* icon_universal = "res/ui/newui/g_img_universal.0.png";
    const char* info_icon_king = "res/ui/newui/s_attrib_king.0.png";
    const char* info_icon_range = "res/ui/newui/s_attrib_range.0.png";
    const char* info_icon_space = "res/ui/newui/s_attrib_space.0.png";
    const char* expedition_star_lock = "res/ui/newui/s_battlestar_star.333.png";
    const char* expedition_star_unlock = "res/ui/newui/s_battlestar_star.2.png";
    const char* img_tab_btn_normal = "res/ui/newui/c_check1_t1.1.png";
    const char* img_tab_btn_hover = "res/ui/newui/c_check1_t1.0.png";
    const char* daily_sign_acc_tab_normal = "res/ui/newui/h_sign_but2.png";    // the chosen tab
    const char* daily_sign_acc_tab_pushdown = "res/ui/newui/h_sign_but1.png";  // the others
    const char* item_bg = "res/ui/newui/h_4.png";
    const char* image_file_openeffect = "res/ui/newui/c_effect_open.png";
    const char* image_file_closeeffect = "res/ui/newui/c_effect_close.png";
};

// Being inline, it is one object for the whole program, and being constexpr, it is ready before
// any dynamic initialiser runs. A changed value takes effect only once the code that includes this
// header is rebuilt.
inline constexpr DesignConfig g_DesignConfig;
