#pragma once
#include <array>
#include <string>
#include <vector>

// Card battles: dungeons in waves, their monsters, and how cards and monsters look.

struct DungeonRow {
    int id = 0;
    int type = 1;  // as in expedition.csv; 4, a world boss, has six waves, others three
    std::string name;
    std::string map;                        // res/scene/main/<map>.png
    std::vector<std::string> res_plist;     // scenery sheets in res/build/scene_fb_build/
    std::array<std::array<int, 6>, 6> m{};  // monsters by wave and slot, 0 an empty slot
    std::array<int, 4> revive_cost{};       // {kind, amount, kind, amount}
    void read(auto& column) {
        column("id", id)("type", type)("name", name)("map", map)("res_plist", res_plist)("m1", m[0])("m2", m[1]);
        column("m3", m[2])("m4", m[3])("m5", m[4])("m6", m[5])("revive_cost", revive_cost);
    }
};

struct DungeonPageRow {
    int id = 0;  // type x 1000 + page
    std::string name, level_desc;
    std::vector<std::string> image;  // up to four under res/ui/newui/; "0" none
    void read(auto& column) { column("id", id)("name", name)("level_desc", level_desc)("image", image); }
};

struct ActiveDungeonRow {
    int id = 0;
    std::string image;  // pictures under res/ui/newui/
    std::array<std::string, 6> boss_image;
    void read(auto& column) {
        column("id", id)("image", image)("boss_image1", boss_image[0])("boss_image2", boss_image[1]);
        column("boss_image3", boss_image[2])("boss_image4", boss_image[3])("boss_image5", boss_image[4]);
        column("boss_image6", boss_image[5]);
    }
};

struct MonsterRow {
    int id = 0;
    std::string name, icon;
    int hp = 100;
    void read(auto& column) { column("id", id)("name", name)("icon", icon)("hp", hp); }
};

struct CardFigureRow {  // monsteraction.csv by monster, heroaction.csv by hero type x 1000 + 1
    int id = 0;
    std::string ExportJson;
    double model_scale = 1;
    std::string effect;  // a further sheet, "0" none; read by nothing
    void read(auto& column) {
        column("id", id)("ExportJson", ExportJson)("effect", effect)("model_scale", model_scale);
    }
};

struct CardSkillRow {
    int id = 0;  // skill x 100 + level
    std::string name;
    int act_type = 1;  // 1 melee, 2 projectile, 3 in place
    void read(auto& column) { column("id", id)("name", name)("act_type", act_type); }
};

// Where a card battle takes place, in cells of the village grid. Row 101 stands in for dungeons without one.
struct CardFieldRow {
    int id = 0;                                            // dungeon
    int jq_start_pos = 0;                                  // the player's figures first stand around it
    std::vector<int> jq_card_battle_obs_pos;               // cells that nobody walks on
    std::vector<std::array<int, 2>> jq_card_battle_build;  // building type, cell
    std::vector<std::array<int, 3>> jq_card_battle_pos;  // a wave each: cell, Direction, pattern of jq_formation_config

    void read(auto& column) {
        column("id", id)("jq_start_pos", jq_start_pos)("jq_card_battle_obs_pos", jq_card_battle_obs_pos);
        column("jq_card_battle_build", jq_card_battle_build)("jq_card_battle_pos", jq_card_battle_pos);
    }
};
