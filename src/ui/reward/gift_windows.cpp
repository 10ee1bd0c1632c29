// The gift for the first payment, and what a gift code has brought.
#include "engine/widget/button.h"
#include "game.h"
#include "item/gained_items.h"
#include "player/building/shop_goods.h"
#include "player/player.h"
#include "player/reward/activities.h"
#include "sound/sound_manager.h"
#include "ui/common/window_registry.h"
#include "ui/reward/claims.h"
#include "ui/reward/pages.h"
#include "ui/shop/pages.h"

namespace {

// One button serves three states: it leads to the shop before any payment, claims the gift after
// it, and is disabled once the gift is taken.
class FirstChargeWindow : public Window {
public:
    explicit FirstChargeWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/hd_message_firstpay.json") {
        closeWith({"btn_close", "Panel_close"});
        // The award is fixed, so it is drawn once here and refresh() deals only with the button.
        showAwards(game, bind("Panel_Awards"), firstPaymentAward);
        take_.onTap = [this] { take(); };
        follow({Topic::Account});
    }

private:
    void refresh() override {
        const Claim claim = firstPaymentClaim(player());
        // Unearned is passed as Ready to keep the button usable. The title must be set afterwards,
        // because showClaim() writes its own.
        showClaim(take_, claim == Claim::Unearned ? Claim::Ready : claim);
        if (claim == Claim::Unearned) take_.setTitle("立即充值");
    }
    void take() {
        // Asked again at the tap, with the same test that refresh() used for the title.
        if (firstPaymentClaim(player()) == Claim::Unearned)
            return windows.replaceTop(shop_goods_ui.with({SHOP_TREASURE}));
        const auto claim = [this] {
            send_first_pay(player());
            leave();
        };
        // claimGoods() may ask the player first, and the claim uses this window, so it is tied to
        // life.
        claimGoods(game, firstPaymentAward, whileAlive(life, claim));
    }

    Button& take_ = bind("btn_take");
};

class GiftAwardWindow : public Window {
public:
    explicit GiftAwardWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/hd_gift_award.json") {
        closeWith({"Button_close", "Button_take_award"});
    }
    static std::vector<std::vector<p_goods>> examples(Game&) { return {firstPaymentAward, {}}; }

    // Awards that find no place in the window are shown one by one.
    void opened(const std::vector<p_goods>& awards) {
        showAwards(game, cells_, awards);
        game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
        const auto places = std::ssize(cells_.children());
        // With 8 cells and 11 awards, the last three go to the other window.
        if (std::ssize(awards) > places) game.gain_item_ui->openWindow({awards.begin() + places, awards.end()});
    }

private:
    Widget& cells_ = bind("Panel_Awards");
};

}  // namespace

void registerGiftWindows(WindowRegistry& windows) {
    windows.add<FirstChargeWindow>(first_charge_ui);
    windows.add<GiftAwardWindow>(gift_award_ui);
}
