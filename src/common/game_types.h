#pragma once

#include <cstdint>

// Numbers by which data, messages and saved games name things.

enum RESOURCE_TYPE { GOLD = 1, WATER = 2, OIL = 3, GEM = 4, UNIVERSAL = 8 };

constexpr const char* getResNameByType(int resource) {
    constexpr const char* names[] = {"黑铁", "金币", "魔金", "宝石"};
    return resource >= GOLD && resource <= GEM ? names[resource - 1] : "";
}

struct Cost {
    int type = GOLD;
    int amount = 0;
    friend constexpr bool operator==(Cost, Cost) = default;
};

enum ENUM_BUILD_TYPE {
    TOWN_HALL = 1,
    CLAN_CASTLE,
    GOLD_MINE,
    WATER_COLLECTOR,
    GOLD_STORAGE,
    WATER_STORAGE,
    OIL_DRILL,
    OIL_STORAGE,
    ARMY_CAMP,
    BARRACK,
    DARK_BARRACKS,
    LABORATORY,
    SPELL_FACTORY,
    HERO_HALL,
    SMITHY,
    CANNON,
    MORTAR,
    WALL,
    ARROW_TOWER,
    AIR_DEFENSE,
    MAGE_TOWER,
    HIDDEN_TOWER,
    CROSSBOW_TOWER,
    FIRE_TOWER,
    BOMB,
    LARGE_BOMB,
    AIR_BOMB,
    HOMING_AIR_MINE,
    FLING_TRAP,
    OPEN_TRAP,
    BUILDER_HUT
};

// The status of a building is a set of bits; those without a name are passed on as they came.
constexpr std::uint32_t brokenBit = 2;        // a sprung trap, a ruined clan castle
constexpr std::uint32_t secondAttackBit = 8;  // of a defence with two modes

constexpr std::uint32_t withBit(std::uint32_t status, std::uint32_t bit, bool on) {
    return on ? status | bit : status & ~bit;
}

// What "operate_building" (from START) and "building_produce" (from ADD) are asked to do.
enum Operate { START = 0, ADD = 1, FINISH = 2, CANCEL = 3 };

// The column `Type` of the building table, where a rule asks for it.
enum BuildCategory {
    RESOURCE_CATEGORY = 1,
    DEFENCE_CATEGORY = 3,
    WALL_CATEGORY = 4,
    TRAP_CATEGORY = 5,
    DECORATION_CATEGORY = 6,
    OBSTACLE_CATEGORY = 7
};

// The resource that a producer makes and a storage holds; 0 for any other building.
constexpr int resourceOfProducer(int buildType) {
    return buildType == GOLD_MINE ? GOLD : buildType == WATER_COLLECTOR ? WATER : buildType == OIL_DRILL ? OIL : 0;
}
constexpr int resourceOfStorage(int buildType) {
    return buildType == GOLD_STORAGE ? GOLD : buildType == WATER_STORAGE ? WATER : buildType == OIL_STORAGE ? OIL : 0;
}

constexpr bool isTroop(int type) { return (type >= 1 && type <= 10) || (type >= 100 && type <= 106); }
constexpr int firstSpell = 5000, lastSpell = 5005;
constexpr bool isSpell(int type) { return type >= firstSpell && type <= lastSpell; }
