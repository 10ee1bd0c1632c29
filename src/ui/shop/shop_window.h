/*
 * Declares a window that keeps a list of badges, each tied to a category and a number label, and
 * the function that registers the shop's windows.
 */
#pragma once

#include <vector>

#include "ui/common/window.h"

class Label;
class WindowRegistry;

// The shelves of the shop.
class QoRUIShopList : public Window {
public:
    QoRUIShopList(Game& game, WindowHost& host);

protected:
    void refresh() override;

private:
    struct Badge {
        int category;
        Widget& badge;
        Label& number;
    };
    void handleBtnShopListTouchEvent(int category);

    std::vector<Badge> badges_;
};

void registerShopWindows(WindowRegistry& windows);
