/*
 * Shows a list of goods fetched from the server and buys the chosen one. opened(), the refresh
 * button, the end of the countdown and a failed purchase all call askForList(), and its answer
 * goes to openRandomShop(), which replaces list_ and restarts the countdown. Drawing is left to
 * refresh(), so the other methods change list_ or chosen_ and mark the window stale. Slots are
 * addressed by number and looked up through slotOf() each time, because the list can be replaced
 * while an answer is awaited.
 */
#include <fmt/format.h>

#include <algorithm>

#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "item/award_cell.h"
#include "item/item_icon.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/random_shop.h"
#include "sound/sound_manager.h"
#include "ui/common/pieces/countdown.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/shop/pages.h"
#include "ui/shop/purse_figures.h"

namespace {

// Goods that the server draws anew every day. The list lives only while the window is open.
class RandomShopWindow : public Window {
public:
    explicit RandomShopWindow(const WindowSetup& setup);
    void opened();

private:
    void refresh() override;
    // The countdown's functions use this window and ask for a new list at the end, so it mustn't
    // run on after closing.
    void closed() override { stopCountDown(countdown_); }
    void askForList();
    void openRandomShop(const s2c_card_pvp_shop& list);
    void showSlot(int number);
    void choose(int number);
    void buy();
    void answered(int number, bool isBought);
    p_shop_slot* slotOf(int number);

    s2c_card_pvp_shop list_;
    int chosen_ = 1;
    Label& countdown_ = bind("Label_Countdown");
    PurseFigures figures_{bind};
};

RandomShopWindow::RandomShopWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/shop_random.json") {
    nameForGuide("PanelLucky", root());
    for (const char* name : {"btn_close", "Panel_close"}) bind.widget(name).onTap = [this] { closeShop(windows); };
    bind.widget("btn_back").onTap = [this] {
        closeShop(windows);
        windows.openPage(shop_ui);
    };
    bind.widget("btn_buy").onTap = [this] { buy(); };
    // Two requests: the first has new goods drawn, the second fetches them, so their order
    // matters.
    bind.widget("btn_refresh").onTap = [this] {
        player().requests.request(c2s_card_pvp_shoprefresh{});
        askForList();
    };
    for (int number = 1; number <= randomShopSlots; ++number)
        bind.widget(numbered("btn_slot_", number)).onTap = [this, number] { choose(number); };
    follow({Topic::Account, Topic::Items});
}

void RandomShopWindow::opened() {
    // Drops the list of the last visit, so that its goods can't be bought while the new one is on
    // its way.
    list_ = {};
    countdown_.setVisible(false);
    askForList();
}

void RandomShopWindow::askForList() {
    player().requests.request(c2s_card_pvp_shop{}).holds(busy()).then(life, [this](const s2c_card_pvp_shop& list) {
        // An answer that comes after closing is dropped; it would start a countdown in a closed
        // window.
        if (isOpen()) openRandomShop(list);
    });
}

void RandomShopWindow::openRandomShop(const s2c_card_pvp_shop& list) {
    list_ = list;
    choose(1);
    // Ends the old countdown before a new one may start, and also when the new list has none.
    stopCountDown(countdown_);
    countdown_.setVisible(list.cd_expire_time > 0);
    if (list.cd_expire_time <= 0) return;
    // The account's clock counts whole seconds: one more, and the server's time is sure to have run out too.
    const std::int64_t end = player().serverTick + list.cd_expire_time + 1;
    // With a clock at 1000 and 60 seconds to go, the end is 1061. When it is reached, the new list
    // brings the next countdown with it, so the round goes on while the window is open.
    countDown(
        countdown_,
        {.secondsLeft = [this, end] { return end - player().serverTick; },
         .words = [](std::int64_t left) { return getFormatTimeStrBySec(static_cast<double>(left)) + "后自动刷新"; },
         .ended =
             [this] {
                 countdown_.setVisible(false);
                 askForList();
             }});
}

// Gives nullptr for a number that isn't in the list and for a slot of another type. The pointer
// leads into list_ and is good only until the list is replaced.
p_shop_slot* RandomShopWindow::slotOf(int number) {
    const auto slot = std::ranges::find(list_.item_lst, number, &p_shop_slot::id);
    return slot != list_.item_lst.end() && slot->id_type == itemOnSale ? &*slot : nullptr;
}

// Takes any number, even that of an empty slot; refresh() and buy() find out through slotOf()
// whether there is something to buy.
void RandomShopWindow::choose(int number) {
    chosen_ = number;
    markStale();
}

void RandomShopWindow::refresh() {
    figures_.show(player());
    bind.label("Label_Free").setText(fmt::format("免费刷新次数还剩：{}", list_.free_refresh));
    bind.label("Label_Tickets").setNumber(GetItemNum(player().items, refreshTicket));
    for (int number = 1; number <= randomShopSlots; ++number) showSlot(number);
    const p_shop_slot* chosen = slotOf(chosen_);
    const EquipRow* item = chosen ? GetItem(chosen->item_id) : nullptr;
    bind.label("Label_Desc").setText(item ? item->desc : "");
    Button& buy = bind("btn_buy");
    buy.setTitle(chosen && chosen->is_buy ? "已购买" : "购买");
    // Grey without a choice or once it is bought. buy() tests the same two things itself and
    // doesn't rely on the button's look.
    buy.setGray(!chosen || chosen->is_buy);
}

void RandomShopWindow::showSlot(int number) {
    const p_shop_slot* slot = slotOf(number);
    const Bind cell = bind.below(numbered("Panel_Slot_", number));
    Button& card = cell(numbered("btn_slot_", number));
    card.setVisible(slot != nullptr);
    cell.widget("Panel_Bought").setVisible(slot && slot->is_buy);
    cell.widget("Panel_Chosen").setVisible(slot && number == chosen_);
    // The card and both marks have been hidden by now, so an empty slot needs nothing more.
    if (!slot) return;
    card.setSelected(number == chosen_);
    card.setGray(slot->is_buy);
    Widget& item = cell("Panel_Item");
    setItemInfo(game, item, slot->item_id, slot->item_num);
    // Set after setItemInfo(), so that no tap given there remains and the icon doesn't act apart
    // from its card.
    item.onTap = nullptr;
    cell.label("Label_Name").setText(getItemName(slot->item_id));
    Label& price = cell("Label_Price");
    price.setText(fmt::format("{} {}", slot->money, getItemName(slot->money_type)));
    // Only goods that could still be bought are marked as too dear; a bought slot keeps the
    // default colour whatever the player has left.
    price.setTextColor(slot->is_buy || canAfford(player(), *slot) ? Color{} : lackingColor);
    cell.image("Image_Currency").setPicture(getItemIcon(slot->money_type));
}

// The number is copied into the callback, since another slot may be chosen before the answer
// comes.
void RandomShopWindow::buy() {
    if (const p_shop_slot* slot = slotOf(chosen_); slot && !slot->is_buy)
        buyShopSlot(player(), *slot, busy(),
                    whileAlive(life, [this, number = chosen_](bool isBought) { answered(number, isBought); }));
}

void RandomShopWindow::answered(int number, bool isBought) {
    // A refusal may mean that the list shown is out of date, so it is fetched again.
    if (!isBought) return askForList();
    game.tips->showTips("购买成功!");
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    // The purchase is announced in any case, but the slot may have gone from the list in the
    // meantime.
    p_shop_slot* slot = slotOf(number);
    if (!slot) return;
    // Noted in the local list, so the slot shows as bought without another request; the refresh
    // that follows greys the card and the button.
    slot->is_buy = true;
    stampIn(bind.below(numbered("Panel_Slot_", number)).widget("Panel_Bought"));
    markStale();
}

}  // namespace

void registerRandomShop(WindowRegistry& windows) { windows.add<RandomShopWindow>(shop_random_ui); }
