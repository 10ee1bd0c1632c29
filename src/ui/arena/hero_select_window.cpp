/*
 * Lets the player pick heroes by tapping cards and hands their ids to a callback. The opened
 * method stores a copy of the choice with its preselected ids, limit and callback; taps edit that
 * copy, and each refresh redraws cards and count from it. The callback is called from confirm
 * alone.
 */
#include <fmt/format.h>

#include <algorithm>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "hero/hero_attributes.h"
#include "player/player.h"
#include "ui/arena/pages.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"

namespace {

// Picks heroes for a team. They stand in the order in which they were tapped.
class HeroSelectWindow : public Window {
public:
    explicit HeroSelectWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/hero_select.json") {
        closeWith({"Button_Close"});
        bind.widget("Button_Done").onTap = [this] { confirm(); };
        follow({Topic::Heroes});
    }
    void opened(const HeroChoice& choice) { choice_ = choice; }
    static std::vector<HeroChoice> examples(Game&) { return {{}}; }

private:
    void refresh() override;
    void fill(const Hero& hero, Widget& card);
    void toggle(std::int64_t hero);
    void confirm();

    HeroChoice choice_;
    ListView& list_ = bind("ListView_Heroes");
};

void HeroSelectWindow::refresh() {
    std::vector<Hero> heroes;
    for (const auto& [id, hero] : player().heroes) heroes.push_back(hero);
    // The power is negated to put the strongest first, and equal powers are ordered by id so that
    // cards do not change places between refreshes. Heroes 4 and 2 with 900 each and hero 1 with
    // 700 give 2, 4, 1.
    std::ranges::sort(heroes, {}, [this](const Hero& hero) {
        return std::pair(-GetHeroFightPowerData(player().equips, hero), hero.id);
    });
    list_.show(std::move(heroes), &Hero::id, [this](const Hero& hero, Widget& card) { fill(hero, card); });
    bind.label("Label_Count").setText(fmt::format("已选 {}/{}", choice_.selected.size(), choice_.most));
}

void HeroSelectWindow::fill(const Hero& hero, Widget& card) {
    const HeroRow* row = g_CSVHashConfig.hero.find(hero.type_id);
    const auto place = std::ranges::find(choice_.selected, hero.id);
    const bool isChosen = place != choice_.selected.end();
    showHero(*inner::named(card, "Panel_Head"), heroLook(hero));
    inner::setText(card, "Label_Name", row ? row->name : "");
    inner::setText(card, "Label_Power", fmt::format("战力 {}", GetHeroFightPowerData(player().equips, hero)));
    // The index counts from 0, so the hero tapped third shows 3. When an earlier one is taken out,
    // those behind move up by one at the next refresh.
    inner::setPlate(card, "Panel_Place", isChosen ? std::to_string(place - choice_.selected.begin() + 1) : "");
    dynamic_cast<Button&>(card).setSelected(isChosen);
    // The id is copied into the callback, which runs long after the hero reference of this call.
    card.onTap = [this, id = hero.id] { toggle(id); };
}

void HeroSelectWindow::toggle(std::int64_t hero) {
    // Comes first so that every way out below leads to a redraw.
    markStale();
    // A second tap takes the hero out. This precedes the limit, so a full team can still be
    // reduced.
    if (std::erase(choice_.selected, hero) > 0) return;
    if (std::ssize(choice_.selected) >= choice_.most)
        return game.tips->showTips(fmt::format("最多选择{}位英雄", choice_.most));
    choice_.selected.push_back(hero);
}

void HeroSelectWindow::confirm() {
    // Copied because choice_ belongs to the window and must not be needed once leave has closed
    // it.
    const HeroChoice choice = choice_;
    leave();
    if (choice.chosen) choice.chosen(choice.selected);
}

}  // namespace

void registerHeroSelectWindow(WindowRegistry& windows) { windows.add<HeroSelectWindow>(hero_select_ui); }
