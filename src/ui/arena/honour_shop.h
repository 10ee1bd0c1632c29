#pragma once

#include "core/lifetime.h"
#include "engine/layout/bind.h"
#include "messages/cardpvp.h"
#include "ui/shop/purse_figures.h"

class Game;

// The second page of the arena's window. Its goods are those of the random shop.
class HonourShop {
public:
    HonourShop(Game& game, Widget& page, const Bind& bind);

    void askForList();
    void refresh();

private:
    void showCell(int number);
    void select(int number);
    void buy();
    void answered(int number, bool isBought);
    void drawAnew();
    p_shop_slot* slotOf(int number);

    Game& game_;
    Widget& page_;
    const Bind& bind_;
    PurseFigures purse_{bind_};
    std::vector<p_shop_slot> slots_;
    int _selectIndex = 0;  // 0: none
    bool isRefreshFree_ = false;
    Lifetime life_;
};
