#pragma once

#include "ui/common/page.h"

class WindowHost;
class WindowRegistry;

// A category of the shop, or only some of its goods.
struct ShopShelf {
    int category = 1;       // ENUM_SHOP_CATEGORY
    int goods = 0;          // only this ENUM_SHOP_ITEM_FUNC; 0: all
    int building = 0;       // only this building
    bool fromShop = false;  // the shop, or whoever has opened it, waits behind it
};

inline constexpr Page<> shop_ui{"shop_ui"};  // the shelves
inline constexpr Page<ShopShelf> shop_goods_ui{"shop_goods_ui"};
inline constexpr Page<> shop_front_ui{"shop_front_ui"};  // the way in from the town hub
inline constexpr Page<> shop_random_ui{"shop_random_ui"};

void closeShop(WindowHost& windows);  // closes the shop's own windows, not the one that led there

void registerShopList(WindowRegistry& windows);
void registerGoodsWindow(WindowRegistry& windows);
void registerShopFront(WindowRegistry& windows);
void registerRandomShop(WindowRegistry& windows);
inline void registerShopWindows(WindowRegistry& windows) {
    registerShopList(windows);
    registerGoodsWindow(windows);
    registerShopFront(windows);
    registerRandomShop(windows);
}
