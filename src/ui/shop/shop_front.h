#pragma once

#include "ui/common/window.h"
#include "ui/shop/purse_figures.h"

// "shop_front_ui": the way into the shop from the town hub, with what is sold there.
class VyNUIShopList : public Window {
public:
    VyNUIShopList(Game& game, WindowHost& host);

protected:
    void refresh() override { setResourceInfo(); }

private:
    void handleBtnShopListTouchEvent(int category);
    void setResourceInfo();

    PurseFigures figures_{bind};
};
