/*
 * Lets the player choose how many times to sweep an expedition, and sends the request. Opening
 * fetches the bounds and builds a number picker for them. Each choice marks the window stale, and
 * refresh reads the number back to show the costs. The start button runs through the checks, then
 * the claim of the money, then the request, whose reply opens the result window.
 */
#include "config/design_config.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "net/requests.h"
#include "player/expedition/expedition_awards.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/number_picker.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/energy_offer.h"
#include "ui/expedition/expedition_looks.h"
#include "ui/expedition/pages.h"
#include "ui/reward/claims.h"

namespace {

// How often a passed expedition is to be swept, and what that costs.
class ExpeditionStrafeSetUI : public Window {
public:
    explicit ExpeditionStrafeSetUI(const WindowSetup& setup);
    void opened(const SweepPage& page);
    static std::vector<SweepPage> examples(Game&) { return {{101}, {1101, 2}}; }

private:
    void refresh() override;
    void makePicker(int chosen);
    void start();

    int dungeon_id = 0;
    // The bounds the present picker was built with. refresh compares them with the current ones to
    // see whether it needs a new picker.
    ExpeditionRules::SweepBounds bounds_;
    // Belongs to Panel_count and is replaced by makePicker; null until the window is first opened.
    JQNumberList* numList = nullptr;
};

ExpeditionStrafeSetUI::ExpeditionStrafeSetUI(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/expedition_strafe.json") {
    shrinksOnClose = true;
    closeWith({"Button_close", "Panel_close"});
    bind.widget("Button_strafe").onTap = [this] { start(); };
    nameForGuide("SweepStart", bind.widget("Button_strafe"));
    follow({Topic::Expeditions, Topic::Account, Topic::Vip});
}

void ExpeditionStrafeSetUI::opened(const SweepPage& page) {
    dungeon_id = page.expedition;
    // Set before makePicker, which takes the picker's upper limit from bounds_.
    bounds_ = expeditions(player()).getTrustCountInfo(dungeon_id);
    makePicker(page.count ? page.count : bounds_.usual);
}

void ExpeditionStrafeSetUI::makePicker(int chosen) {
    Widget& place = bind("Panel_count");
    // The picker gets its limit when it is made, so new bounds need a new one. The old one goes
    // with the panel's children, and numList must be set again before anything reads it.
    place.removeAllChildren();
    numList = &place.make<JQNumberList>(ui(), bounds_.most, place.size());
    numList->setPosition({place.size().width / 2, place.size().height / 2});
    numList->callBack = [this] { markStale(); };
    numList->setSelectNum(chosen);
}

void ExpeditionStrafeSetUI::refresh() {
    const ExpeditionRow* row = getDungeonCSVConfig(dungeon_id);
    if (!row) return;
    const ExpeditionRules rules = expeditions(player());
    // A late reply may have used up the free sweeps: the button must not go on saying that they are free.
    if (const auto now = rules.getTrustCountInfo(dungeon_id); now != bounds_) {
        // bounds_ goes first because makePicker reads it. The player's choice is kept as far as it
        // still fits: 10 chosen with a new limit of 3 becomes 3, while 2 stays 2.
        bounds_ = now;
        makePicker(std::min(numList->getChooseNum(), now.most));
    }
    const int count = numList->getChooseNum();
    // Five runs at 6 energy each come to 30. Energy is charged in this display even when the sweep
    // is free; the free case hides just the gems.
    const int energy = count * row->need_energy;
    bind.label("Label_name").setText(row->name);
    bind.widget("Label_star_tips").setVisible(rules.getDungeonStar(dungeon_id) < mostExpeditionStars);
    bind.label("Label_free").setText(bounds_.isFree ? "免费次数：" + freeSweepsText(rules) : "");
    bind.button("Button_strafe").setTitle(bounds_.isFree ? "免费扫荡" : "开始扫荡");
    bind.widget("Label_cost_gem").setVisible(!bounds_.isFree);
    showPrice(bind("Label_cost_gem"), {GEM, count * g_DesignConfig.trust_cost_value}, player());
    showPrice(bind("Panel_cost_energy"), "energy", energy, energy <= rules.state.curEnergy);
}

void ExpeditionStrafeSetUI::start() {
    // The checks stop at the first that fails and tell the player why: an earlier sweep still
    // unanswered, no runs chosen, then a refusal by the rules.
    if (player().requests.mustWait(c2s_dungeon_trust{})) return game.tips->showTips(tipText::unanswered);
    const int count = numList->getChooseNum();
    if (count <= 0) return game.tips->showTips("挂机次数为0，不能挂机");
    const CAN_ENTER_DUNGEON answer = expeditions(player()).canTrust(dungeon_id, count);
    if (answer != CAN_ENTER_DUNGEON::CAN_ENTER) return tellRefusal(game, answer);
    const auto showLoot = [this](const s2c_dungeon_trust& reply) { windows.openPage(expedition_strafe_ret_ui, reply); };
    const p_goods money = moneyOf(*getDungeonCSVConfig(dungeon_id), count);
    // The request is sent from the callback, so nothing is swept unless claimGoods goes ahead with
    // the money of all the runs. The callbacks run later and use this window, hence whileAlive
    // around both.
    claimGoods(game, {&money, 1}, whileAlive(life, [this, count, showLoot] {
                   RequireDungeonTrust(player(), dungeon_id, count, TRUST_FOR_GEMS, whileAlive(life, showLoot));
                   leave();
               }));
}

}  // namespace

void registerSweepWindow(WindowRegistry& windows) { windows.add<ExpeditionStrafeSetUI>(expedition_strafe_ui); }
