#pragma once
#include <array>
#include <string>
#include <vector>

// What the first number of a function entry says about the second.
enum BuildFunction {
    GoldAnHour = 1,
    WaterAnHour,
    OilAnHour,
    GoldPurse,  // this and the next two count to what the account can hold
    WaterPurse,
    OilPurse,
    GoldHeld,  // this and the next two are held, but never part of the purse
    WaterHeld,
    OilHeld,
    TroopHousing,  // camps, and the queue of a barracks
    UnitsMade,     // the other items are unit types that this level makes
    SpellsHeld,
    TimePercent,  // of research or healing
    CastleHousing,
};

// One level of a building, trap or obstacle.
struct BuildRow {
    int id = 0;  // building type x 100 + level
    std::string Name;
    std::string Desc;
    std::string Icon;
    int Level = 0;
    int Type = 0;  // 1 resources, 2 town and army, 3 defence, 4 wall, 5 trap, 6 decoration, 7 obstacle
    int HP = 0;
    int CoverRect = 0;  // side of the footprint in village cells
    int FloorArea = 0;  // side of what blocks the way, in path cells (two a village cell)
    int CostGold = 0;   // the first price that isn't 0 is the one that counts
    int CostHolyWater = 0;
    int CostOil = 0;
    std::array<int, 4> CostTime{};                   // days, hours, minutes, seconds
    int NeedCampLevel = 0;                           // town-hall level
    std::vector<std::array<int, 2>> NeedOtherBuild;  // building type, level; an entry with a 0 asks for nothing
    std::array<double, 2> Range{};                   // least and greatest reach in cells
    int isDisplay = 0;                               // tenths of a cell at which a hidden building shows itself
    std::vector<int> funtion1;                       // {kind, value, ...}; one 0 for no function. See BuildFunction
    std::vector<int> funtion2;
    std::vector<int> funtion3;
    std::vector<int> funtion4;
    std::array<int, 3> repaire{};  // resource, price of a full load, shots it holds
    int dispatch = 0;              // 0: troops may be dropped right beside it
    int meadow = 0;                // 1: stands on a patch of grass
    int toplevel = 0;              // 1 on the last level; read by nothing but the test of the tables

    void read(auto& column) {
        column("id", id)("Name", Name)("Desc", Desc)("Icon", Icon)("Level", Level)("Type", Type)("HP", HP);
        column("CoverRect", CoverRect)("FloorArea", FloorArea)("CostGold", CostGold)("CostHolyWater", CostHolyWater);
        column("CostOil", CostOil)("CostTime", CostTime)("NeedCampLevel", NeedCampLevel);
        column("NeedOtherBuild", NeedOtherBuild)("Range", Range)("isDisplay", isDisplay)("funtion1", funtion1);
        column("funtion2", funtion2)("funtion3", funtion3)("funtion4", funtion4)("repaire", repaire);
        column("dispatch", dispatch)("meadow", meadow)("toplevel", toplevel);
    }
};

// How many buildings of a type a town hall of each level allows.
struct BuildLimitRow {
    int id = 0;                    // building type
    std::array<int, 10> levels{};  // the columns level1 to level10

    // A town-hall level beyond the table counts as its nearest end.
    int at(int townHallLevel) const {
        return levels[townHallLevel < 1 ? 0 : townHallLevel > 10 ? 9 : townHallLevel - 1];
    }

    void read(auto& column) {
        column("id", id)("level1", levels[0])("level2", levels[1])("level3", levels[2])("level4", levels[3]);
        column("level5", levels[4])("level6", levels[5])("level7", levels[6])("level8", levels[7])("level9", levels[8]);
        column("level10", levels[9]);
    }
};

// Where a building's figure stands in its cells, in pixels.
struct BuildPositionRow {
    int id = 0;  // building type x 100 + level
    int x = 0;
    int y = 0;
    int name_y = 0;

    void read(auto& column) { column("id", id)("x", x)("y", y)("name_y", name_y); }
};

// What a building shoots and what is left of it.
struct BuildResRow {
    int id = 0;           // building type x 100 + level
    std::string Weapon;   // movement of the projectile figure, "0" for none of its own
    std::string remains;  // movement of the ruins figure

    void read(auto& column) { column("id", id)("Weapon", Weapon)("remains", remains); }
};

// The button of a building action.
struct BuildOperationIconRow {
    int id = 0;
    std::vector<std::string> icon;  // several where the building type chooses

    void read(auto& column) { column("id", id)("icon", icon); }
};

// Goods of the shop windows; buildings are sold here, too.
struct ShopRow {
    int id = 0;
    int shopid = 0;  // category
    std::string itemname;
    std::string describe;
    std::string icon;
    int itemfunc = 0;  // 1 to 3 fill a storage, 5 shield, 6 building, 7 energy, 8 to 10 slots and attempts
    int itemvalue = 0;
    std::array<int, 2> price{};     // currency, amount; currency 8 is gems by the number of builder huts
    std::array<int, 4> costtime{};  // days, hours, minutes, seconds

    void read(auto& column) {
        column("id", id)("shopid", shopid)("itemname", itemname)("describe", describe)("icon", icon);
        column("itemfunc", itemfunc)("itemvalue", itemvalue)("price", price)("costtime", costtime);
    }
};

// What stands in the village of a new account.
struct StartBuildingRow {
    int id = 0;        // server index
    int building = 0;  // type
    int level = 0;
    int x = 0, y = 0;  // anchor cell
    int broken = 0;

    void read(auto& column) {
        column("id", id)("building", building)("level", level)("x", x)("y", y)("broken", broken);
    }
};
