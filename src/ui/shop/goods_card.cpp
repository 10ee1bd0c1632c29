/*
 * Builds the cards of the shop and keeps them up to date. makeGoodsCard() loads the layout and
 * writes what stays the same, then showGoodsCard() is called as often as needed to write price,
 * amounts and greying. Both pick the layout by the row's itemfunc, so a card must be shown with
 * the same goods it was made for. The price is written first, and the helpers for each kind of
 * goods may then put a word in its place. reasonAgainst() puts a refusal into words with some of
 * the same helpers.
 */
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
#include "player/shields.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/remedy.h"

namespace {

// Decides the layout as well as the handlers: only the two-sided one is asked for Panel_Detail,
// Panel_Info and Button_Info.
bool turnsOver(const ShopRow& goods) { return goods.itemfunc == SHIELD || goods.itemfunc == NEW_BUILDING; }

std::string_view layoutOf(const ShopRow& goods) {
    return turnsOver(goods) ? "res/ui/newui/shop_item2.json" : "res/ui/newui/shop_item1.json";
}

// Narrows to a line, shows the other side and widens again.
void turn(Widget& card, Widget& from, Widget& to) {
    // A tap during the turn is ignored; a second run would swap the sides while the first is still
    // scaling.
    if (card.running("turn")) return;
    constexpr float half = 0.15f;
    // Takes 0.3 seconds in all. The sides change places after 0.15, when the card is at a
    // hundredth of its width and the swap can't be seen.
    card.run(sequence({scaleTo(half, Vec2{0.01f, 1}).eased(Ease::SineInOut), call([&from, &to] {
                           from.setVisible(false);
                           to.setVisible(true);
                       }),
                       scaleTo(half, Vec2{1, 1}).eased(Ease::SineInOut)}),
             "turn");
}

void writeBack(const Bind& bind, Widget& card, const ShopRow& goods) {
    bind.label("Label_InfoName").setText(goods.itemname);
    bind.label("Label_Info").setText(goods.describe);
    Widget &front = bind("Panel_Detail"), &back = bind("Panel_Info");
    // The handlers keep plain references, so the card and both its sides have to exist for as long
    // as they can be tapped.
    bind.widget("Button_Info").onTap = [&card, &front, &back] { turn(card, front, back); };
    back.onTap = [&card, &front, &back] { turn(card, back, front); };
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

// Reads itemfunc as a type of resource, which fits only the goods that fill a store.
std::string amountOf(const ShopRow& goods, int amount) {
    return fmt::format("{}{}", amount, getResNameByType(goods.itemfunc));
}

void showFill(const Bind& bind, const Fill& fill, const ShopRow& goods) {
    // With 300 missing of a target of 1000 the card offers 300. With nothing missing it names the
    // full 1000, hides the picture and shows a word in place of the price.
    bind.label("Label_Amount").setText(amountOf(goods, fill.missing ? fill.missing : fill.target));
    bind.image("Image_Resource").setPicture(getResourceIcon(goods.itemfunc));
    bind.widget("Image_Resource").setVisible(fill.missing > 0);
    if (!fill.missing) showPriceWord(bind("Panel_Price"), "超出最大量");
}

void showSlots(const Bind& bind, const ShopRow& goods, Cost price) {
    bind.label("Label_Text").setText(wordsFor(goods));
    if (goods.itemfunc == ENERGY && !price.amount) showPriceWord(bind("Panel_Price"), "免费");
    if (goods.itemfunc == ARENA_ATTEMPTS) showPriceWord(bind("Panel_Price"), "不出售");
}

// For a shield, itemvalue is both its length in days and the key to its cooldown.
std::string waitOf(const Player& player, const ShopRow& shield) {
    return getFormatTimeStrBySec(cooldownOf(player.of<Shields>(), shield.itemvalue));
}

// Gives only the largest unit that isn't zero: {0, 2, 30, 0} becomes 2 hours and the 30 minutes
// are dropped. Four zeros give the word for none.
std::string firstPart(const std::array<int, 4>& time) {
    constexpr const char* units[] = {"天", "小时", "分钟", "秒"};
    for (std::size_t i = 0; i < time.size(); ++i)
        if (time[i]) return fmt::format("{}{}", time[i], units[i]);
    return "无";
}

// Even where the town hall allows no more now, the card says which level will.
std::string requirementOf(const Player& player, const ShopRow& goods, Missing missing) {
    const int level = townHallLevelFor(player, goods);
    // Only Count and Level are matters of the town hall. Any other lack gets its general reason,
    // and no lack gets an empty text.
    if (missing.what != Missing::Count && missing.what != Missing::Level) return missing ? reasonOf(missing) : "";
    return level ? fmt::format("大本达到{}级后可继续建造", level) : "";
}

void showBuilding(const Bind& bind, const Player& player, const ShopRow& goods, Missing missing) {
    const auto [standing, allowed] = getBuildCountAndMax(player.buildModel, goods.itemvalue);
    bind.label("Label_Time").setText(firstPart(goods.costtime));
    bind.label("Label_Count").setText(fmt::format("{}/{}", standing, allowed));
    bind.label("Label_Require").setText(requirementOf(player, goods, missing));
    // A level of 0 means that no town hall level can be named that would allow more, so the price
    // gives way to the word for the limit.
    if (missing && !townHallLevelFor(player, goods)) showPriceWord(bind("Panel_Price"), "已达上限");
}

// Pictures fade in place of turning grey: a grey copy of all buildings would take longer than the window may.
void showGray(const Bind& bind, Widget& card, bool gray) {
    for (Widget* part : {&card, &bind.widget("Panel_Price"), &bind.widget("Panel_Meadow")}) part->showGray(gray, false);
    bind.widget("Image_Goods").setOpacity(gray ? 0.6f : 1);
    // Puts the default colour back on a grey card. Otherwise the colour stays as showPrice() has
    // left it.
    if (gray) bind.label("Label_Price").setTextColor({});
}

}  // namespace

std::shared_ptr<Widget> makeGoodsCard(Ui& ui, const ShopRow& goods) {
    const auto card = ui.load(layoutOf(goods));
    const Bind bind(ui, *card, layoutOf(goods));
    // Relies on the order of the enum: the functions that fill a store must come no later than
    // FILL_OIL. showGoodsCard() makes the same comparison.
    const bool isBuilding = goods.itemfunc == NEW_BUILDING, fills = goods.itemfunc <= FILL_OIL;
    // The goods window finds the row of a card again by this tag.
    card->tag = goods.id;
    bind.label("Label_Name").setText(goods.itemname);
    bind.image("Image_Goods").setPicture((isBuilding ? "res/ui/building/" : "res/ui/newui/") + goods.icon);
    if (turnsOver(goods)) {
        writeBack(bind, *card, goods);
        bind.widget("Label_CDTitle").setVisible(!isBuilding);
        bind.widget("Label_Count").setVisible(isBuilding);
        bind.widget("Label_Require").setVisible(isBuilding);
    } else {
        bind.widget("Panel_Amount").setVisible(fills);
        bind.widget("Label_Text").setVisible(!fills);
    }
    return card;
}

void showGoodsCard(Ui& ui, Widget& card, const Player& player, const ShopRow& goods) {
    const Bind bind(ui, card, layoutOf(goods));
    const Missing missing = checkGoods(player, goods);
    const Cost price = priceOf(player, goods);
    showPrice(bind("Panel_Price"), price, player);
    // While the shield can't be had, the label shows the time left to wait; otherwise it shows how
    // long the shield lasts, such as 3 days for an itemvalue of 3.
    if (goods.itemfunc == SHIELD)
        bind.label("Label_Time").setText(missing ? waitOf(player, goods) : fmt::format("{}天", goods.itemvalue));
    else if (goods.itemfunc == NEW_BUILDING)
        showBuilding(bind, player, goods, missing);
    else if (goods.itemfunc <= FILL_OIL)
        showFill(bind, fillOf(player, goods), goods);
    else
        showSlots(bind, goods, price);
    // Comes last because it recolours the price written above. It is called with false as well,
    // which brings back a card that was grey before.
    showGray(bind, card, static_cast<bool>(missing));
}

std::string reasonAgainst(const Player& player, const ShopRow& goods, Missing missing) {
    // Place names the store and its limit, and Busy the time left. For buildings the text is the
    // one on the card itself, so it may be empty.
    if (missing.what == Missing::Place)
        return fmt::format("仓库里的{}已经达到{}", getResNameByType(goods.itemfunc), fillOf(player, goods).target);
    if (missing.what == Missing::Busy) return waitOf(player, goods) + "后可以再次购买";
    if (missing.what == Missing::Unknown) return "暂不出售";
    return goods.itemfunc == NEW_BUILDING ? requirementOf(player, goods, missing) : reasonOf(missing);
}
