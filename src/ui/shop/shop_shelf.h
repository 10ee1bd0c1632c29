#pragma once

// What "shop_goods_ui" is opened with: a category of the shop, or only some of its goods.
struct ShopShelf {
    int category = 1;       // ENUM_SHOP_CATEGORY
    int goods = 0;          // only this ENUM_SHOP_ITEM_FUNC; 0: all
    int building = 0;       // only this building
    bool fromShop = false;  // the shop waits behind it
};
