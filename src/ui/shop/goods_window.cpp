/*
 * Shows the goods of one shelf and leads a tap on a card to the right kind of purchase. opened()
 * keeps the shelf and builds the cards once; refresh() then only updates them, finding each row by
 * the card's tag. buy() sends buildings and energy their own ways, buys the rest at once, and
 * hands a lack to refuse(). A building isn't paid for here: the windows close and the village
 * takes over the placing.
 */
#include "common/missing.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "scene/village/village_commands.h"
#include "ui/common/dialogs.h"
#include "ui/common/remedy.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/energy_offer.h"
#include "ui/shop/goods_card.h"
#include "ui/shop/pages.h"
#include "ui/shop/purse_figures.h"

namespace {

// The category is the index. The first entry is empty because categories count from 1.
constexpr const char* titles[] = {"", "宝藏", "资源", "抽奖", "军队", "防御", "商城", "英雄商品"};
// Goods that the tutorial points at, by their row.
constexpr std::pair<int, const char*> keyNodes[] = {{15, "BuyERKD"},   {16, "BuyHTCK"}, {17, "BuyCJS"},
                                                    {20, "BuyWorker"}, {21, "BuyJJD"},  {22, "BuyTrainingCamp"},
                                                    {23, "BuyYXJT"},   {26, "BuyJNP"},  {28, "BuyArrowTower"}};

// A 0 in goods or building sets no limit, so a shelf with only a category takes all its rows. With
// building set to 5, only rows with an itemvalue of 5 remain.
bool stands(const ShopShelf& shelf, const ShopRow& goods) {
    return goods.shopid == shelf.category && (!shelf.goods || goods.itemfunc == shelf.goods) &&
           (!shelf.building || goods.itemvalue == shelf.building);
}

// The goods of one category, to be bought with a tap.
class QoRUIShopGoods : public Window {
public:
    explicit QoRUIShopGoods(const WindowSetup& setup);
    void opened(const ShopShelf& shelf);
    static std::vector<ShopShelf> examples(Game&) {
        return {{SHOP_TREASURE}, {SHOP_RESOURCES}, {SHOP_ARMY}, {SHOP_DEFENCE}, {SHOP_MALL}, {SHOP_HEROES}};
    }

private:
    void refresh() override;
    void InitGoodsList();
    void goBack();
    void buy(const ShopRow& goods);
    void buyBuilding(const ShopRow& goods);
    void refuse(const ShopRow& goods, Missing missing);

    ShopShelf shelf_;
    ListView& goods_ = bind("ListView_BuildList");
    Label& title_ = bind("Label_Title");
    PurseFigures figures_{bind};
};

QoRUIShopGoods::QoRUIShopGoods(const WindowSetup& setup) : Window(setup, "res/ui/newui/shop_goods.json") {
    for (const char* name : {"btn_close", "Panel_close"}) bind.widget(name).onTap = [this] { closeShop(windows); };
    bind.widget("btn_back").onTap = [this] { goBack(); };
    nameForGuide("CloseShopGoods", bind.widget("btn_close"));
    follow({Topic::Account, Topic::Buildings, Topic::Expeditions});
    followSeconds();  // until a shield may be bought again
}

void QoRUIShopGoods::opened(const ShopShelf& shelf) {
    // Stored first, since InitGoodsList() reads the shelf from the member.
    shelf_ = shelf;
    InitGoodsList();
}

void QoRUIShopGoods::refresh() {
    figures_.show(player());
    for (std::size_t i = 0; i < goods_.count(); ++i) {
        Widget& card = *goods_.row(i);
        // The result of find() is used unchecked: the cards come from g_CSVConfig.shop, so every
        // row there must be in the hashed table too.
        showGoodsCard(ui(), card, player(), *g_CSVHashConfig.shop.find(card.tag));
    }
}

void QoRUIShopGoods::InitGoodsList() {
    // Keeps the index inside titles; for a category out of range the old title stays.
    if (shelf_.category >= SHOP_TREASURE && shelf_.category <= SHOP_HEROES) title_.setText(titles[shelf_.category]);
    goods_.clear();
    for (const ShopRow& goods : g_CSVConfig.shop) {
        if (!stands(shelf_, goods)) continue;
        // The handler refers to the row in the config table, which therefore has to stay in place
        // while the cards exist.
        goods_.append(makeGoodsCard(ui(), goods)).onTap = [this, &goods] { buy(goods); };
        // The card just appended is the last one, hence count() - 1. This has to be done on each
        // filling, as clear() has removed the earlier cards.
        for (const auto& [row, name] : keyNodes)
            if (goods.id == row) game.g_GuideLine->setKeyNode(name, targetOf(goods_, goods_.count() - 1));
    }
    goods_.scrollTo(0);
}

void QoRUIShopGoods::goBack() {
    leave();
    // With fromShop set, a window already waits behind this one, and opening the shop would put a
    // second on top.
    if (!shelf_.fromShop) windows.openPage(shop_ui);
}

void QoRUIShopGoods::buy(const ShopRow& goods) {
    if (goods.itemfunc == NEW_BUILDING) return buyBuilding(goods);
    if (goods.itemfunc == ENERGY) {
        leave();
        return buyEnergyMessageBox(game);
    }
    // The shop closes only after a purchase; a refusal leaves it open for another choice.
    if (const Missing missing = buyGoods(player(), goods)) return refuse(goods, missing);
    closeShop(windows);
}

void QoRUIShopGoods::refuse(const ShopRow& goods, Missing missing) {
    if (missing.what == Missing::Gems) return game.dialogs->showMBox(popupText::hint, popupText::noGems);
    if (missing.what == Missing::Count) return game.dialogs->showMBox(popupText::hint, popupText::allBuilt);
    // The lacks without a dialogue of their own get a passing tip, worded to suit the goods.
    game.tips->showTips(reasonAgainst(player(), goods, missing));
}

// A building is paid when its place is confirmed. Gold, water or oil that is missing for it is offered for gems
// first.
void QoRUIShopGoods::buyBuilding(const ShopRow& goods) {
    // Placing needs the village scene, so this is asked before any check of the goods.
    if (!windows.village()) return game.tips->showTips("请回到村庄再建造");
    if (const Missing missing = checkGoods(player(), goods)) return refuse(goods, missing);

    const Cost price = priceOf(player(), goods);
    const bool lacksGems = checkResourseEnough(player(), price).what == Missing::Gems;
    if (lacksGems && goods.price[0] != GEM) return refuse(goods, {Missing::Gems});
    // From here on the window is closed. The goods are still valid, because they are a row of the
    // config table.
    windows.closeAll();
    if (lacksGems) return;
    // Captures the game and the windows but not this, since the window may be gone when it runs.
    // The village is looked up anew for the same reason, and without one there is nothing left to
    // do. The resources are checked at each call, so startPlacing() is reached only when the price
    // can be met at that moment.
    const auto place = [&game = game, &windows = windows, price, building = goods.itemvalue]() -> Missing {
        VillageCommands* village = windows.village();
        if (!village) return {};
        const Missing missing = checkResourseEnough(*game.MyPlayer, price);
        return missing ? missing : village->startPlacing(building);
    };
    attempt(game, {place, {TO_BUILD, goods.itemvalue}}, "购买资源吗?");
}

}  // namespace

void registerGoodsWindow(WindowRegistry& windows) { windows.add<QoRUIShopGoods>(shop_goods_ui); }
