/*
 * Sweeps a card dungeon without fighting it: one window sets how often and pays with gems or
 * coins, the other shows what came of it. The count is the state that the first window's labels
 * and prices are drawn from, and a change of it only marks the window stale. The request carries
 * the dungeon, the count and the kind of payment. Its reply is first checked for gains that found
 * no room and then handed to the second window, which takes the place of the first.
 */
#include <fmt/format.h>

#include <algorithm>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "net/requests.h"
#include "player/expedition/expedition_awards.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "sound/sound_manager.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/award_stamps.h"
#include "ui/dungeon/dungeon_ways.h"
#include "ui/dungeon/pages.h"
#include "ui/expedition/energy_offer.h"
#include "ui/expedition/expedition_looks.h"

namespace {

// How often a passed card dungeon is to be swept, for gems or for coins.
class TrustSetUI : public Window {
public:
    explicit TrustSetUI(const WindowSetup& setup);
    void opened(const DungeonPage& page);
    static std::vector<DungeonPage> examples(Game&) { return {{101}, {1101}}; }

private:
    void refresh() override;
    void showSweepPrice(const char* button, TrustType type);
    void setCount(int count);
    void start(TrustType type);

    // Null until opened, and also after an id that has no row. Code that reads the row has to
    // check it first.
    const ExpeditionRow* dungeon_ = nullptr;
    int showTrustCount = 1;
};

TrustSetUI::TrustSetUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/trust_set.json") {
    shrinksOnClose = true;
    closeWith({"Button_close"});
    bind.widget("Button_addCount").onTap = [this] {
        // The upper limit is left to raisedTrustCount, which needs the dungeon's row. The other
        // button stops at 1 by itself: 3 becomes 2, but 1 stays 1.
        if (dungeon_) setCount(raisedTrustCount(expeditions(player()), *dungeon_, showTrustCount));
    };
    bind.widget("Button_subCount").onTap = [this] { setCount(std::max(showTrustCount - 1, 1)); };
    bind.widget("Button_gem_trust").onTap = [this] { start(TRUST_FOR_GEMS); };
    bind.widget("Button_gold_trust").onTap = [this] { start(TRUST_FOR_GOLD); };
    follow({Topic::Expeditions, Topic::Account, Topic::Vip});
}

void TrustSetUI::opened(const DungeonPage& page) {
    dungeon_ = getDungeonCSVConfig(page.dungeonId);
    // With an unknown dungeon the count is 1, but refresh writes nothing and start sends nothing.
    showTrustCount = dungeon_ ? getDefaultTrustCount(expeditions(player()), *dungeon_) : 1;
}

// Writes no label itself: refresh redraws the count, the energy and both prices together, so they
// agree.
void TrustSetUI::setCount(int count) {
    showTrustCount = count;
    markStale();
}

void TrustSetUI::refresh() {
    if (!dungeon_) return;
    const ExpeditionRules rules = expeditions(player());
    // Three sweeps at 6 energy each need 18. With 17 left the total is shown in the lacking
    // colour, with 18 it is not.
    const int energy = showTrustCount * dungeon_->need_energy;
    bind.label("Label_name").setText(dungeon_->name);
    bind.label("Label_remain_energy_value").setNumber(rules.state.curEnergy);
    bind.label("Label_cost_energy_value").setNumber(dungeon_->need_energy);
    bind.label("Label_remain_free_count").setText(freeSweepsText(rules));
    bind.label("TextField_set_count").setNumber(showTrustCount);
    bind.label("Label_total_cost_value").setNumber(energy);
    // The plain colour is set explicitly, or a total once marked as lacking would stay so after
    // the count is lowered.
    bind.label("Label_total_cost_value").setColor(energy > rules.state.curEnergy ? lackingColor : Color{});
    showSweepPrice("Button_gem_trust", TRUST_FOR_GEMS);
    showSweepPrice("Button_gold_trust", TRUST_FOR_GOLD);
}

void TrustSetUI::showSweepPrice(const char* button, TrustType type) {
    showPrice(bind(button), expeditions(player()).trustPrice(showTrustCount, type), player());
}

// Checks run from the cheapest to the rules' own answer, and each refusal tells the player why
// before anything is sent.
void TrustSetUI::start(TrustType type) {
    if (!dungeon_) return;
    if (showTrustCount <= 0) return game.tips->showTips("挂机次数为0，不能挂机");
    const CAN_ENTER_DUNGEON answer = expeditions(player()).canTrust(dungeon_->id, showTrustCount, type);
    if (answer != CAN_ENTER_DUNGEON::CAN_ENTER) return tellRefusal(game, answer);
    // The price is worked out before asking and kept by value, since the sweep itself may change
    // what the rules would answer later.
    const Cost price = expeditions(player()).trustPrice(showTrustCount, type);
    player()
        .requests.request(c2s_dungeon_trust{.dungeon_id = dungeon_->id, .count = showTrustCount, .trust_type = type})
        .holds(busy())
        .then(life, [this, price](s2c_dungeon_trust reply) {
            Purse& room = roomWhenAsked(player());
            if (price.type == WATER) room[WATER - GOLD] += price.amount;  // it was paid before the gain came
            tellLoss(player(), takeIn(room, reply.result.money, reply.result.item));
            // The player may have closed the window while the reply was under way. The loss is
            // told even then, but no result window is put over whatever is on top now.
            if (isOpen()) windows.replaceTop(trust_ret_ui.with(reply));
        });
}

// What the sweep of a card dungeon has brought.
class TrustRetUI : public Window {
public:
    explicit TrustRetUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/trust_ret.json") {
        shrinksOnClose = true;
        closeWith({"Button_Close", "Button_take_award"});
    }
    void opened(const s2c_dungeon_trust& reply);
    static std::vector<s2c_dungeon_trust> examples(Game&) {
        return {{3, {.dungeon_id = 101, .money = {{2, 1680}}, .item = {{10301, 3}, {4012, 1}}, .heros = {51}}}, {}};
    }

private:
    void closed() override { stopRevealing(awardList); }

    ListView& awardList = bind("ScrollView_award");
};

void TrustRetUI::opened(const s2c_dungeon_trust& reply) {
    // Icon and amount come from the same entry, so a sweep shows a single kind of money.
    const p_id_num money = moneyIn(reply.result.money);
    const std::vector<CardAward> awards = awardsOf(reply, player());
    bind.label("Label_trust_count_value").setNumber(reply.count);
    bind.image("Image_money").setPicture(getResourceIcon(money.id));
    bind.widget("Label_no_awards").setVisible(awards.empty());
    Label& coins = bind("Label_gain_gold_value");
    countUp(coins, money.num, [&coins](int sum) { coins.setNumber(sum); });
    // Unlike the victory window, nothing follows the last award and nothing shakes when one lands.
    showAwardItemOneByOne(game, awardList, {.awards = awards});
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
}

}  // namespace

void registerTrustWindows(WindowRegistry& windows) {
    windows.add<TrustSetUI>(trust_set_ui);
    windows.add<TrustRetUI>(trust_ret_ui);
}
