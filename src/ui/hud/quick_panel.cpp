/*
 * Provides the two quick panels for heroes and equipment, and the totals shown on the buttons that
 * open them. Both panels are the same window fed with different entries, each pairing a button
 * with a function for its count and one for its page. These functions are asked with the current
 * player at each refresh or tap, so no count is stored. The totals use the same counting functions
 * as the entries, which keeps a button and its panel in agreement.
 */
#include "ui/hud/quick_panel.h"

#include <algorithm>
#include <ranges>

#include "engine/widget/button.h"
#include "hero/equipment.h"
#include "hero/hero_growth.h"
#include "player/player.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_registry.h"
#include "ui/hero/pages.h"
#include "ui/hud/pages.h"

namespace {

// These must match the steps listed in HeroMessages, or the total on the button differs from the
// sum of the panel's badges.
constexpr std::array steps{EDT_Evolution, EDT_StarUp, EDT_AptitudeAdd, EDT_AptitudeRnd};

int newHeroes(const Player& player) {
    return static_cast<int>(std::ranges::count_if(std::views::values(player.heroes), &Hero::isNew));
}

// A short list of what can be improved now: each entry has its count, and leads to the page where it is done.
class QuickPanel : public Window {
public:
    struct Entry {
        const char *button, *badge;
        std::function<int(const Player&)> number;
        std::function<Opening(const Player&)> page;
    };

    QuickPanel(const WindowSetup& setup, std::string_view layout, std::vector<Entry> entries)
        : Window(setup, layout), entries_(std::move(entries)) {
        closeWith({"Button_58_0"});
        root().onTap = [this] { leave(); };
        // The handlers keep a reference to their entry, so the loop runs over the member, not over
        // the parameter it was moved from, and entries_ must not change afterwards.
        for (const Entry& entry : entries_)
            bind.button(entry.button).onTap = [this, &entry] {
                leave();
                windows.openPage(entry.page(player()));
            };
        follow({Topic::Heroes, Topic::Equips, Topic::Items, Topic::Account});
    }

private:
    void refresh() override {
        for (const Entry& entry : entries_) showBadge(bind.below(entry.button)(entry.badge), entry.number(player()));
    }

    std::vector<Entry> entries_;
};

// Count and page share one search, so the page opens on the first of the heroes just counted. The
// search runs again at the tap; if no hero is ready by then, the id passed is 0.
QuickPanel::Entry develop(const char* button, const char* badge, EnumHeroDevelopType step) {
    const auto heroes = [step](const Player& player) { return heroesToDevelop(player, step); };
    return {button, badge, [heroes](const Player& player) { return static_cast<int>(heroes(player).size()); },
            [heroes](const Player& player) {
                const auto ready = heroes(player);
                return ui_HeroDevelop.with({.heroId = ready.empty() ? 0 : ready.front()});
            }};
}

// The counting functions take a Village; they fit an entry because a Player converts to one.
QuickPanel::Entry equipment(const char* button, EquipMode mode, int (*number)(const Village&)) {
    return {button, "Image_17", number, [mode](const Player&) { return ui_Equip.with(mode); }};
}

struct HeroMessages : QuickPanel {
    explicit HeroMessages(const WindowSetup& setup)
        : QuickPanel(setup, "res/ui/newui/hero_message.json",
                     {{"Button_14", "Image_17", newHeroes, [](const Player&) { return ui_HeroOperate.with({}); }},
                      develop("Button_18", "Image_20", EDT_Evolution),
                      develop("Button_19", "Image_21", EDT_StarUp),
                      develop("Button_92", "Image_94", EDT_AptitudeAdd),
                      develop("Button_93", "Image_95", EDT_AptitudeRnd)}) {}
};

struct EquipMessages : QuickPanel {
    explicit EquipMessages(const WindowSetup& setup)
        : QuickPanel(setup, "res/ui/newui/equip_message.json",
                     {equipment("Button_1", EquipMode::Evolve, GetEvolvableEquip),
                      equipment("Button_2", EquipMode::Strengthen, GetUpgradableEquip)}) {}
};

}  // namespace

// Counts tasks, not heroes: one who is new and also ready for two steps adds 3.
int newsOfHeroes(const Player& player) {
    int news = newHeroes(player);
    for (const auto step : steps) news += static_cast<int>(heroesToDevelop(player, step).size());
    return news;
}

int newsOfEquipment(const Player& player) { return GetUpgradableEquip(player) + GetEvolvableEquip(player); }

void registerQuickPanels(WindowRegistry& windows) {
    windows.add<HeroMessages>(hero_message_ui);
    windows.add<EquipMessages>(equip_message_ui);
}
