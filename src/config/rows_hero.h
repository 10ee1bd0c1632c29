#pragma once
#include "config/rows_item.h"

#include <array>
#include <string>
#include <vector>

// Heroes: who they are, how they grow, what they can do and whom they lead.
// A hero type is one hero at one colour: 50 to 58, and 10 more for each colour above the first.

struct HeroRow {
    int id = 0;
    std::string name;
    int color = 1;
    std::string icon;  // head and figure, under res/ui/newui/
    std::string image;
    int hero_type = 0;  // the same for all colours of a hero
    int skill = 0;      // row of skill_vyn.csv
    int skill2 = 0;     // card skill: row skill2 x 100 + level of skill.csv
    std::string ExportJson;
    std::string active_desc;  // how the hero is won, shown while he is missing
    int join_dungeon = 0;     // the expedition whose first victory brings him; 0: there from the start
    std::string effect;       // read by nothing
    void read(auto& column) {
        column("id", id)("name", name)("color", color)("icon", icon)("image", image)("hero_type", hero_type);
        column("skill", skill)("skill2", skill2)("ExportJson", ExportJson)("effect", effect);
        column("active_desc", active_desc)("join_dungeon", join_dungeon);
    }
};

struct HeroProRow {
    int id = 0;  // hero type x 1000 + level
    int move_speed = 0, damage = 0;
    int attack_speed = 1000;  // milliseconds between two blows
    int damage_sec = 0, hp = 0;
    int attack_range = 0;  // tenths of a village cell, like damage_range
    int ai_area = 1;       // 1 any target, 2 resource buildings, 3 defences, 4 anti-air rockets, 5 walls
    int damage_range = 0;  // 0: one target
    int damage_count = 1;  // 1 ground, 2 air, 3 both, 4 own ground units
    int score = 0;
    void read(auto& column) {
        column("id", id)("move_speed", move_speed)("damage", damage)("attack_speed", attack_speed);
        column("damage_sec", damage_sec)("hp", hp)("attack_range", attack_range)("ai_area", ai_area);
        column("damage_range", damage_range)("damage_count", damage_count)("score", score);
    }
};

struct HeroColorRow {
    int id = 0;
    int color = 1;
    int property_rate = 100;  // percent of the figures in hero_property.csv
    void read(auto& column) { column("id", id)("color", color)("property_rate", property_rate); }
};

struct HeroCombinationRow {
    int id = 0;
    std::vector<int> heros;
    int color = 1;                          // each member needs at least this colour
    std::vector<std::array<int, 2>> props;  // {property index, bonus}
    void read(auto& column) { column("id", id)("heros", heros)("color", color)("props", props); }
};

struct HeroUpgradeRow {
    int id = 0;                 // level
    std::array<int, 5> star{};  // experience that fills the level, by colour
    void read(auto& column) {
        column("id", id)("star1", star[0])("star2", star[1])("star3", star[2])("star4", star[3])("star5", star[4]);
    }
};

struct HeroEvolutionRow {
    int id = 0;
    int hero_id = 0, next_id = 0;
    IdCount price{}, price2{};      // {resource kind, amount}
    std::array<IdCount, 5> item{};  // {0, 0}: nothing
    void read(auto& column) {
        column("id", id)("hero_id", hero_id)("next_id", next_id)("price", price)("price2", price2)("item1", item[0]);
        column("item2", item[1])("item3", item[2])("item4", item[3])("item5", item[4]);
    }
};

struct HeroMaterialRow {  // where a material can be won
    int id = 0;
    int item_id = 0, dungeon_id = 0;
    std::string dungeon_name;
    void read(auto& column) {
        column("id", id)("item_id", item_id)("dungeon_id", dungeon_id)("dungeon_name", dungeon_name);
    }
};

struct HeroStarUpRow {
    int id = 0;         // stars; a row holds the price of reaching them
    int value_per = 0;  // percent on speed, damage and hit points
    int gold = 0;       // paid from the water purse
    int mithril = 0;    // paid from the oil purse
    int material_id = 0, material_num = 0;
    int progress_limit = 0;
    int progress_add = 0;  // what an attempt adds
    int luck_rate = 0;     // percent of attempts that win the star at once
    void read(auto& column) {
        column("id", id)("value_per", value_per)("gold", gold)("mithril", mithril)("material_id", material_id);
        column("material_num", material_num)("progress_limit", progress_limit)("progress_add", progress_add);
        column("luck_rate", luck_rate);
    }
};

struct HeroAptAddRow {
    int id = 0;
    int section = 0;   // for aptitude totals (in tenths) below this
    int add_type = 1;  // 1 normal feed, 2 gold, 3 gems
    int cost_type = 0, cost_num = 0;
    int material_id = 0, material_num = 0;
    int add_min = 0, add_max = 0;  // tenths of a point that a feed brings
    void read(auto& column) {
        column("id", id)("section", section)("add_type", add_type)("cost_type", cost_type)("cost_num", cost_num);
        column("material_id", material_id)("material_num", material_num)("add_min", add_min)("add_max", add_max);
    }
};

struct HeroAptDisRow {
    int id = 0;
    int dis_section = 0;  // as section above
    int dis_cost_type = 0, dis_cost_num = 0;
    int dis_material_id = 0, dis_material_num = 0;
    void read(auto& column) {
        column("id", id)("dis_section", dis_section)("dis_cost_type", dis_cost_type)("dis_cost_num", dis_cost_num);
        column("dis_material_id", dis_material_id)("dis_material_num", dis_material_num);
    }
};

struct HeroCommandRow {        // what a hero's troops and buildings gain from him
    int id = 0;                // hero_type x 100 + stars
    std::string desc, d_desc;  // in attack, in defence
    std::vector<int> armytype;
    int move_speed = 0, damage = 0, attack_speed = 0, hp = 0, attack_range = 0, damage_range = 0;
    std::vector<int> d_armytype;  // building types; the first of the five that isn't 0 counts
    int d_damage = 0, d_attack_speed = 0, d_hp = 0, d_attack_range = 0, d_damage_range = 0;
    void read(auto& column) {
        column("id", id)("desc", desc)("d_desc", d_desc)("armytype", armytype)("move_speed", move_speed);
        column("damage", damage)("attack_speed", attack_speed)("hp", hp)("attack_range", attack_range);
        column("damage_range", damage_range)("d_armytype", d_armytype)("d_damage", d_damage);
        column("d_attack_speed", d_attack_speed)("d_hp", d_hp)("d_attack_range", d_attack_range);
        column("d_damage_range", d_damage_range);
    }
};

struct HeroSkillRow {  // what the effects mean differs from hero to hero
    int id = 0;        // 10001 to 10004 start by themselves
    std::string name, desc;
    int level = 1;                    // 1 to 4
    int range = 0;                    // tenths of a village cell
    int beat_time = 0, beat_num = 0;  // milliseconds, count
    int effect1 = 0, effect2 = 0, effect3 = 0;
    void read(auto& column) {
        column("id", id)("name", name)("level", level)("desc", desc)("range", range)("beat_time", beat_time);
        column("beat_num", beat_num)("effect1", effect1)("effect2", effect2)("effect3", effect3);
    }
};
