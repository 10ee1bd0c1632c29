#include <fmt/format.h>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "game_manager.h"
#include "item/award_cell.h"
#include "player/expedition/expedition_awards.h"
#include "player/expedition/expeditions.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/energy_offer.h"
#include "ui/expedition/expedition_looks.h"
#include "ui/expedition/pages.h"

namespace {

// One expedition before it is fought or swept: what waits there, and what it drops.
class ExpeditionLaunchUI : public Window {
public:
    explicit ExpeditionLaunchUI(const WindowSetup& setup);
    void opened(const ExpeditionPage& page);
    static std::vector<ExpeditionPage> examples(Game&) { return {{101}, {104}, {1604}}; }

    // Closed by the player it is gone at once. It shrinks away only into a fight or a sweep.
    bool back() override {
        root().setVisible(false);
        leave();
        return true;
    }

private:
    void refresh() override;
    void showPlace(const ExpeditionRules& rules);
    void showAwards(ListView& list, std::vector<p_goods> awards);
    bool mayEnter(std::string_view verb);
    void attack();
    void sweep();

    const ExpeditionRow* row_ = nullptr;
};

ExpeditionLaunchUI::ExpeditionLaunchUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/expedition.json") {
    shrinksOnClose = true;
    for (const char* name : {"Button_close", "Panel_close"}) bind.widget(name).onTap = [this] { back(); };
    bind.widget("Button_expedition").onTap = [this] { attack(); };
    bind.widget("Button_strafe").onTap = [this] { sweep(); };
    nameForGuide("ExpeditionAttack", bind.widget("Button_expedition"));
    nameForGuide("ExpeditionSweep", bind.widget("Button_strafe"));
    follow({Topic::Expeditions});
}

void ExpeditionLaunchUI::opened(const ExpeditionPage& page) {
    row_ = getDungeonCSVConfig(page.expedition);
    if (!row_) return leave();
    const ExpeditionRules rules = expeditions(player());
    const bool isFirstPass =
        rules.getCurCanEnterDungeonId(row_->type).id == row_->id && !rules.isDungeonPassed(row_->id);
    bind.label("Label_name").setText(row_->name);
    bind.label("Label_desc").setText(row_->battle_tip);
    bind.label("Label_FP_Title").setText(isFirstPass ? "首通奖励" : "较低概率掉落");
    bind.widget("Label_first_pass_desc").setVisible(isFirstPass);
    showAwards(bind("ScrollView_produce"), mainDropsOf(*row_));
    showAwards(bind("ScrollView_first_pass"), isFirstPass ? firstPassAwardOf(*row_) : rareDropsOf(*row_));
    showPlace(rules);
}

// Shows the hero who waits at the expedition, or else its village.
void ExpeditionLaunchUI::showPlace(const ExpeditionRules& rules) {
    const HeroRow* captive = rules.isDungeonPassed(row_->id) ? nullptr : heroWonAt(row_->id);
    const std::string joins = captive ? fmt::format("拿下这里，{}就会加入。", captive->name) : "";
    bind.label("Label_Heros").setText(row_->battle_tip2 + joins);
    bind.image("Image_land").setPicture(fmt::format("res/ui/painted/backdrop_{}.jpg", chapterOf(*row_)));
    bind.image("Image_hero").setPicture(captive ? captive->image : "");
    bind.image("Image_village").setPicture(captive ? "" : largePictureOf(*row_));
}

void ExpeditionLaunchUI::showAwards(ListView& list, std::vector<p_goods> awards) {
    list.show(std::move(awards), &p_goods::type_id,
              [this](const p_goods& award, Widget& cell) { setItemInfo(game, cell, award.type_id, award.num); });
    list.scrollTo(0);
}

void ExpeditionLaunchUI::refresh() {
    if (!row_) return;
    const ExpeditionRules rules = expeditions(player());
    showStars(bind("Panel_stars"), rules.getDungeonStar(row_->id));
    bind.label("Label_entries").setText(entriesLeftText(rules, *row_));
    showPrice(bind("Button_expedition"), "energy", row_->need_energy, rules.state.curEnergy >= row_->need_energy);
    bind.widget("Button_strafe").setGray(!rules.isDungeonPassed(row_->id));
}

bool ExpeditionLaunchUI::mayEnter(std::string_view verb) {
    const CAN_ENTER_DUNGEON answer = expeditions(player()).canEnterDungeon(row_->id, 1);
    if (answer == CAN_ENTER_DUNGEON::ENERGY_NOT_ENOUGH) buyEnergyMessageBox(game);
    if (answer == CAN_ENTER_DUNGEON::COUNT_LIMIT)
        game.dialogs->showPopup(
            {.title = row_->name,
             .text = fmt::format("每日最多可{0}{1}次，本日{0}副本次数已用完", verb, row_->max_count),
             .picture = smallPictureOf(*row_)});
    return answer == CAN_ENTER_DUNGEON::CAN_ENTER;
}

void ExpeditionLaunchUI::attack() {
    if (!row_ || !mayEnter("进入")) return;
    game.Manager->entries.sendQORFBBattle(row_->id);
    leave();
}

void ExpeditionLaunchUI::sweep() {
    if (!row_) return;
    if (!expeditions(player()).isDungeonPassed(row_->id)) return game.tips->showTips("未通关");
    if (!mayEnter("通关")) return;
    windows.openPage(expedition_strafe_ui, {.expedition = row_->id});
    leave();
}

}  // namespace

void registerLaunchWindow(WindowRegistry& windows) { windows.add<ExpeditionLaunchUI>(expedition_launch_ui); }
