#include "ui/shop/shop_front.h"

#include "game.h"
#include "guideline/guide_line.h"
#include "player/building/shop_goods.h"
#include "ui/shop/shop_shelf.h"

VyNUIShopList::VyNUIShopList(Game& game, WindowHost& host) : Window(game, host, "res/ui/newui/shop_main.json") {
    for (const char* name : {"btn_close", "Panel_close"}) static_cast<Widget&>(bind(name)).onTap = [this] { leave(); };
    for (const auto& [name, category] :
         {std::pair{"btnTreasure", SHOP_TREASURE}, {"btnHeroes", SHOP_HEROES}, {"btnLottery", SHOP_LOTTERY}})
        static_cast<Widget&>(bind(name)).onTap = [this, category] { handleBtnShopListTouchEvent(category); };
    game.g_GuideLine->setKeyNode("BtnLottery", targetOf(static_cast<Widget&>(bind("btnLottery"))));
    follow({Topic::Account});
}

// It makes way: the goods lead back to the shelves, not here.
void VyNUIShopList::handleBtnShopListTouchEvent(int category) {
    leave();
    category == SHOP_LOTTERY ? host.openPage("shop_random_ui")
                             : host.openPage("shop_goods_ui", ShopShelf{.category = category});
}

void VyNUIShopList::setResourceInfo() { figures_.show(*game.MyPlayer); }
