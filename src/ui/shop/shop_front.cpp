
#include "player/building/shop_goods.h"
#include "ui/common/window_registry.h"
#include "ui/shop/pages.h"
#include "ui/shop/purse_figures.h"

namespace {

// The way into the shop from the town hub, with what is sold there.
class VyNUIShopList : public Window {
public:
    explicit VyNUIShopList(const WindowSetup& setup);

protected:
    void refresh() override { setResourceInfo(); }

private:
    void handleBtnShopListTouchEvent(int category);
    void setResourceInfo();

    PurseFigures figures_{bind};
};

VyNUIShopList::VyNUIShopList(const WindowSetup& setup) : Window(setup, "res/ui/newui/shop_main.json") {
    closeWith({"btn_close", "Panel_close"});
    for (const auto& [name, category] :
         {std::pair{"btnTreasure", SHOP_TREASURE}, {"btnHeroes", SHOP_HEROES}, {"btnLottery", SHOP_LOTTERY}})
        bind.widget(name).onTap = [this, category] { handleBtnShopListTouchEvent(category); };
    nameForGuide("BtnLottery", bind.widget("btnLottery"));
    follow({Topic::Account});
}

// This window closes first, so that Back doesn't lead from the goods to it.
void VyNUIShopList::handleBtnShopListTouchEvent(int category) {
    leave();
    if (category == SHOP_LOTTERY) return windows.openPage(shop_random_ui);
    windows.openPage(shop_goods_ui, {.category = category});
}

void VyNUIShopList::setResourceInfo() { figures_.show(player()); }

}  // namespace

void registerShopFront(WindowRegistry& windows) { windows.add<VyNUIShopList>(shop_front_ui); }
