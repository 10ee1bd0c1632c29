/*
 * Shows a page of card dungeons as checkpoints on a map, with a road between them and a panel for
 * entering the chosen one. The type, the page and the selected id are the window's whole state:
 * the handlers change them and mark the window stale, and refresh() draws everything from them.
 * refresh() also stores the page's entries in checkpoints_, which the checkpoint buttons later
 * look up by their index. Entering and sweeping first hide the panel and then pass the chosen id
 * on to other windows.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "config/design_config.h"
#include "core/log.h"
#include "engine/figure/figure.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "magic/effect.h"
#include "player/card/card_dungeon_rules.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/dungeon_ways.h"
#include "ui/dungeon/pages.h"
#include "ui/expedition/energy_offer.h"
#include "ui/expedition/expedition_looks.h"

namespace {

constexpr int checkpointButtons = 9, mapPictures = 4;

// A row's place is on the expeditions' map, where the pages lie side by side.
Vec2 placeOf(const ExpeditionRow& dungeon) {
    // The remainder drops the whole pages to the left: with pages w wide, an x of 2w + 100 becomes
    // 100 on its own page. The y needs no change.
    return {std::fmod(static_cast<float>(dungeon.map_pos[0]), chapterWidth), static_cast<float>(dungeon.map_pos[1])};
}

// The newest look wins over the unlocked one, so the order of the tests matters for a dungeon that
// is both.
const char* pictureOf(bool isBoss, bool isUnlocked, bool isNewest) {
    const auto& looks = g_DesignConfig;
    if (isNewest) return isBoss ? looks.img_newest_dungeon_boss_btn : looks.img_newest_dungeon_btn;
    if (isUnlocked) return isBoss ? looks.img_unlock_dungeon_boss_btn : looks.img_unlock_dungeon_btn;
    return isBoss ? looks.img_lock_dungeon_boss_btn : looks.img_lock_dungeon_btn;
}

// The card dungeons, a page at a time.
class DungeonViewUI : public Window {
public:
    explicit DungeonViewUI(const WindowSetup& setup);
    void opened();

private:
    void refresh() override;
    bool back() override;
    void showPage(const DungeonPageRow& page);
    void showCheckpoint(int index, bool isNewest);
    void showRoad();
    void showEnterPanel();
    void turnTo(int page);
    void select(int dungeonId);
    void handleCheckpointTouchEvent(int index);
    void sweep();

    int dungeonType = DungeonType::Normal, dungeonPage = 1;
    int selectDungeonId = 0;  // 0: the enter panel is hidden
    bool isFirstOpening_ = true;
    std::vector<ExpeditionRules::MapEntry> checkpoints_;
    TabGroup tabs_{{{bind("Button_normal")}, {bind("Button_elite")}}};
    // A single effect for the whole map; showCheckpoint() moves it to the newest checkpoint.
    std::shared_ptr<Figure> marker_;
};

DungeonViewUI::DungeonViewUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/dungeon.json") {
    closeWith({"Button_close"});
    for (int index = 1; index <= checkpointButtons; ++index)
        bind.widget(numbered("Button_checkpoint_", index)).onTap = [=, this] { handleCheckpointTouchEvent(index); };
    bind.widget("Image_BG").onTap = [this] { select(0); };
    bind.widget("Button_enter").onTap = [this] {
        // The id is copied first, because select(0) clears selectDungeonId and the launch would
        // otherwise be asked for dungeon 0.
        const int chosen = selectDungeonId;
        select(0);
        handleEnterDungeonTouchEvent(game, chosen);
    };
    bind.widget("Button_trust").onTap = [this] { sweep(); };
    bind.widget("Button_add_energy").onTap = [this] { buyEnergyMessageBox(game); };
    bind.widget("Button_pageup").onTap = [this] { turnTo(getLastUnlockDungeonPage(dungeonPage)); };
    bind.widget("Button_pagedown").onTap = [this] {
        // Getting the same page back means that no further page is unlocked. The tip appears only
        // if a next page exists: on page 3 with a locked page 4 it is shown, on the last page
        // nothing is said.
        const int next = getNextUnlockDungeonPage(expeditions(player()), dungeonType, dungeonPage);
        if (next == dungeonPage && expeditionPageOf(dungeonType, next + 1)) game.tips->showTips("下一章还未解锁");
        turnTo(next);
    };
    // The tab numbers follow the order of the buttons in tabs_, so 0 is the normal dungeons. The
    // other type starts at its first page, as the old page number may not be unlocked there.
    tabs_.onChoose = [this](std::size_t tab) {
        dungeonType = tab == 0 ? DungeonType::Normal : DungeonType::Elite;
        turnTo(1);
    };
    MapArt art{game.host.files, game.host.pictures, game.host.ui, game.host.figures};
    marker_ = addEffect(art, "res/effect/dungeon/fbdt_icon",
                        {.parent = bind.widget("Panel_checkpoints"), .at = {}, .depth = -1, .scale = 1.4f});
    nameForGuide("ButtonEnter", bind.widget("Button_enter"));
    nameForGuide("checkpoint_1", bind.widget("Button_checkpoint_1"));
    follow({Topic::Expeditions, Topic::Vip});
}

// Only the first opening jumps to the page of the dungeon that the player can enter now. Later
// openings keep the type and page that were last shown, but never the selection.
void DungeonViewUI::opened() {
    selectDungeonId = 0;
    if (std::exchange(isFirstOpening_, false))
        dungeonPage = expeditions(player()).getCurCanEnterDungeonId(dungeonType).page;
    nameForGuide("CloseFBLaunch", bind.widget("Button_close"));  // the expeditions' map has the same key node
}

// The answer is taken before select(0) clears the id. It is true if there was a panel to hide.
bool DungeonViewUI::back() {
    const bool hadPanel = selectDungeonId != 0;
    select(0);
    return hadPanel;
}

// The selected checkpoint belongs to the page being left, so the panel is hidden with it.
void DungeonViewUI::turnTo(int page) {
    dungeonPage = page;
    select(0);
}

// Selecting draws nothing itself; the panel appears, moves or vanishes in the next refresh().
void DungeonViewUI::select(int dungeonId) {
    selectDungeonId = dungeonId;
    markStale();
}

void DungeonViewUI::handleCheckpointTouchEvent(int index) {
    // Indexes count from 1, as in the layout's names, while checkpoints_ counts from 0. A page
    // with 6 entries leaves buttons 7 to 9 without one.
    if (index > std::ssize(checkpoints_)) return;
    const ExpeditionRules::MapEntry& entry = checkpoints_[index - 1];
    // A locked checkpoint also hides the panel of the one chosen before. `entry` refers into
    // checkpoints_, which refresh() replaces, and is still read for the tip below, so select()
    // must not redraw within the call.
    select(entry.bUnlock ? entry.config->id : 0);
    if (!entry.bUnlock) game.tips->showTips(whyLocked(expeditions(player()), *entry.config));
}

void DungeonViewUI::sweep() {
    const int chosen = selectDungeonId;
    // A refusal returns before select(0), so the panel stays open for the player to enter the
    // dungeon instead.
    if (!expeditions(player()).isDungeonPassed(chosen)) return tellRefusal(game, CAN_ENTER_DUNGEON::UNPASS);
    select(0);
    windows.openPage(trust_set_ui, {chosen});
}

void DungeonViewUI::refresh() {
    const ExpeditionRules rules = expeditions(player());
    bind.label("Label_energy_value").setText(fmt::format("{}/{}", rules.state.curEnergy, maxEnergy(rules.vipLevel)));
    // Type and page share one key: type 2, page 3 gives 2003. Page numbers must stay below 1000,
    // or they would run into the next type.
    const int key = dungeonType * 1000 + dungeonPage;
    const DungeonPageRow* page = g_CSVHashConfig.dungeonPage.find(key);
    // Without a row only the energy has been updated; the pictures, checkpoints_ and the panel
    // stay as they were.
    if (!page) return devLog("dungeonPage is nil. id: {}", key);
    showPage(*page);
    bind.widget("Button_pageup").setGray(dungeonPage == 1);
    bind.widget("Button_pagedown").setGray(getNextUnlockDungeonPage(rules, dungeonType, dungeonPage) <= dungeonPage);

    checkpoints_ = getShowDungeonListByPage(rules, dungeonType, dungeonPage);
    const int newest = rules.getCurCanEnterDungeonId(dungeonType).id;
    // Hidden first, because showCheckpoint() turns it on only if the newest dungeon is on this
    // page. Otherwise it would stay where the previous page had it.
    marker_->setVisible(false);
    for (int index = 1; index <= checkpointButtons; ++index) {
        // Must be known before showCheckpoint(), which indexes checkpoints_ without a check of its
        // own.
        const bool isListed = index <= std::ssize(checkpoints_);
        bind.widget(numbered("Panel_checkpoint_", index)).setVisible(isListed);
        if (isListed) showCheckpoint(index, checkpoints_[index - 1].config->id == newest);
    }
    showRoad();
    showEnterPanel();
}

// A page without pictures of its own shows only the land of its chapter.
void DungeonViewUI::showPage(const DungeonPageRow& page) {
    bind.label("Label_dungeon_title").setText(page.name);
    bind.label("Label_dungeon_level").setText(page.level_desc);
    bind.image("Image_BG").setPicture(fmt::format("res/ui/painted/chapter_{}.jpg", dungeonPage));
    for (int i = 0; i < mapPictures; ++i) {
        // A first entry of "0" stands for no pictures at all. The size is compared first, so
        // front() isn't called on an empty list. Unused places get an empty path, or they would
        // keep the previous page's picture.
        const bool isListed = i < std::ssize(page.image) && page.image.front() != "0";
        bind.image(numbered("Image_map", i + 1)).setPicture(isListed ? page.image[i] : "");
    }
}

void DungeonViewUI::showCheckpoint(int index, bool isNewest) {
    const ExpeditionRules::MapEntry& entry = checkpoints_[index - 1];
    // The boss is simply the last entry of the page, whatever its row says: of 5 checkpoints the
    // fifth gets the boss's picture, at 1.2 times the size.
    const bool isBoss = index == std::ssize(checkpoints_);
    bind.widget(numbered("Panel_checkpoint_", index)).setPosition(placeOf(*entry.config));
    ImageView& picture = bind(numbered("Image_checkpoint_", index));
    picture.setPicture(pictureOf(isBoss, entry.bUnlock, isNewest));
    picture.setScale(isBoss ? 1.2f : 1.0f);
    bind.label(numbered("Label_checkpoint_", index)).setText(entry.config->name);
    Widget& stars = bind(numbered("Panel_stars_", index));
    stars.setVisible(entry.starCount > 0);
    showStars(stars, entry.starCount);
    if (!isNewest) return;
    marker_->setPosition(placeOf(*entry.config) - Vec2{0, 26});
    marker_->setVisible(true);
}

// Each piece joins a checkpoint to the one before it, so 5 checkpoints need 4 pieces and a single
// one none. The old pieces are removed first, as they would pile up with each refresh.
void DungeonViewUI::showRoad() {
    Widget& road = bind("Panel_road");
    road.removeAllChildren();
    for (std::size_t i = 1; i < checkpoints_.size(); ++i)
        layRoad(ui(), road, placeOf(*checkpoints_[i - 1].config), placeOf(*checkpoints_[i].config));
}

// The panel stands above its checkpoint, or below one that lies near the title.
void DungeonViewUI::showEnterPanel() {
    const ExpeditionRow* dungeon = getDungeonCSVConfig(selectDungeonId);
    // The panel shows only if the selected id has a row, and that is how selecting 0 hides it.
    bind.widget("Panel_enter_dungeon").setVisible(dungeon);
    if (!dungeon) return;
    const ExpeditionRules rules = expeditions(player());
    bind.label("Label_enter_name").setText(dungeon->name);
    bind.label("Label_enter_count").setText(entriesLeftText(rules, *dungeon));
    showPrice(bind("Button_enter"), "energy", dungeon->need_energy, dungeon->need_energy <= rules.state.curEnergy);
    bind.widget("Button_trust").setGray(!rules.isDungeonPassed(dungeon->id));

    Widget& panel = bind("Panel_enter_bg");
    const Vec2 checkpoint = placeOf(*dungeon);
    // The margin keeps the panel 12 inside the screen's sides: a panel 300 wide has a margin of
    // 162, so a checkpoint at x 40 gets its panel at 162. std::clamp needs its lower bound not to
    // exceed the upper, so the panel may be at most designSize.width - 24 wide.
    const float margin = panel.size().width / 2 + 12, apart = panel.size().height / 2 + 62;
    panel.setPosition({std::clamp(checkpoint.x, margin, designSize.width - margin),
                       checkpoint.y + (checkpoint.y > designSize.height / 2 ? -apart : apart)});
}

}  // namespace

void registerCheckpointMap(WindowRegistry& windows) { windows.add<DungeonViewUI>(dungeon_ui); }
