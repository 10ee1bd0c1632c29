#include "ui/shop/goods_window.h"

#include <fmt/format.h>

#include "game.h"
#include "guideline/guide_line.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "scene/village/village_commands.h"
#include "ui/common/dialogs.h"
#include "ui/common/remedy.h"
#include "ui/common/tips.h"
#include "ui/shop/goods_card.h"

namespace {

constexpr const char* titles[] = {"", "宝藏", "资源", "抽奖", "军队", "防御", "商城", "英雄商品"};
// Goods that the tutorial points at, by their row.
constexpr std::pair<int, const char*> keyNodes[] = {{15, "BuyERKD"},   {16, "BuyHTCK"}, {17, "BuyCJS"},
                                                    {20, "BuyWorker"}, {21, "BuyJJD"},  {22, "BuyTrainingCamp"},
                                                    {23, "BuyYXJT"},   {26, "BuyJNP"},  {28, "BuyArrowTower"}};

constexpr int hint = 1, noGems = 155, allBuilt = 164;

bool stands(const ShopShelf& shelf, const ShopRow& goods) {
    return goods.shopid == shelf.category && (!shelf.goods || goods.itemfunc == shelf.goods) &&
           (!shelf.building || goods.itemvalue == shelf.building);
}

}  // namespace

QoRUIShopGoods::QoRUIShopGoods(Game& game, WindowHost& host) : Window(game, host, "res/ui/newui/shop_goods.json") {
    for (const char* name : {"btn_close", "Panel_close"})
        static_cast<Widget&>(bind(name)).onTap = [this] { this->host.closeAll(); };
    static_cast<Widget&>(bind("btn_back")).onTap = [this] { goBack(); };
    game.g_GuideLine->setKeyNode("CloseShopGoods", targetOf(static_cast<Widget&>(bind("btn_close"))));
    follow({Topic::Account});
}

void QoRUIShopGoods::opened(const std::any& shelf) {
    shelf_ = std::any_cast<ShopShelf>(shelf);
    InitGoodsList();
}

void QoRUIShopGoods::refresh() { figures_.show(*game.MyPlayer); }

void QoRUIShopGoods::InitGoodsList() {
    if (shelf_.category >= SHOP_TREASURE && shelf_.category <= SHOP_HEROES) title_.setText(titles[shelf_.category]);
    goods_.clear();
    for (const ShopRow& goods : g_CSVConfig.shop) {
        if (!stands(shelf_, goods)) continue;
        Widget& card = goods_.append(makeGoodsCard(game.host.ui, *game.MyPlayer, goods));
        card.onTap = [this, &goods] { buy(goods); };
    }
    goods_.scrollTo(0);
    nameForGuide();
}

void QoRUIShopGoods::nameForGuide() {
    for (std::size_t i = 0; i < goods_.count(); ++i)
        for (const auto& [row, name] : keyNodes)
            if (goods_.row(i)->tag == row) game.g_GuideLine->setKeyNode(name, targetOf(goods_, i));
}

void QoRUIShopGoods::goBack() {
    leave();
    if (!shelf_.fromShop) host.openPage("shop_ui");
}

void QoRUIShopGoods::buy(const ShopRow& goods) {
    if (goods.itemfunc == NEW_BUILDING) return buyBuilding(goods);
    if (goods.itemfunc == ENERGY) {
        leave();
        return host.openPage("buy_energy_ui");
    }
    const Missing missing = buyGoods(*game.MyPlayer, goods);
    missing ? refuse(missing) : host.closeAll();
}

void QoRUIShopGoods::refuse(Missing missing) {
    if (missing.what == Missing::Gems) game.dialogs->showMBox(hint, noGems);
    if (missing.what == Missing::Count) game.dialogs->showMBox(hint, allBuilt);
}

// Its price is paid when its place in the village is confirmed. Gold, water or oil that lacks is offered for gems
// first.
void QoRUIShopGoods::buyBuilding(const ShopRow& goods) {
    const Player& player = *game.MyPlayer;
    Missing missing = checkGoods(player, goods);
    if (missing.what == Missing::Level)
        return game.tips->showTips(0, fmt::format("大本达到{}级后可继续建造", missing.amount));
    if (missing.what == Missing::Count) return refuse(missing);
    if (missing) return remedy(game, missing, {});

    const Cost price = priceOf(player, goods);
    missing = checkResourseEnough(player, price);
    if (missing.what == Missing::Gems && goods.price[0] != GEM) return refuse(missing);
    host.closeAll();
    if (missing.what == Missing::Gems) return;
    attempt(game, [&game = game, &host = host, price, building = goods.itemvalue]() -> Missing {
        VillageCommands* village = host.village();
        if (!village) return {};
        const Missing missing = checkResourseEnough(*game.MyPlayer, price);
        return missing ? missing : village->startPlacing(building);
    });
}
