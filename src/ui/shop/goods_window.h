/*
 * Declares a shop window whose state is a single shelf: it comes in as a std::any when the window
 * opens, while the list, the title and the purse figures are bound once, when the window is made.
 */
#pragma once

#include "common/missing.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "ui/common/window.h"
#include "ui/shop/purse_figures.h"
#include "ui/shop/shop_shelf.h"

struct ShopRow;

// The goods of one category, to be bought with a tap.
class QoRUIShopGoods : public Window {
public:
    QoRUIShopGoods(Game& game, WindowHost& host);

protected:
    void opened(const std::any& shelf) override;
    void refresh() override;

private:
    void InitGoodsList();
    void nameForGuide();
    void goBack();
    void buy(const ShopRow& goods);
    void buyBuilding(const ShopRow& goods);
    void refuse(Missing missing);

    ShopShelf shelf_;
    ListView& goods_ = bind("ListView_BuildList");
    Label& title_ = bind("Label_Title");
    PurseFigures figures_{bind};
};
