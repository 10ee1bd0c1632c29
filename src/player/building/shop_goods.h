#pragma once

#include "common/game_types.h"
#include "common/missing.h"
#include "config/tables.h"

class Player;
struct Village;

// What the shop sells: the price today, and why it can't be had now. The cards show it, the purchase stops at it.

enum ENUM_SHOP_CATEGORY {
    SHOP_TREASURE = 1,
    SHOP_RESOURCES,
    SHOP_LOTTERY,
    SHOP_ARMY,
    SHOP_DEFENCE,
    SHOP_MALL,
    SHOP_HEROES
};

enum ENUM_SHOP_ITEM_FUNC {
    FILL_GOLD = 1,  // 1 to 3 as RESOURCE_TYPE; the value: to how many per cent the storages are filled
    FILL_WATER,
    FILL_OIL,
    SHIELD = 5,  // the value is its days
    NEW_BUILDING,
    ENERGY,
    HERO_BAG_SLOTS,
    HERO_STORE_SLOTS,
    ARENA_ATTEMPTS
};

const ShopRow* findGoods(int itemFunc, int value);  // null when nobody sells it

struct Fill {
    int target = 0, missing = 0;  // missing 0: there is as much already
};
Fill fillOf(const Village& village, const ShopRow& goods);

Cost priceOf(const Player& player, const ShopRow& goods);

// Checks neither the price nor for a free builder: a new building needs him only once its place is chosen.
Missing checkGoods(const Player& player, const ShopRow& goods);
int townHallLevelFor(const Player& player, const ShopRow& goods);  // the level at which one more may be built; 0: never

// How many buildings of a category may still be built; 0: of all categories.
int getFreeBuildCount(const Player& player, int category = 0);

// Asks the server, or answers with what is missing and changes nothing.
Missing buyGoods(Player& player, const ShopRow& goods);
