#pragma once
#include "config/rows_item.h"

#include <array>
#include <string>
#include <vector>

// Expeditions: the map, the villages that are fought, and what they yield.

struct ExpeditionRow {
    int id = 0;
    int type = 1;  // 1 normal, 2 elite, 3 active, 4 world boss, 5 trial
    std::string name;
    int require_halltown = 1;
    int require_dungeon = 0;  // to be passed before, 0 none
    int need_energy = 0;
    int max_count = 0;  // entries a day, 0 unlimited
    std::array<int, 2> map_pos{};
    std::string point_icon;               // under res/ui/newui/, "0" the usual one
    std::string battle_tip, battle_tip2;  // about the village, about the heroes that fit
    int pass_award = 0, first_pass = 0;   // rows of reward.csv
    int hero_exp = 0;                     // experience for each hero after a victory
    void read(auto& column) {
        column("id", id)("type", type)("name", name)("require_halltown", require_halltown);
        column("require_dungeon", require_dungeon)("need_energy", need_energy)("max_count", max_count);
        column("map_pos", map_pos)("point_icon", point_icon)("battle_tip", battle_tip)("battle_tip2", battle_tip2);
        column("pass_award", pass_award)("first_pass", first_pass)("hero_exp", hero_exp);
    }
};

struct ExpeditionPageRow {
    int id = 0;                // type x 1000 + page
    std::vector<int> dungeon;  // expeditions in map order, 0 an empty place
    int chapter_id = 0;        // the chest: 1 to 6, elite 11 to 16
    std::array<int, 2> award_pos{};
    int award = 0;  // row of reward.csv: what the chest holds
    void read(auto& column) {
        column("id", id)("dungeon", dungeon)("chapter_id", chapter_id)("award_pos", award_pos)("award", award);
    }
};

// The village that an expedition is fought on. Row 1 stands in for ids without one; 1005 is the guide's first raid.
// tools/village-plan draws and takes plans.
struct ExpeditionVillageRow {
    int id = 0;
    int mapId = 5;                              // res/scene/main/d00<mapId>.png
    std::vector<std::array<int, 2>> buildInfo;  // {building type x 100 + level, cell}
    void read(auto& column) {
        column("id", id)("mapId", mapId)("buildInfo", buildInfo);
        std::erase_if(buildInfo, [](const auto& building) { return building[0] == 0; });  // 0&0: no buildings
    }
};

struct RewardRow {
    int id = 0;
    IdCount money{};                            // {resource, amount}
    std::vector<std::array<int, 2>> main_list;  // {item, chance in percent}; a first item of 0 means none
    std::vector<std::array<int, 2>> list;       // {row of monster_drop.csv, chance in percent}; 0 ends it
    void read(auto& column) { column("id", id)("money", money)("main_list", main_list)("list", list); }
};

struct MonsterDropRow {
    int id = 0;
    std::vector<IdCount> list;
    void read(auto& column) { column("id", id)("list", list); }
};
