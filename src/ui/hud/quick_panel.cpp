#include "ui/hud/quick_panel.h"

#include <algorithm>
#include <ranges>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "hero/equipment.h"
#include "hero/hero_growth.h"
#include "player/player.h"

namespace {

constexpr std::array steps{EDT_Evolution, EDT_StarUp, EDT_AptitudeAdd, EDT_AptitudeRnd};

int newHeroes(const Player& player) {
    return static_cast<int>(std::ranges::count_if(std::views::values(player.heroes), &Hero::isNew));
}

std::any firstHall(const Player& player) {
    const auto halls = getHeroBuildIdAndHero(player);
    return halls.empty() ? 0 : halls.begin()->first;
}

QuickPanel::Entry develop(const char* button, const char* badge, const char* count, EnumHeroDevelopType step) {
    const auto heroes = [step](const Player& player) { return heroesToDevelop(player, step); };
    return {button,
            badge,
            count,
            [heroes](const Player& player) { return static_cast<int>(heroes(player).size()); },
            "ui_HeroDevelop",
            [heroes](const Player& player) -> std::any {
                const auto ready = heroes(player);
                return ready.empty() ? std::int64_t{} : ready.front();  // 0: the one that was chosen last
            }};
}

QuickPanel::Entry equipment(const char* button, const char* count, int mode, int (*number)(const Village&)) {
    return {button, "Image_17", count, number, "ui_Equip", [mode](const Player&) -> std::any { return mode; }};
}

}  // namespace

int newsOfHeroes(const Player& player) {
    int news = newHeroes(player);
    for (const auto step : steps) news += static_cast<int>(heroesToDevelop(player, step).size());
    return news;
}

int newsOfEquipment(const Player& player) { return GetUpgradableEquip(player) + GetEvolvableEquip(player); }

QuickPanel::QuickPanel(Game& game, WindowHost& host, std::string_view layout, std::vector<Entry> entries)
    : Window(game, host, layout), entries_(std::move(entries)) {
    Button& close = bind("Button_58_0");
    close.onTap = root().onTap = [this] { leave(); };
    for (const Entry& entry : entries_) {
        Button& button = bind(entry.button);
        button.onTap = [this, &entry] {
            leave();
            this->host.openPage(entry.page, entry.parameter(*this->game.MyPlayer));
        };
    }
    follow({Topic::Heroes, Topic::Equips, Topic::Items, Topic::Account});
}

void QuickPanel::refresh() {
    for (const Entry& entry : entries_) {
        const int number = entry.number(*game.MyPlayer);
        const Bind below = bind.below(entry.button);
        Widget& badge = below(entry.badge);
        Label& count = below(entry.count);
        badge.setVisible(number > 0);
        count.setNumber(number);
    }
}

HeroMessages::HeroMessages(Game& game, WindowHost& host)
    : QuickPanel(game, host, "res/ui/newui/hero_message.json",
                 {{"Button_14", "Image_17", "Label_71", newHeroes, "ui_HeroOperate", firstHall},
                  develop("Button_18", "Image_20", "Label_72", EDT_Evolution),
                  develop("Button_19", "Image_21", "Label_73", EDT_StarUp),
                  develop("Button_92", "Image_94", "Label_96", EDT_AptitudeAdd),
                  develop("Button_93", "Image_95", "Label_97", EDT_AptitudeRnd)}) {}

EquipMessages::EquipMessages(Game& game, WindowHost& host)
    : QuickPanel(game, host, "res/ui/newui/equip_message.json",
                 {equipment("Button_1", "Label_68", 1, GetEvolvableEquip),
                  equipment("Button_2", "Label_69", 2, GetUpgradableEquip)}) {}
