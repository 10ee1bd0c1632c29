/*
 * Shows the categories of the shop as shelves and opens the page behind the one that is tapped.
 * The constructor fills names, hints and pictures once from a fixed table, so refresh has only the
 * badges with the free builds to update. The goods and lottery pages open on top of this one,
 * which stays open beneath them; that is why closeShop goes through several pages by key.
 */
#include <fmt/format.h>
#include <vector>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_registry.h"
#include "ui/shop/pages.h"

namespace {

struct Shelf {
    const char *name, *hint, *picture;
};
// Read with category - SHOP_TREASURE as the index, so the entries must keep the order of the
// category numbers, with one for each from SHOP_TREASURE to SHOP_MALL.
constexpr Shelf shelves[] = {{"宝藏", "把仓库装满", "shop_treasure.png"},
                             {"资源", "矿洞、仓库和工人", "res/ui/building/build_3_4.png"},
                             {"随机商店", "每天都有新货", "shop_store.png"},
                             {"军队", "训练营、集结地和祭坛", "res/ui/building/build_10_4.png"},
                             {"防御", "高塔、城墙和陷阱", "res/ui/building/build_19_5.png"},
                             {"商城", "护盾和体力", "shop_shield_1.png"}};

// The shelves of the shop.
class QoRUIShopList : public Window {
public:
    explicit QoRUIShopList(const WindowSetup& setup);

protected:
    void refresh() override;

private:
    struct Badge {
        int category;
        Widget& badge;
    };
    void handleBtnShopListTouchEvent(int category);

    std::vector<Badge> badges_;
};

QoRUIShopList::QoRUIShopList(const WindowSetup& setup) : Window(setup, "res/ui/newui/shop.json") {
    closeWith({"btn_close", "Panel_close"});
    for (int category = SHOP_TREASURE; category <= SHOP_MALL; ++category) {
        const auto [name, hint, picture] = shelves[category - SHOP_TREASURE];
        bind.label(numbered("Label_Shop", category)).setText(name);
        bind.label(numbered("Label_Hint", category)).setText(hint);
        bind.image(numbered("Image_Shop", category)).setPicture(picture);
        Widget& button = bind(numbered("btnShop", category));
        button.onTap = [this, category] { handleBtnShopListTouchEvent(category); };
        nameForGuide(button.name, button);
        // The other categories get no entry in badges_, so refresh leaves their Image_News alone.
        if (category == SHOP_RESOURCES || category == SHOP_ARMY || category == SHOP_DEFENCE)
            badges_.push_back({category, bind(numbered("Image_News", category))});
    }
}

void QoRUIShopList::refresh() {
    for (const auto& [category, badge] : badges_) showBadge(badge, getFreeBuildCount(player(), category));
}

void QoRUIShopList::handleBtnShopListTouchEvent(int category) {
    // fromShop tells the goods page that this window waits behind it. The lottery has a page of
    // its own and takes no shelf.
    if (category != SHOP_LOTTERY) return windows.openPage(shop_goods_ui, {.category = category, .fromShop = true});
    windows.openPage(shop_random_ui);
}

}  // namespace

// Closes the lowest window first, so that none of them comes up in between.
void closeShop(WindowHost& windows) {
    for (const std::string_view key : {shop_ui.key, shop_goods_ui.key, shop_random_ui.key}) windows.closePage(key);
}

void registerShopList(WindowRegistry& windows) { windows.add<QoRUIShopList>(shop_ui); }
