#pragma once
#include <array>
#include <string>
#include <vector>

// A unit at a research level, or the attack figures of a defence.
struct SoldierRow {
    int id = 0;  // unit type x 100 + level, heroes x 1000 + 1, defences their band x 100 + level
    std::string name;
    std::string desc;
    std::string Icon;
    std::string Portrait;
    int level = 0;  // 0: not researched yet
    int type = 0;   // 1 walks, 2 flies
    int hp = 0;
    int damage = 0;
    int damage_sec = 0;    // damage a second; second-stage damage of a defence
    int damage_count = 0;  // hits 1 ground, 2 air, 3 both, 4 own ground units
    int damage_range = 0;  // splash in tenths of a cell, 0 hits one target
    int attack_range = 0;  // tenths of a cell
    int attack_speed = 0;  // ms between attacks; of a trap, from its trigger to its blast
    int strike_time = 0;   // ms from the start of an attack until it lands or launches
    int effect_time = 0;   // ms that a blast or beam takes before it counts
    int ballistic = 0;     // speed of the projectile in px/s, 0 for the usual one
    int move_speed = 0;
    int ai_area = 0;  // goes for 1 anything, 2 resources, 3 defences, 4 air defence, 5 walls
    int housing_space = 0;
    int cost_type = 0;
    int cost_value = 0;
    int train_sec = 0;
    int conjure_target = 0;  // row of the unit it summons
    int conjure_number = 0;

    void read(auto& column) {
        column("id", id)("name", name)("desc", desc)("Icon", Icon)("Portrait", Portrait)("level", level)("type", type);
        column("hp", hp)("damage", damage)("damage_sec", damage_sec)("damage_count", damage_count);
        column("damage_range", damage_range)("attack_range", attack_range)("attack_speed", attack_speed);
        column("strike_time", strike_time)("effect_time", effect_time)("ballistic", ballistic);
        column("move_speed", move_speed)("ai_area", ai_area)("housing_space", housing_space)("cost_type", cost_type);
        column("cost_value", cost_value)("train_sec", train_sec)("conjure_target", conjure_target);
        column("conjure_number", conjure_number);
    }
};

// How a unit looks at a research level.
struct SoldierActionRow {
    int id = 0;              // unit type x 100 + level
    std::string ExportJson;  // figure
    std::string Weapon;      // movement of the projectile figure

    void read(auto& column) { column("id", id)("ExportJson", ExportJson)("Weapon", Weapon); }
};

struct SpellRow {
    int id = 0;  // spell type x 100 + level
    std::string name;
    std::string desc;
    std::string icon;
    int level = 0;  // 0: not researched yet
    int type = 0;
    int area = 0;     // tenths of a cell
    int effect1 = 0;  // what a beat does, by spell type
    int effect2 = 0;
    int beat_num = 0;
    int beat_time = 0;    // ms
    int open_time = 0;    // ms from its landing until its beats begin
    int strike_time = 0;  // ms from the launch of a bolt until it hits
    int cost_type = 0;
    int cost_value = 0;
    int cost_sec = 0;

    void read(auto& column) {
        column("id", id)("name", name)("desc", desc)("icon", icon)("level", level)("type", type)("area", area);
        column("effect1", effect1)("effect2", effect2)("beat_num", beat_num)("beat_time", beat_time);
        column("open_time", open_time)("strike_time", strike_time)("cost_type", cost_type)("cost_value", cost_value);
        column("cost_sec", cost_sec);
    }
};

// The research that brings a troop or spell to a level; level 1 activates it.
struct LabRow {
    int id = 0;  // troop or spell type x 100 + level
    std::string name;
    int level = 0;
    std::string active_desc;
    int dungeon_id = 0;              // expedition that must have been passed
    std::array<int, 2> cost_item{};  // item, count
    int cost_type = 0;
    int cost_value = 0;
    std::array<int, 4> upgrade_time{};  // days, hours, minutes, seconds

    void read(auto& column) {
        column("id", id)("name", name)("level", level)("active_desc", active_desc)("dungeon_id", dungeon_id);
        column("cost_item", cost_item)("cost_type", cost_type)("cost_value", cost_value)("upgrade_time", upgrade_time);
    }
};
