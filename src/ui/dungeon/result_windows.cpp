/*
 * Shows how a card battle ended, in one window for a victory and one for a defeat. The victory
 * runs as a chain in which each step starts the next: the panel drops in, the coins count up, the
 * awards are stamped, then the chest is. The defeat offers another try or a way out to the hero or
 * equipment windows. Leaving for the town goes through quitSence in both windows, while a retry
 * that gets under way only closes the defeat window.
 */
#include "config/design_config.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expedition_awards.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "scene/card/card_scenes.h"
#include "sound/sound_manager.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/award_stamps.h"
#include "ui/dungeon/dungeon_ways.h"
#include "ui/dungeon/pages.h"
#include "ui/hero/pages.h"

namespace {

// Leads back to the town, where `next` opens. The server is told when the battle's scene ends.
void quitSence(Game& game, const std::optional<Opening>& next) {
    // The next window opens last, since closeAll would otherwise close it along with the rest.
    closeResultPanel(game);
    game.g_UIMgr->closeAll();
    RequireDungeonInfo(*game.MyPlayer);
    if (next) game.g_UIMgr->openPage(*next);
}

// An active dungeon is not on the checkpoint map, so nothing opens after it; any other dungeon
// leads back to the map.
std::optional<Opening> mapOf(int dungeonId) {
    if (isActiveDungeon(dungeonId)) return std::nullopt;
    return dungeon_ui;
}

// The victory: it drops in, counts the coins, and stamps the awards and then what the chest held.
class DungeonRetSucceedUI : public Window {
public:
    explicit DungeonRetSucceedUI(const WindowSetup& setup);
    void opened(const s2c_dungeon_result& result);
    static std::vector<s2c_dungeon_result> examples(Game&) {
        return {{101, 30, {{2, 2560}}, {{10301, 3}, {4012, 1}, {10100, 2}, {10050, 1}}, {51}}, {}};
    }

private:
    void closed() override;
    bool back() override;
    void showAwards(const s2c_dungeon_result& result);
    void showChest();
    void shake();
    void handleTakAwardButtonTouchEvent() { quitSence(game, mapOf(dungeonId)); }

    int dungeonId = 0;
    Widget& content_ = bind("Panel_content");
    // The resting place is read once, before anything moves the panel, and both the drop and the
    // shake end there. It is initialised from content_, so it has to stay declared after it.
    const Vec2 place_ = content_.position();
    Label& coins_ = bind("Label_gold_value");
    ListView &awardListView = bind("ScrollView_award"), &chestListView = bind("ScrollView_chest");
};

DungeonRetSucceedUI::DungeonRetSucceedUI(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/checkpoint_ret_succeed.json") {
    shrinksOnClose = true;
    bind.widget("Button_take_award").onTap = [this] { handleTakAwardButtonTouchEvent(); };
    nameForGuide("TakeAward", bind.widget("Button_take_award"));
}

void DungeonRetSucceedUI::opened(const s2c_dungeon_result& result) {
    // Ends whatever a former showing still has running, so that an old count or stamp cannot write
    // into the new result.
    closed();
    dungeonId = result.dungeon_id;
    awardListView.clear();
    chestListView.clear();
    coins_.setNumber(0);
    bind.image("Image_money").setPicture(getResourceIcon(moneyIn(result.money).id));
    bind.widget("Label_no_awards").setVisible(false);
    bind.widget("Label_no_chest").setVisible(false);
    // The panel starts one full design height away from its place and takes 1.2 seconds to reach
    // it. The result is captured by value because the awards are shown long after this call has
    // returned.
    content_.setPosition(place_ + Vec2{0, designSize.height});
    content_.run(
        sequence({moveTo(1.2f, place_).eased(Ease::BounceInOut), call([this, result] { showAwards(result); })}),
        "drop");
}

// Stopping the drop also cancels the call to showAwards that waits behind it. The method must bear
// being called with nothing running, as opened calls it first.
void DungeonRetSucceedUI::closed() {
    content_.stop("drop");
    stopCounting(coins_);
    stopRevealing(awardListView);
    stopRevealing(chestListView);
}

// Going back takes the same way as the button, so the finished battle is left in either case.
bool DungeonRetSucceedUI::back() {
    handleTakAwardButtonTouchEvent();
    return true;
}

void DungeonRetSucceedUI::showAwards(const s2c_dungeon_result& result) {
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    countUp(coins_, moneyIn(result.money).num, [this](int sum) { coins_.setNumber(sum); });
    const std::vector<CardAward> awards = awardsOf(result);
    bind.widget("Label_no_awards").setVisible(awards.empty());
    // Each award that lands shakes the panel, and the chest has its turn only after the awards.
    showAwardItemOneByOne(game, awardListView, {awards, [this] { shake(); }, [this] { showChest(); }});
}

void DungeonRetSucceedUI::showChest() {
    // The chest is not part of the result message: it is read from the player's card dungeons at
    // the moment its turn comes.
    const std::vector<CardAward> awards = awardsOf(player().of<CardDungeons>().chestAward);
    bind.widget("Label_no_chest").setVisible(awards.empty());
    showAwardItemOneByOne(game, chestListView, {.awards = awards, .landed = [this] { shake(); }});
}

void DungeonRetSucceedUI::shake() {
    // Jumps 3 units off on both axes and springs back within 0.03 seconds. Because the jump is
    // measured from place_ and not from the present position, many awards in a row do not make the
    // panel drift.
    content_.setPosition(place_ - Vec2{3, 3});
    content_.run(moveTo(0.03f, place_).eased(Ease::BounceIn), "shake");
}

// The defeat: once more, or away to grow stronger.
class DungeonRetFailedUI : public Window {
public:
    explicit DungeonRetFailedUI(const WindowSetup& setup);
    void opened(const DungeonPage& page) { dungeonId = page.dungeonId; }
    static std::vector<DungeonPage> examples(Game&) { return {{101}}; }

private:
    bool back() override;
    void again();

    int dungeonId = 0;
};

DungeonRetFailedUI::DungeonRetFailedUI(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/checkpoint_ret_failed.json") {
    shrinksOnClose = true;
    bind.widget("Button_again").onTap = [this] { again(); };
    bind.widget("Button_exit").onTap = [this] { back(); };
    bind.widget("Button_hero").onTap = [this] { quitSence(game, ui_HeroFramework); };
    bind.widget("Button_equip").onTap = [this] { quitSence(game, equip_ui.with(pageUpgradeEquip)); };
}

bool DungeonRetFailedUI::back() {
    quitSence(game, mapOf(dungeonId));
    return true;
}

// The world boss is entered by a request of its own. Any other dungeon, an id without a row
// included, must first pass mayEnterDungeon, and launchNewDungeon is not called if that refuses.
// The window stays open after a refusal, so the player can still choose another way out.
void DungeonRetFailedUI::again() {
    const ExpeditionRow* row = getDungeonCSVConfig(dungeonId);
    const bool isUnderWay = row && row->type == DungeonType::WorldBoss
                                ? RequireDungeonWorldBossEnter(game, dungeonId, g_DesignConfig.world_boss_wave_num)
                                : mayEnterDungeon(game, dungeonId) && launchNewDungeon(game, dungeonId);
    if (isUnderWay) leave();
}

}  // namespace

void registerDungeonResultWindows(WindowRegistry& windows) {
    windows.add<DungeonRetSucceedUI>(dungeon_ret_succeed_ui);
    windows.add<DungeonRetFailedUI>(dungeon_ret_failed_ui);
}
