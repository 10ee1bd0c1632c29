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
    FILL_GOLD = 1,  // as RESOURCE_TYPE: up to a share of what the storages hold
    FILL_WATER,
    FILL_OIL,
    SHIELD = 5,  // of so many days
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

// All but the price, and a builder, whom a new building needs once its place is chosen.
Missing checkGoods(const Player& player, const ShopRow& goods);
int townHallLevelFor(const Player& player, const ShopRow& goods);  // at which one more may be built; 0: never

// What buildings of a category may still be built; 0: of all.
int getFreeBuildCount(const Player& player, int category = 0);

// Asks the server. What is missing is answered, and then nothing has happened.
Missing buyGoods(Player& player, const ShopRow& goods);
