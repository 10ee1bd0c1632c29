/*
 * Runs the honour shop: it fetches the offers, lets one slot be selected, buys it or asks for a
 * new draw. The last list received and the selected number, 0 for none, are the shared state from
 * which refresh redraws all cells and the buttons, together with the player's data. Replies are
 * bound to life_, because the shop may be gone before they come.
 */
#include "ui/arena/honour_shop.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "hero/items.h"
#include "item/award_cell.h"
#include "net/requests.h"
#include "player/card/arena.h"
#include "player/card/arena_rules.h"
#include "player/player.h"
#include "player/reward/random_shop.h"
#include "sound/sound_manager.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/tips.h"

namespace {

constexpr int heroOnSale = 1;

std::string goodsName(const p_shop_slot& slot) {
    // A hero missing from the table is named by the item lookup, like every other kind of goods.
    const HeroRow* hero = slot.id_type == heroOnSale ? g_CSVHashConfig.hero.find(slot.item_id) : nullptr;
    return hero ? hero->name : getItemName(slot.item_id);
}

}  // namespace

HonourShop::HonourShop(Game& game, Widget& page, const Bind& bind) : game_(game), page_(page), bind_(bind) {
    bind.widget("Button_BuyNow").onTap = [this] { buy(); };
    bind.widget("Button_Refresh").onTap = [this] { drawAnew(); };
    for (int number = 1; number <= randomShopSlots; ++number)
        bind.widget(numbered("Panel_Item", number)).onTap = [this, number] { select(number); };
}

void HonourShop::askForList() {
    // The new list may hold other goods under the same number, so the selection is not carried
    // over.
    _selectIndex = 0;
    game_.requests->request(c2s_card_pvp_shop{})
        .holds(game_.dialogs->busy.during(page_))
        .then(life_, [this](const s2c_card_pvp_shop& list) {
            slots_ = list.item_lst;
            isRefreshFree_ = list.free_refresh > 0;
            refresh();
        });
}

p_shop_slot* HonourShop::slotOf(int number) {
    // Slots are found by their id, not by their position in the list. A missing number or an
    // unknown kind of goods gives null, which hides the cell. The pointer leads into slots_ and is
    // valid only until the next list replaces it.
    const auto slot = std::ranges::find(slots_, number, &p_shop_slot::id);
    const bool isShown = slot != slots_.end() && (slot->id_type == heroOnSale || slot->id_type == itemOnSale);
    return isShown ? &*slot : nullptr;
}

void HonourShop::select(int number) {
    _selectIndex = number;
    refresh();
}

void HonourShop::refresh() {
    const Player& player = *game_.MyPlayer;
    purse_.show(player);
    const int price = arenaPrice(player.of<Arena>().pvpLevel);
    // Any one of three things pays for a new draw: a free one, a ticket or enough honour.
    showPrice(bind_("Button_Refresh"), getItemIcon(honourItem), price,
              isRefreshFree_ || GetItemNum(player.items, refreshTicket) > 0 || player.of<Arena>().honourValue >= price);
    for (int number = 1; number <= randomShopSlots; ++number) showCell(number);
    const p_shop_slot* chosen = slotOf(_selectIndex);
    const EquipRow* item = chosen && chosen->id_type == itemOnSale ? GetItem(chosen->item_id) : nullptr;
    // An item shows its description, a selected hero or an unknown item shows nothing, and without
    // a selection the hint appears.
    bind_.label("Label_Goods").setText(item ? item->desc : chosen ? "" : "请先选择一件商品");
    bind_.widget("Button_BuyNow").setGray(!chosen || chosen->is_buy);
}

void HonourShop::showCell(int number) {
    const p_shop_slot* slot = slotOf(number);
    Button& card = bind_(numbered("Panel_Item", number));
    card.setVisible(slot != nullptr);
    bind_.widget(numbered("Image_Chosen", number)).setVisible(slot && number == _selectIndex);
    bind_.widget(numbered("Image_Mark", number)).setVisible(slot && slot->is_buy);
    if (!slot) return;
    card.setSelected(number == _selectIndex);
    card.setGray(slot->is_buy);
    Widget& goods = bind_(numbered("Panel_Goods", number));
    setInfo(game_, goods, {slot->item_id, slot->item_num, slot->id_type == heroOnSale});
    // Cleared after setInfo so that the goods have no tap of their own; selecting is the job of
    // the item panel.
    goods.onTap = nullptr;
    bind_.label(numbered("Label_Name", number)).setText(goodsName(*slot));
    Label& price = bind_(numbered("Label_HonourCost", number));
    price.setText(
        fmt::format("{} {}", slot->money, slot->money_type == honourItem ? "荣誉" : getItemName(slot->money_type)));
    // The warning colour is only for goods that can still be bought; a sold slot keeps the normal
    // one.
    price.setTextColor(slot->is_buy || canAfford(*game_.MyPlayer, *slot) ? Color{} : lackingColor);
}

void HonourShop::buy() {
    // The number is captured now, since another slot may be selected before the answer arrives.
    if (const p_shop_slot* slot = slotOf(_selectIndex); slot && !slot->is_buy)
        buyShopSlot(*game_.MyPlayer, *slot, game_.dialogs->busy.during(page_),
                    whileAlive(life_, [this, number = _selectIndex](bool isBought) { answered(number, isBought); }));
}

void HonourShop::answered(int number, bool isBought) {
    // After a failed purchase the list is fetched again, which also clears the selection.
    if (!isBought) return askForList();
    game_.tips->showTips("购买成功!");
    game_.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    // Looked up anew, because a list received in the meantime would have made the pointer used in
    // buy invalid.
    p_shop_slot* slot = slotOf(number);
    if (!slot) return;
    slot->is_buy = true;
    stampIn(bind_(numbered("Image_Mark", number)));
    refresh();
}

void HonourShop::drawAnew() {
    // This request has no handler for its reply. The new goods come with the list asked for next,
    // so the order of the two matters.
    game_.requests->request(c2s_card_pvp_shoprefresh{});
    askForList();
}
