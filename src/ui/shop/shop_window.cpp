#include "ui/shop/shop_window.h"

#include <fmt/format.h>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "ui/common/window_registry.h"
#include "ui/shop/goods_window.h"
#include "ui/shop/shop_front.h"

namespace {

struct Shelf {
    const char *name, *hint, *picture;
};
constexpr Shelf shelves[] = {{"宝藏", "把仓库装满", "shop_gold_3.png"},
                             {"资源", "矿洞、仓库和工人", "res/ui/building/build_3_4.png"},
                             {"抽奖", "每天都有新货", "icon_wheel.png"},
                             {"军队", "训练营、集结地和祭坛", "res/ui/building/build_10_4.png"},
                             {"防御", "高塔、城墙和陷阱", "res/ui/building/build_19_5.png"},
                             {"商城", "护盾和体力", "shop_shield_1.png"}};

}  // namespace

QoRUIShopList::QoRUIShopList(Game& game, WindowHost& host) : Window(game, host, "res/ui/newui/shop.json") {
    for (const char* name : {"btn_close", "Panel_close"}) static_cast<Widget&>(bind(name)).onTap = [this] { leave(); };
    for (int category = SHOP_TREASURE; category <= SHOP_MALL; ++category) {
        const auto [name, hint, picture] = shelves[category - SHOP_TREASURE];
        const auto widget = [&](const char* pattern) { return fmt::format(fmt::runtime(pattern), category); };
        static_cast<Label&>(bind(widget("Label_Shop{}"))).setText(name);
        static_cast<Label&>(bind(widget("Label_Hint{}"))).setText(hint);
        static_cast<ImageView&>(bind(widget("Image_Shop{}"))).setPicture(picture);
        Widget& button = bind(widget("btnShop{}"));
        button.onTap = [this, category] { handleBtnShopListTouchEvent(category); };
        game.g_GuideLine->setKeyNode(button.name, targetOf(button));
        if (category == SHOP_RESOURCES || category == SHOP_ARMY || category == SHOP_DEFENCE)
            badges_.push_back({category, bind(widget("Image_News{}")), bind(widget("Label_News{}"))});
    }
}

void QoRUIShopList::refresh() {
    for (const auto& [category, badge, number] : badges_) {
        const int free = getFreeBuildCount(*game.MyPlayer, category);
        badge.setVisible(free > 0);
        number.setNumber(free);
    }
}

void QoRUIShopList::handleBtnShopListTouchEvent(int category) {
    if (category != SHOP_LOTTERY)
        return host.openPage("shop_goods_ui", ShopShelf{.category = category, .fromShop = true});
    host.openPage("shop_random_ui");
}

void registerShopWindows(WindowRegistry& windows) {
    windows.add<QoRUIShopList>("shop_ui");
    windows.add<QoRUIShopGoods>("shop_goods_ui");
    windows.add<VyNUIShopList>("shop_front_ui");
}
