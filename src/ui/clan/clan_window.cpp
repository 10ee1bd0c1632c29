/*
 * Shows a menu of up to four tabs and leaves the pages themselves to a `ClanFrame`. `opened`
 * stores the menu, labels the buttons and chooses the selected tab; a tap arrives through
 * `tabs_.onChoose` at the same `choose`, which starts the frame with that tab's view. The frame
 * answers through `onChange`, where the Back button is shown or hidden. Buttons and `menu_` share
 * one index, so the menu has to be set before a tab is chosen.
 */
#include <array>
#include <vector>

#include "common/constants_texts.h"
#include "common/text_ids.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "guild/clan_rules.h"
#include "player/player.h"
#include "ui/clan/clan_frame.h"
#include "ui/clan/pages.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/window_registry.h"

namespace {

// The titles of the tabs, in the order of `TblMenuItem`.
constexpr std::array TblMenuItemTitle{"加入联盟",         "创建联盟", "我的联盟", "搜索联盟", "查看联盟",
                                      "联盟对战统计数据", "战争事件", "我的联盟", "敌军联盟", "我的简介",
                                      "玩家简介",         "我的联赛", "联盟排名", "世界排名"};

// The tabs and the Back button around the pages of clans, profiles, wars and ranks.
class VynClanUiMainFramework : public Window {
public:
    explicit VynClanUiMainFramework(const WindowSetup& setup);
    void opened(const ClanMenu& menu);
    static std::vector<ClanMenu> examples(Game& game);
    bool back() override;

private:
    void refresh() override { frame_.resume(); }
    void closed() override { frame_.suspend(); }
    void SetMenu(const std::vector<ClanTab>& menu);
    void choose(std::size_t tab);
    void pageChanged();
    void tappedBeside();

    // The button at an index belongs to the entry of `menu_` at that index; a fifth tab would have
    // no button.
    TabGroup tabs_{{{bind("btn_menu_1")}, {bind("btn_menu_2")}, {bind("btn_menu_3")}, {bind("btn_menu_4")}}};
    Button& back_ = bind("btn_back");
    ClanFrame frame_;
    std::vector<ClanTab> menu_;
};

VynClanUiMainFramework::VynClanUiMainFramework(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/rf_guild_main_framework.json"), frame_(setup, bind("Panel_Template")) {
    closeWith({"btn_close"});
    bind.widget("Panel_close").onTap = [this] { tappedBeside(); };
    back_.onTap = [this] { frame_.BackPage(); };
    tabs_.onChoose = [this](std::size_t tab) { choose(tab); };
    frame_.onChange = [this] { pageChanged(); };
    bind.label("Label_Castle").setText(jq_tipsTest(tipText::castleInRuins));
}

void VynClanUiMainFramework::opened(const ClanMenu& menu) {
    SetMenu(menu.tabs);
    // Beside the only tab of a newcomer, why there are no others.
    const bool mayJoin = player().clanData || hasRebuiltCastle(player());
    // Mirrors the condition in `ownProfilePages` that adds the search tab: whoever changes one
    // must change the other, or the label no longer fits the tabs.
    bind.label("Label_Castle").setVisible(menu.selected == itemMyRoleInfo && !mayJoin);
    // Searched by item, because its place varies: `itemSearchClan` is at index 1 for a player
    // without a clan and at index 2 in `joinedClanPages`.
    for (std::size_t tab = 0; tab < menu_.size(); ++tab)
        if (menu_[tab].item == menu.selected) return choose(tab);
}

// The menus of the HUD, then every page on its own.
std::vector<ClanMenu> VynClanUiMainFramework::examples(Game& game) {
    std::vector<ClanMenu> menus;
    for (const Opening& opening : {ownProfilePages(*game.MyPlayer), ownClanPages(*game.MyPlayer), leaguePages()})
        menus.push_back(std::any_cast<ClanMenu>(opening.parameter));
    const ClanPages pages = allClanPages();
    // Each example becomes a menu with one tab. The item serves only to match `selected`, so that
    // `opened` finds the tab; the title may not suit the page.
    for (const auto& [tag, recipe] : pages.recipes())
        for (const ClanView& view : recipe.examples(game)) menus.push_back({{{itemLookClan, view}}, itemLookClan});
    return menus;
}

bool VynClanUiMainFramework::back() {
    ClanPage* page = frame_.currentPage();
    // The page is asked first, and the frame steps back only if there is no page or it declines.
    // The window itself reports the press as handled in either case.
    if (!page || !page->back()) frame_.BackPage();
    return true;
}

void VynClanUiMainFramework::SetMenu(const std::vector<ClanTab>& menu) {
    menu_ = menu;
    // Runs over the buttons, not the tabs, so that those left over from a longer menu are hidden.
    for (std::size_t tab = 0; tab < tabs_.size(); ++tab) {
        Button& button = tabs_.button(tab);
        button.setVisible(tab < menu_.size());
        // Items count from 1 and titles from 0: `itemSearchClan` is 4, and 4 - 1 = 3 is the fourth
        // title. An item added to the enum needs its title at the same place, or `at` throws or
        // later titles shift.
        if (button.visible()) button.setTitle(TblMenuItemTitle.at(menu_[tab].item - itemJoinClan));
    }
}

void VynClanUiMainFramework::choose(std::size_t tab) {
    tabs_.choose(tab);
    // `tab` must be below `menu_.size()`: the loop in `opened` sees to that, and `SetMenu` hides
    // the buttons beyond it.
    frame_.startWith(menu_[tab].view);
}

void VynClanUiMainFramework::pageChanged() { back_.setVisible(frame_.canGoBack()); }

// A picker is a small step aside: leaving it must not throw away the form that it was opened from.
void VynClanUiMainFramework::tappedBeside() {
    const std::string_view tag = frame_.currentTag();
    if (tag == pageFlag.tag || tag == pageLocation.tag) return frame_.BackPage();
    leave();
}

}  // namespace

void registerClanFramework(WindowRegistry& windows) { windows.add<VynClanUiMainFramework>(ui_Framework); }
