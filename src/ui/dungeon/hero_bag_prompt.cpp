/*
 * Offers a player with a full hero bag a few buttons, each of which opens another window: the
 * shop's hero goods, or the hero window for both upgrading and selling.
 */
#include "player/building/shop_goods.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/pages.h"
#include "ui/hero/pages.h"
#include "ui/shop/pages.h"

namespace {

// The ways on for a player whose hero bag is full.
class ExtandHeroBagUI : public Window {
public:
    explicit ExtandHeroBagUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/extand_hero_bag.json") {
        closeWith({"Button_close"});
        leadTo("Button_extand_hero_bag", shop_goods_ui.with({.category = SHOP_HEROES}));
        leadTo("Button_upgrade_hero", ui_HeroFramework);
        leadTo("Button_sold_hero", ui_HeroFramework);
    }

private:
    void leadTo(const char* button, const Opening& page) {
        // Captures the page by value, since the argument may be a temporary that is gone before
        // the tap.
        bind.widget(button).onTap = [this, page] { windows.openPage(page); };
    }
};

}  // namespace

void registerHeroBagPrompt(WindowRegistry& windows) { windows.add<ExtandHeroBagUI>(extand_hero_bag_ui); }
