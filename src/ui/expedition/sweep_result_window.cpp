/*
 * Presents the reply to a sweep: items are revealed in turn while money and experience count up.
 * Opening fills the window from the reply and keeps a copy of how the heroes stood before. Later
 * changes to the heroes arrive through refresh, which redraws their portraits, while the level-up
 * stamps are worked out from the copies.
 */
#include <fmt/format.h>

#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "hero/hero_store.h"
#include "item/award_cell.h"
#include "player/expedition/expedition_awards.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "sound/sound_manager.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"

namespace {

// The layout's hero panels are numbered from 1 to this; further heroes in a reply aren't shown.
constexpr int heroPanels = 3;

// What a sweep has brought: the items one by one, money and experience counting up.
class ExpeditionStrafeRetUI : public Window {
public:
    explicit ExpeditionStrafeRetUI(const WindowSetup& setup);
    void opened(const s2c_dungeon_trust& reply);
    static std::vector<s2c_dungeon_trust> examples(Game&) {
        return {{}, {3, {.dungeon_id = 101, .exp = 90, .money = {{2, 1680}}, .item = {{10301, 3}, {4012, 1}}}}};
    }

private:
    // A copy, not a pointer, so that the figures from before the sweep outlast any update of the
    // player's data.
    struct ShownHero {
        int panel = 0;
        TrustHeroInfo before;
    };

    void refresh() override;
    // The reveal appends cells and plays sounds over time, and would otherwise go on behind a
    // closed window.
    void closed() override { stopRevealing(awards_); }
    void showAwardItemOneByOne(std::vector<p_goods> items);
    void showAwardMoney(p_id_num money);
    void findHeroes(const std::vector<std::int64_t>& ids);
    void showHeroAward(int exp);

    ListView& awards_ = bind("ScrollView_award");
    std::vector<ShownHero> heroes_;
};

ExpeditionStrafeRetUI::ExpeditionStrafeRetUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/strafe_ret.json") {
    shrinksOnClose = true;
    closeWith({"Button_take_award", "Button_Close"});
    nameForGuide("SweepTakeAward", bind.widget("Button_take_award"));
    follow({Topic::Heroes});
}

void ExpeditionStrafeRetUI::opened(const s2c_dungeon_trust& reply) {
    const p_dungeon_gain& gain = reply.result;
    const ExpeditionRow* row = getDungeonCSVConfig(gain.dungeon_id);
    bind.label("Label_runs").setText(fmt::format("{} × {}", row ? row->name : "扫荡", reply.count));
    bind.widget("Label_tips").setVisible(expeditions(player()).getDungeonStar(gain.dungeon_id) < mostExpeditionStars);
    showAwardItemOneByOne(sweptItemsOf(gain));
    showAwardMoney(moneyIn(gain.money));
    // Has to come before showHeroAward, which reads the heroes_ collected here.
    findHeroes(gain.heros);
    showHeroAward(gain.exp);
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
}

void ExpeditionStrafeRetUI::showAwardItemOneByOne(std::vector<p_goods> items) {
    awards_.clear();
    bind.widget("Label_no_items").setVisible(items.empty());
    // The items are captured by value because the cells are made after this method has returned.
    // Step i appends row i to the cleared list, so i also serves as the row to scroll to.
    const auto reveal = [this, items](std::size_t i) {
        Widget& cell = awards_.append(makeAwardCell(ui()));
        setItemInfo(game, cell, items[i].type_id, items[i].num);
        awards_.scrollToRow(i, 0.15f);
        stampIn(cell);
        game.sounds->PlayEffect_UI(EnumSoundEffectUI::btnClick);
    };
    revealOneByOne(awards_, {.count = items.size(), .reveal = reveal});
}

void ExpeditionStrafeRetUI::showAwardMoney(p_id_num money) {
    bind.image("Image_money").setPicture(getResourceIcon(money.id));
    Label& label = bind("Label_money_value");
    countUp(label, money.num, [&label](int value) { label.setNumber(value); });
}

void ExpeditionStrafeRetUI::findHeroes(const std::vector<std::int64_t>& ids) {
    heroes_.clear();
    for (int panel = 1; panel <= heroPanels; ++panel) {
        // A panel belongs to a place in the reply. If the first of two ids has no stored info,
        // panel 1 is hidden and the second hero still uses panel 2, which is why ShownHero keeps
        // the panel's number.
        const TrustHeroInfo* before =
            panel <= std::ssize(ids) ? getTrustHeroInfo(player(), ids[static_cast<std::size_t>(panel - 1)]) : nullptr;
        bind.widget(numbered("Panel_hero_", panel)).setVisible(before);
        // Hides the stamp left by an earlier sweep; markRises brings it back where it is due.
        bind.widget(numbered("Image_hero_levelup_", panel)).setVisible(false);
        if (before) heroes_.push_back({panel, *before});
    }
    bind.widget("Label_no_heroes").setVisible(heroes_.empty());
}

void ExpeditionStrafeRetUI::showHeroAward(int exp) {
    const auto show = [this](int value) {
        for (const ShownHero& hero : heroes_)
            bind.label(numbered("Label_exp_", hero.panel)).setText(fmt::format("Exp: +{}", value));
    };
    const auto markRises = [this, exp] {
        // A hero with 40 of 100 experience lacks 60, so a gain of 60 or more stamps the panel and
        // 59 doesn't. The test needs the figures from before the sweep, as current ones may
        // already include the gain.
        for (const auto& [panel, before] : heroes_)
            if (before.nextExp - before.curExp <= exp) stampIn(bind.widget(numbered("Image_hero_levelup_", panel)));
    };
    countUp(bind.widget("Panel_heroes"), exp, show, markRises);
}

// The heroes' new levels come with a message of their own.
void ExpeditionStrafeRetUI::refresh() {
    for (const auto& [panel, before] : heroes_) {
        // A hero the player no longer has is drawn from the copy, with nothing but the type.
        const Hero* hero = GetHeroData(player(), before.id);
        showHero(bind(numbered("Button_Hero_", panel)), hero ? heroLook(*hero) : HeroLook{.type = before.type_id});
    }
}

}  // namespace

void registerSweepResultWindow(WindowRegistry& windows) {
    windows.add<ExpeditionStrafeRetUI>(expedition_strafe_ret_ui);
}
