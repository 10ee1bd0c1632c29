#pragma once
#include <array>
#include <string>
#include <vector>

// Items: resources, equipment pieces, materials and tickets, and how pieces are strengthened.

using IdCount = std::array<int, 2>;  // {item or resource id, count}

struct EquipRow {
    int id = 0;  // 1 to 9 resources, 4000 to 6000 pieces, 10000 and up everything else
    std::string name;
    std::string desc;
    std::string icon;                       // under res/ui/
    int color = 1;                          // 1 to 5
    int type = 0;                           // piece: 1 weapon, 2 armour, 3 accessory; 0 resource; 4 material or ticket
    std::vector<std::array<int, 2>> props;  // {property index, value}
    int score = 0;
    int promote_id = 0;  // the piece after its evolution, 0 at the end of a line
    IdCount promote_material{};
    int gold = 0;     // paid from the water purse
    int mithril = 0;  // paid from the oil purse
    int min_level = 0;
    int succ_rate = 0;  // percent
    void read(auto& column) {
        column("id", id)("name", name)("desc", desc)("icon", icon)("color", color)("type", type)("props", props);
        column("score", score)("promote_id", promote_id)("promote_material", promote_material)("gold", gold);
        column("mithril", mithril)("min_level", min_level)("succ_rate", succ_rate);
    }
};

struct EquipStrengthenRow {
    int id = 0;  // the grade; a row holds the price of reaching it
    int damage_per = 0, damage_add = 0;
    int life_per = 0, life_add = 0;
    int gold = 0;     // paid from the water purse
    int mithril = 0;  // paid from the oil purse
    int material_id = 0, material_num = 0;
    int progress_limit = 0;
    int progress_add = 0;  // what an attempt adds
    void read(auto& column) {
        column("id", id)("damage_per", damage_per)("damage_add", damage_add)("life_per", life_per);
        column("life_add", life_add)("gold", gold)("mithril", mithril)("material_id", material_id);
        column("material_num", material_num)("progress_limit", progress_limit)("progress_add", progress_add);
    }
};
