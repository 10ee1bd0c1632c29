#pragma once
#include <string>

// What an achievement counts.
enum AchieveType {
    GoldLooted = 1,
    WaterLooted,
    OilLooted,
    TrophiesReached,
    WallsDestroyed,
    TownHallsDestroyed,
    AttacksWon,
    DefencesWon,
    TownHallLevel,
    ObstaclesRemoved,
    TroopsTrained,
    SpellsCast,
    HousingDonated,
    ExpeditionStars,
    HeroesOwned,
    EquipmentStrengthened,
    FriendsMade,
    ClanWarStars,
    ResourcesCollected,  // gold and water from producers
    VassalsWon,
};

struct AchieveRow {
    int id = 0;  // type x 10 + level
    int type = 0;
    std::string name;
    std::string desc;
    int actioncount = 0;  // how often, for this level
    int diamondreward = 0;
    int expreward = 0;

    void read(auto& column) {
        column("id", id)("type", type)("name", name)("desc", desc)("actioncount", actioncount);
        column("diamondreward", diamondreward)("expreward", expreward);
    }
};

struct ExpRow {
    int id = 0;   // player level
    int exp = 0;  // needed to leave it

    void read(auto& column) { column("id", id)("exp", exp); }
};

// A league.
struct CupIconRow {
    int id = 0;  // from 1, lowest first
    std::string name;
    int cup = 0;  // trophies from which it counts
    std::string logo1;
    std::string logo2;
    int reward_gold = 0;
    int reward_water = 0;
    int reward_oil = 0;

    void read(auto& column) {
        column("id", id)("name", name)("cup", cup)("logo1", logo1)("logo2", logo2)("reward_gold", reward_gold);
        column("reward_water", reward_water)("reward_oil", reward_oil);
    }
};

// A picture by number. Nothing reads this table.
struct ImageRow {
    int id = 0;
    std::string path;

    void read(auto& column) { column("id", id)("path", path); }
};

// A line of the tutorial's dialogue; the tutorial takes them by their place in the file.
struct NewbieChatRow {
    int id = 0;
    std::string string;
    std::string name_a;  // "0" when the player speaks
    std::string image_a;
    std::string name_b;
    std::string image_b;

    void read(auto& column) {
        column("id", id)("string", string)("name_a", name_a)("image_a", image_a)("name_b", name_b)("image_b", image_b);
    }
};
