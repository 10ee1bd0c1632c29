/*
 * Two windows around a battle share the same formation part: one prepares the launch of a dungeon,
 * the other rearranges the cards before the next wave. The launch window requests the lent cards
 * as it opens and redraws when the cards, heroes or expeditions change. Placing a lent card goes
 * through the player's formation, so the list finds its mark by asking that formation for the
 * lender. The launch itself is left to the shared dungeon ways, and the window closes only if they
 * succeed.
 */
#include <fmt/format.h>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/dungeon_formation.h"
#include "ui/dungeon/dungeon_ways.h"
#include "ui/dungeon/pages.h"

namespace {

std::string skillNameOf(int heroType) {
    const HeroRow* hero = g_CSVHashConfig.hero.find(heroType);
    // The skill table's key is the skill's number times 100 plus 1: a skill2 of 305 is looked up
    // as 30501. An unknown hero or skill gives an empty name.
    const auto* skill = hero ? g_CSVHashConfig.skill.find(hero->skill2 * 100 + 1) : nullptr;
    return skill ? skill->name : "";
}

// The last window before a card dungeon: the formation, and the cards that others lend.
class DungeonLaunchUI : public Window {
public:
    explicit DungeonLaunchUI(const WindowSetup& setup);
    void opened(const DungeonPage& page);
    static std::vector<DungeonPage> examples(Game&) { return {{101}}; }

private:
    void refresh() override;
    void setInfo(const p_friend_card& card, Widget& row);
    void borrow(std::int64_t roleId);
    void handleLaunchButtonTouchEvent();

    int dungeonId = 0;
    DungeonFormationUI formation_{bind.widget("Panel_Formation"), player()};
    ListView& friends_ = bind("ScrollView_FriendList");
};

DungeonLaunchUI::DungeonLaunchUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/launch.json") {
    closeWith({"BTN_Close"});
    bind.widget("Button_Heroes").onTap = [this] { formation_.chooseHeroes(windows); };
    bind.widget("Button_Launch").onTap = [this] { handleLaunchButtonTouchEvent(); };
    nameForGuide("FBLaunch", bind.widget("Button_Launch"));
    follow({Topic::Cards, Topic::Heroes, Topic::Expeditions});
}

void DungeonLaunchUI::opened(const DungeonPage& page) {
    dungeonId = page.dungeonId;
    RequireDungeonCardPull(player());
}

void DungeonLaunchUI::refresh() {
    formation_.refresh();
    const auto& cards = player().of<CardDungeons>().friendList;
    friends_.show(cards, &p_friend_card::role_id, [this](const auto& card, Widget& row) { setInfo(card, row); });
    bind.widget("Panel_NoCards").setVisible(cards.empty());
    const ExpeditionRow* row = getDungeonCSVConfig(dungeonId);
    // The formation and the lent cards don't depend on the dungeon and are already drawn; without
    // a row only the title, story and price keep their old content.
    if (!row) return;
    bind.label("lable_WindowTitle").setText(row->name);
    bind.label("Label_Story").setText(row->battle_tip);
    showPrice(bind("Button_Launch"), "energy", row->need_energy,
              row->need_energy <= player().of<DungeonMgr>().curEnergy);
}

void DungeonLaunchUI::setInfo(const p_friend_card& card, Widget& row) {
    // At most one row is marked, provided role ids are unique, as the formation names a single
    // lender.
    const bool isPlaced = card.role_id == player().of<CardDungeons>().formationPosList.lender();
    showHero(*inner::named(row, "Panel_Card"), lentCardLook(card));
    inner::setText(row, "Label_PlayerName", card.role_name);
    inner::setText(row, "Label_Friendship", card.role_type == LENT_BY_STRANGER ? "陌生人" : "好友");
    inner::setText(row, "Label_Level", fmt::format("等级：{}", card.card_level));
    inner::setText(row, "Label_SkillName", skillNameOf(card.type_id));
    inner::show(row, "Image_Placed", isPlaced);
    // The list's rows must be Buttons in the layout; a cast to a reference throws std::bad_cast
    // for any other widget.
    dynamic_cast<Button&>(row).setSelected(isPlaced);
    // Copies the id alone, because the card belongs to friendList, which may change before the
    // tap.
    row.onTap = [this, id = card.role_id] { borrow(id); };
}

void DungeonLaunchUI::borrow(std::int64_t roleId) {
    if (!setFormationFriendPos(player(), roleId)) game.tips->showTips("阵容已满，请先空出一个位置");
}

void DungeonLaunchUI::handleLaunchButtonTouchEvent() {
    // Both calls tell the player why they refuse, so nothing is added here. The window stays open
    // after a refusal, which lets the player mend the formation and try again.
    if (mayEnterDungeon(game, dungeonId) && launchNewDungeon(game, dungeonId)) leave();
}

// Rearranges the cards between two waves.
class DungeonFormationChangeUI : public Window {
public:
    explicit DungeonFormationChangeUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/formation_change.json") {
        closeWith({"BTN_Close"});
        // Only this button starts the next wave; BTN_Close just closes the window. Changes made by
        // dragging are already in the player's formation by then, so nothing has to be handed
        // over.
        bind.widget("Button_Launch").onTap = [this] {
            launchNextWave(player());
            leave();
        };
        follow({Topic::Cards, Topic::Heroes});
    }
    // The page is ignored, as the formation belongs to the player and is the same for every
    // dungeon.
    void opened(const DungeonPage&) {}
    static std::vector<DungeonPage> examples(Game&) { return {{101}}; }

private:
    void refresh() override { formation_.refresh(); }

    DungeonFormationUI formation_{bind.widget("Panel_Formation"), player()};
};

}  // namespace

void registerDungeonLaunchWindows(WindowRegistry& windows) {
    windows.add<DungeonLaunchUI>(dungeon_launch_ui);
    windows.add<DungeonFormationChangeUI>(dungeon_formation_change_ui);
}
