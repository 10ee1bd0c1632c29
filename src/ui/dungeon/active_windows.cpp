/*
 * Two windows show the town's activities: the first lists the rows of the activity table, the
 * second the dungeons of one type from the player's activeDungeonList. The first requests that
 * list as it opens, and the second filters whatever the player holds at each refresh. The dungeon
 * type travels from a page's parameter through the opening arguments into dungeonType_, which
 * picks both the title and the rows. A tap on a dungeon checks again that it is open, then goes to
 * the shared launch way or, for a world boss, sends a request whose acceptance opens the boss's
 * window.
 */
#include <algorithm>
#include <cstdlib>

#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "net/requests.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/dungeon_ways.h"
#include "ui/dungeon/pages.h"
#include "ui/expedition/expedition_looks.h"
#include "ui/reward/pages.h"

namespace {

enum ActiveFunc { OpensSignIn = 1, OpensDungeons };  // `func` of a page

// Pages with another `func` give 0 without their parameters being read. Text that isn't a number
// also gives 0, as atoi reports no error.
int dungeonTypeOf(const ActivePageRow& page) {
    return page.func == OpensDungeons ? std::atoi(page.param[0].c_str()) : 0;
}

// The town's activities, each with the way to its window.
class ActiveMainUI : public Window {
public:
    explicit ActiveMainUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/hd.json") {
        shrinksOnClose = true;
        closeWith({"Button_close"});
    }
    void opened() { RequireActiveDungeonList(player()); }

private:
    void refresh() override;
    void setInfo(const ActivePageRow& page, Widget& row);

    ListView& list_ = bind("ScrollView_active");
};

void ActiveMainUI::refresh() {
    // Sorts a copy, so the shared table keeps its own order.
    std::vector<ActivePageRow> pages(g_CSVConfig.activePage.begin(), g_CSVConfig.activePage.end());
    std::ranges::sort(pages, {}, &ActivePageRow::id);
    list_.show(std::move(pages), &ActivePageRow::id, [this](const auto& page, Widget& row) { setInfo(page, row); });
}

void ActiveMainUI::setInfo(const ActivePageRow& page, Widget& row) {
    inner::setPicture(row, "Image_logo", page.logo);
    inner::setPicture(row, "Image_title", page.image);
    // The handler keeps a copy of the row, so a later tap doesn't depend on the vector that
    // refresh() built and gave away.
    inner::named(row, "Button_goto")->onTap = [this, page] {
        if (page.func == OpensSignIn) windows.openPage(active_sign_ui);
        if (page.func == OpensDungeons) windows.openPage(active_dungeon_ui, {dungeonTypeOf(page)});
    };
}

// The timed dungeons of one type, also those that aren't open now.
class ActiveDungeonUI : public Window {
public:
    explicit ActiveDungeonUI(const WindowSetup& setup);
    void opened(const ActiveDungeonsPage& page) { dungeonType_ = page.dungeonType; }
    static std::vector<ActiveDungeonsPage> examples(Game&) { return {{DungeonType::Active}, {DungeonType::WorldBoss}}; }

private:
    void refresh() override;
    void setInfo(const DungeonRow& dungeon, Widget& row);
    std::string stateOf(int dungeonId) const;
    void start(const DungeonRow& dungeon);
    void RequireDungeonWorldBoss(int dungeonId);

    int dungeonType_ = 0;
    ListView& list_ = bind("ScrollView_active");
};

ActiveDungeonUI::ActiveDungeonUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/hd_dungeon.json") {
    shrinksOnClose = true;
    // Closing leaves the activities altogether, so the main window is closed by its key as well.
    // Button_back instead puts the main window in this one's place.
    bind.widget("Button_close").onTap = [this] {
        windows.closePage(active_main_ui.key);
        leave();
    };
    bind.widget("Button_back").onTap = [this] { windows.replaceTop(active_main_ui); };
    follow({Topic::Cards, Topic::Expeditions});
    followSeconds();
}

void ActiveDungeonUI::refresh() {
    // The title is the name of the activity that leads to this type. If several rows match, the
    // last one stays; if none does, the label keeps its text.
    for (const ActivePageRow& page : g_CSVConfig.activePage)
        if (dungeonTypeOf(page) == dungeonType_) bind.label("Label_title").setText(page.name);
    std::vector<const DungeonRow*> dungeons;
    // A listed id is skipped when the client's table has no row for it or when its type is another
    // one. The vector holds pointers into that table, not copies.
    for (const p_open_dungeon& listed : player().of<CardDungeons>().activeDungeonList)
        if (const DungeonRow* row = g_CSVHashConfig.dungeon.find(listed.id); row && row->type == dungeonType_)
            dungeons.push_back(row);
    std::ranges::sort(dungeons, {}, &DungeonRow::id);
    bind.widget("Panel_empty").setVisible(dungeons.empty());
    list_.show(std::move(dungeons), &DungeonRow::id,
               [this](const DungeonRow* each, Widget& row) { setInfo(*each, row); });
}

// Either look-up may find nothing: without a looks row the picture is "calendar", without an
// expedition row the story is empty. The tap handler keeps a reference to the table's row, so the
// row has to outlive the list's cells.
void ActiveDungeonUI::setInfo(const DungeonRow& dungeon, Widget& row) {
    const ActiveDungeonRow* looks = g_CSVHashConfig.activeDungeon.find(dungeon.id);
    const ExpeditionRow* entry = getDungeonCSVConfig(dungeon.id);
    inner::setPicture(row, "Image_logo", looks ? looks->image : "calendar");
    inner::setText(row, "Label_desc", dungeon.name);
    inner::setText(row, "Label_story", entry ? entry->battle_tip : "");
    inner::setText(row, "Label_state", stateOf(dungeon.id));
    Widget& button = *inner::named(row, "Button_goto");
    button.setGray(!isDungeonOpen(player(), dungeon.id) || !expeditions(player()).isDungeonUnlock(dungeon.id));
    button.onTap = [this, &dungeon] { start(dungeon); };
}

// Being closed comes before being locked: a dungeon that is both reads as not open, and
// whyLocked() is asked only about an open one.
std::string ActiveDungeonUI::stateOf(int dungeonId) const {
    const ExpeditionRow* row = getDungeonCSVConfig(dungeonId);
    if (!row || !isDungeonOpen(player(), dungeonId)) return "活动未开启";
    const ExpeditionRules rules = expeditions(player());
    return rules.isDungeonUnlock(dungeonId) ? entriesLeftText(rules, *row) : whyLocked(rules, *row);
}

// The row may have been drawn while the dungeon was still open, so this asks again at the tap.
// World bosses branch off before the launch window, as they have a window of their own.
void ActiveDungeonUI::start(const DungeonRow& dungeon) {
    if (!isDungeonOpen(player(), dungeon.id)) return game.tips->showTips("活动未开启");
    if (dungeon.type == DungeonType::WorldBoss) return RequireDungeonWorldBoss(dungeon.id);
    if (isActiveDungeon(dungeon.id)) handleEnterDungeonTouchEvent(game, dungeon.id);
}

void ActiveDungeonUI::RequireDungeonWorldBoss(int dungeonId) {
    player()
        .requests.request(c2s_dungeon_world_boss{.dungeon_id = dungeonId, .page = 1})
        .holds(busy())
        .accepted(life, [this] {
            // The player may have closed this window while the request was under way; the boss's
            // window then stays shut instead of appearing over something else.
            if (isOpen()) windows.openPage(world_boss_launch_ui);
        });
}

}  // namespace

void registerActiveWindows(WindowRegistry& windows) {
    windows.add<ActiveMainUI>(active_main_ui);
    windows.add<ActiveDungeonUI>(active_dungeon_ui);
}
