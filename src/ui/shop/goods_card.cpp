#include "ui/shop/goods_card.h"

#include <fmt/format.h>

#include "core/time_text.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "player/building/building_rules.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/remedy.h"

namespace {

struct Card {
    Card(Ui& ui, const char* layout, const ShopRow& goods) : root(ui.load(layout)), bind(ui, *root, layout) {
        text("Label_Name", goods.itemname);
        picture("Image_Goods", (goods.itemfunc == NEW_BUILDING ? "res/ui/building/" : "res/ui/newui/") + goods.icon);
        root->tag = goods.id;
    }
    Label& text(const char* name, const std::string& words) const {
        Label& label = bind(name);
        label.setText(words);
        return label;
    }
    void picture(const char* name, const std::string& file) const { bind.image(name).setPicture(file); }
    void show(const char* name, bool shown) const { bind.widget(name).setVisible(shown); }
    void price(const Player& player, Cost price) const { showPrice(bind("Panel_Price"), price, player); }
    // Pictures fade in place of turning grey: a grey copy of all buildings would take longer than the window may.
    void gray(Missing missing) const {
        if (!missing) return;
        root->showGray(true, false);
        bind.widget("Panel_Price").showGray(true, false);
        bind.widget("Panel_Meadow").showGray(true, false);
        bind.widget("Image_Goods").setOpacity(0.6f);
        bind.label("Label_Price").setTextColor({});
    }
    void noPrice(const std::string& reason) const { showPriceWord(bind("Panel_Price"), reason); }

    std::shared_ptr<Widget> root;
    Bind bind;
};

void fillResource(const Card& card, const Player& player, const ShopRow& goods) {
    const Fill fill = fillOf(player, goods);
    const auto amount = [&](int of) { return fmt::format("{}{}", of, getResNameByType(goods.itemfunc)); };
    card.text("Label_Amount", amount(fill.missing ? fill.missing : fill.target));
    card.picture("Image_Resource", getResourceIcon(goods.itemfunc));
    if (fill.missing) return;
    card.show("Image_Resource", false);
    card.noPrice("超出最大量");
}

std::string wordsFor(const ShopRow& goods) {
    switch (goods.itemfunc) {
        case ENERGY: return "恢复满上限体力值";
        case HERO_BAG_SLOTS: return fmt::format("扩充{}个英雄包裹栏", goods.itemvalue);
        case HERO_STORE_SLOTS: return fmt::format("扩充{}个英雄仓库栏", goods.itemvalue);
        case ARENA_ATTEMPTS: return fmt::format("购买{}次PvP次数", goods.itemvalue);
        default: return "";
    }
}

std::shared_ptr<Widget> makeResourceCard(Ui& ui, const Player& player, const ShopRow& goods) {
    const Card card(ui, "res/ui/newui/shop_item1.json", goods);
    const bool fills = goods.itemfunc <= FILL_OIL;
    card.show("Panel_Amount", fills);
    card.show("Label_Text", !fills);
    card.price(player, priceOf(player, goods));
    card.text("Label_Text", wordsFor(goods));
    if (fills) fillResource(card, player, goods);
    if (goods.itemfunc == ENERGY && !priceOf(player, goods).amount) card.noPrice("免费");
    if (goods.itemfunc == ARENA_ATTEMPTS) card.noPrice("不出售");
    card.gray(checkGoods(player, goods));
    return card.root;
}

void showShield(const Card& card, const Player& player, const ShopRow& goods) {
    const auto cooldown = player.shiele_buy_cd.find(goods.itemvalue);
    const Missing waits = checkGoods(player, goods);
    card.text("Label_Time", waits ? getFormatTimeStrBySec(cooldown->second) : fmt::format("{}天", goods.itemvalue));
    card.show("Label_Count", false);
    card.show("Label_Require", false);
    card.gray(waits);
    card.root->setEnabled(!waits);
}

std::string firstPart(const std::array<int, 4>& time) {
    constexpr const char* units[] = {"天", "小时", "分钟", "秒"};
    for (std::size_t i = 0; i < time.size(); ++i)
        if (time[i]) return fmt::format("{}{}", time[i], units[i]);
    return "无";
}

std::string requirementOf(const Player& player, const ShopRow& goods, Missing missing) {
    const int level = townHallLevelFor(player, goods);
    if (missing.what != Missing::Count && missing.what != Missing::Level) return missing ? reasonOf(missing) : "";
    return level ? fmt::format("大本达到{}级后可继续建造", level) : "";
}

void showBuilding(const Card& card, const Player& player, const ShopRow& goods) {
    const auto [standing, allowed] = getBuildCountAndMax(player.buildModel, goods.itemvalue);
    const Missing missing = checkGoods(player, goods);
    card.text("Label_Time", firstPart(goods.costtime));
    card.show("Label_CDTitle", false);
    card.text("Label_Count", fmt::format("{}/{}", standing, allowed));
    card.text("Label_Require", requirementOf(player, goods, missing));
    if (missing && !townHallLevelFor(player, goods)) card.noPrice("已达上限");
    card.gray(missing);
}

// Narrows to a line, shows the other side and widens again.
void turn(Widget& card, Widget& from, Widget& to) {
    if (card.running("turn")) return;
    constexpr float half = 0.15f;
    card.run(sequence({scaleTo(half, Vec2{0.01f, 1}).eased(Ease::SineInOut), call([&from, &to] {
                           from.setVisible(false);
                           to.setVisible(true);
                       }),
                       scaleTo(half, Vec2{1, 1}).eased(Ease::SineInOut)}),
             "turn");
}

std::shared_ptr<Widget> makeBuildingCard(Ui& ui, const Player& player, const ShopRow& goods) {
    const Card card(ui, "res/ui/newui/shop_item2.json", goods);
    card.price(player, priceOf(player, goods));
    if (goods.itemfunc == SHIELD)
        showShield(card, player, goods);
    else
        showBuilding(card, player, goods);
    card.text("Label_InfoName", goods.itemname);
    card.text("Label_Info", goods.describe);
    Widget &root = *card.root, &front = card.bind("Panel_Detail"), &back = card.bind("Panel_Info");
    card.bind.widget("Button_Info").onTap = [&root, &front, &back] { turn(root, front, back); };
    back.onTap = [&root, &front, &back] { turn(root, back, front); };
    return card.root;
}

}  // namespace

std::shared_ptr<Widget> makeGoodsCard(Ui& ui, const Player& player, const ShopRow& goods) {
    const bool turns = goods.itemfunc == SHIELD || goods.itemfunc == NEW_BUILDING;
    return turns ? makeBuildingCard(ui, player, goods) : makeResourceCard(ui, player, goods);
}
