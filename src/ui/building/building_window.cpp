/*
 * Fills the window of one building, either with what it is and holds or with what its next level
 * costs and brings. opened keeps the page, and refresh blanks the window, finds the building by
 * its id and hands it to showInformation or showUpgrade. The helpers pass state on through the
 * widgets themselves: the visible army panel decides which description is used, and the height of
 * the upgrade panel decides the size of the picture, so their order matters. Troops are first
 * marked in the list and are dismissed only on confirmation. A tap on the upgrade button closes
 * the window and leaves behind an order that checks the building again when it runs.
 */
#include <fmt/format.h>

#include <algorithm>

#include "common/level_row.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "game_manager.h"
#include "player/army/army_camps.h"
#include "player/army/research.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "scene/village/build_action.h"
#include "scene/village/village_commands.h"
#include "ui/building/building_figures.h"
#include "ui/building/pages.h"
#include "ui/building/troop_list.h"
#include "ui/building/upgrade_offer.h"
#include "ui/building/upgrade_panel.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/figure_bars.h"
#include "ui/common/remedy.h"
#include "ui/common/window_registry.h"

namespace {

constexpr float unlockCell = 166;

// The stored troops give only a type and a number here, so the level is looked up in this player's
// own research. Pass the player who owns the troops, or the levels will be those of somebody else.
std::vector<TroopEntry> armyOf(const Player& player, const Troops& troops) {
    std::vector<TroopEntry> entries;
    for (const auto& troop : troops)
        entries.push_back({troop.type, getTechnologyLevelByType(player.labMgr, troop.type), troop.num});
    return entries;
}

// Unlike the player's own troops these carry their level with them, so no research is asked. Two
// rows of one type with different levels stay two entries.
std::vector<TroopEntry> getClanArmyList(const Player& player) {
    std::vector<TroopEntry> entries;
    for (const auto& [row, troop] : player.clanTroopList) entries.push_back({troop.type, troop.level, troop.num});
    return entries;
}

// Adds up heads, not housing space: 3 of one type and 2 of another give 5.
int housedUnits(const Troops& troops) {
    int sum = 0;
    for (const auto& troop : troops) sum += troop.num;
    return sum;
}

// One building of the village that is shown: what it is and holds, or what its next level costs, asks for and brings.
class QoRBuildInfoUI : public Window {
public:
    explicit QoRBuildInfoUI(const WindowSetup& setup);
    void opened(const BuildingPage& page);
    static std::vector<BuildingPage> examples(Game& game);

    int getBuildServerId() const { return page_.serverId; }

private:
    // References to the frame and the two labels of one property row, found once in the
    // constructor and filled again by showText.
    struct Line {
        Widget& frame;
        Label &name, &value;
    };

    void refresh() override;
    Player& owner() const;  // whose village is shown
    void showInformation(const BuildRecord& record);
    void showUpgrade(const BuildRecord& record);
    void showPicture(const BuildRow& row);
    void showTitle(const BuildRow& row);
    void showText(const BuildRecord& record, const BuildingFigures& figures);

    // Returns whether the building is of a kind that holds troops or spells, even if it holds none
    // at present.
    bool showArmy(const BuildRecord& record);
    void showComfireButton();
    void dismissMarked();
    void showUnlockList(int townHallLevel);
    void touchUpgradeBtnEvent();

    // Only the id is kept, never a pointer to the record: the methods look it up when they need it
    // and cope with a building that is gone.
    BuildingPage page_;
    Label &title_ = bind("UnitName"), &description_ = bind("Label_desc1"), &shortDescription_ = bind("Label_desc2");
    Widget& pictureFrame_ = bind("Image_Buildimgbg");
    ImageView& picture_ = bind("BuildImage");
    FigureBars bars_{bind, "Panel_InfoProcessBar", 5};
    Widget& properties_ = bind("Image_otherinfomation");
    std::vector<Line> lines_;

    Widget& army_ = bind("Panel_army");
    Label &armyCaption_ = bind("Label_Camp"), &dismissTip_ = bind("Label_Tips");
    Button &confirm_ = bind("Button_comfire"), &cancel_ = bind("Button_cancel");
    TroopList troops_;

    UpgradePanel upgrade_{bind};
    Widget& unlocks_ = bind("Panel_unlockBuildBG");
    int unlocksOf_ = 0;  // the town-hall level whose cells stand in the strip
    ScrollView& unlockStrip_ = bind("ScrollView_unlockBuild");
};

QoRBuildInfoUI::QoRBuildInfoUI(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/buildinfo.json"), troops_(ui(), bind("ListView_camp")) {
    // The layout numbers its rows from 1, so lines_[0] is Panel_info1 and lines_[3] is
    // Panel_info4.
    for (int i = 1; i <= 4; ++i)
        lines_.push_back({bind(fmt::format("Panel_info{}", i)), bind(fmt::format("Label_info{}", i)),
                          bind(fmt::format("Label_info{}_value", i))});
    closeWith({"BTN_close", "Panel_close"});
    upgrade_.button.onTap = [this] { touchUpgradeBtnEvent(); };
    confirm_.onTap = [this] { dismissMarked(); };
    // clearMarks doesn't call onMark, so the buttons have to be brought up to date here.
    cancel_.onTap = [this] {
        troops_.clearMarks();
        showComfireButton();
    };
    troops_.onMark = [this] { showComfireButton(); };
    follow({Topic::Buildings, Topic::Account, Topic::Army, Topic::ClanTroops, Topic::Spells, Topic::Training});
}

// With a game manager it is the player whose village is on show, who may be somebody else; without
// one it is the own player.
Player& QoRBuildInfoUI::owner() const { return game.Manager ? game.Manager->getCurrentPlayer() : *game.MyPlayer; }

// One building of each type, as its information and as its upgrade.
std::vector<BuildingPage> QoRBuildInfoUI::examples(Game& game) {
    std::map<int, int> oneOfEach;
    // emplace leaves an existing key alone, so the first building met of each type is the one
    // taken. Records without a design row, and rows from DECORATION_CATEGORY upwards, are passed
    // over.
    for (const auto& [id, record] : game.MyPlayer->buildModel.buildList)
        if (const BuildRow* row = record.configData(); row && row->Type < DECORATION_CATEGORY)
            oneOfEach.emplace(record.bId, id);
    std::vector<BuildingPage> pages;
    // Two pages for each type, so three types give six pages. moneyType stays 0 in them.
    for (const auto& [type, id] : oneOfEach)
        for (const bool upgrade : {false, true}) pages.push_back({id, upgrade});
    return pages;
}

// The list keeps its marks as long as the entries are equal. Without clearing them here, marks
// made on an earlier page could reappear on one with the same troops.
void QoRBuildInfoUI::opened(const BuildingPage& page) {
    page_ = page;
    troops_.clearMarks();
}

// Starts from a blank window, because the branches below show only what they need and hide nothing
// left from the last time. If the building or its design row can't be found, the window stays
// blank.
void QoRBuildInfoUI::refresh() {
    for (Widget* part :
         std::initializer_list<Widget*>{&description_, &shortDescription_, &properties_, &army_, &unlocks_})
        part->setVisible(false);
    upgrade_.hide();
    title_.setText("");
    picture_.setPicture("");
    bars_.show({});
    const BuildRecord* record = owner().buildModel.find(page_.serverId);
    const BuildRow* row = record ? record->configData() : nullptr;
    if (!row) return;
    // A page opened for an upgrade falls back to the information once there is no next level. This
    // check is also what lets showUpgrade rely on one.
    if (page_.upgrade && nextRow(*record))
        showUpgrade(*record);
    else
        showInformation(*record);
    // Has to come last: the height of the upgrade panel is known only after showUpgrade has filled
    // or refresh has hidden it. The picture is of the present level, even when the title names the
    // next.
    showPicture(*row);
}

// The picture's frame takes all the height that the upgrade panel below it leaves.
void QoRBuildInfoUI::showPicture(const BuildRow& row) {
    constexpr float gap = 14;
    const float all = pictureFrame_.parent()->size().height, below = upgrade_.height();
    // With 600 in all and an upgrade panel of 200, the frame gets 600 - 200 - 14 = 386; with the
    // panel hidden it gets all 600.
    const float height = below > 0 ? all - below - gap : all;
    // The top edge is the fixed point. With y at 300, a height of 200 and the anchor at 0.5 it
    // lies at 400; a new height of 300 then puts y at 400 - 150 = 250. The next call finds 400
    // again, so repeated refreshes don't make the frame wander.
    const float top = pictureFrame_.position().y + pictureFrame_.size().height * (1 - pictureFrame_.anchor().y);
    pictureFrame_.setPosition({pictureFrame_.position().x, top - height * (1 - pictureFrame_.anchor().y)});
    pictureFrame_.setSize({pictureFrame_.size().width, height});
    // The picture is a square with 20 to spare on the shorter side: a frame of 300 by 386 gives
    // 280. Its centre then sits (386 - 280) / 8 = 13.25 below the middle of the frame.
    const float side = std::min(pictureFrame_.size().width, height) - 20;
    picture_.setSize({side, side});
    picture_.setPosition({pictureFrame_.size().width / 2, height / 2 - (height - side) / 8});  // on the painted ground
    picture_.setPicture("res/ui/building/" + row.Icon);
}

void QoRBuildInfoUI::showTitle(const BuildRow& row) { title_.setText(fmt::format("{}(等级{})", row.Name, row.Level)); }

// showArmy must run before showText, which looks at whether the army panel is visible.
// showComfireButton must run after it, because showText turns the short description on, and that
// has to give way again if marks have survived the refresh.
void QoRBuildInfoUI::showInformation(const BuildRecord& record) {
    showTitle(*record.configData());
    const BuildingFigures figures = figuresOf(owner(), record, false);
    bars_.show(figures.bars);
    const bool hasArmy = showArmy(record);
    showText(record, figures);
    if (hasArmy) showComfireButton();
}

// Needs a record that has a next level, since the title is taken from offer.next without a check.
void QoRBuildInfoUI::showUpgrade(const BuildRecord& record) {
    const BuildingFigures figures = figuresOf(owner(), record, true);
    bars_.show(figures.bars);
    // For the town hall the strip of newly allowed buildings takes the place of the description
    // and the property lines.
    if (record.bId == TOWN_HALL)
        showUnlockList(record.lev);
    else
        showText(record, figures);
    const UpgradeOffer offer = upgradeOffer(owner(), record, page_.moneyType);
    showTitle(*offer.next);
    upgrade_.show(offer);
}

// Beside an army or a list of properties there is room for a short description only.
void QoRBuildInfoUI::showText(const BuildRecord& record, const BuildingFigures& figures) {
    // Without design rows the descriptions and properties stay hidden, as refresh left them.
    if (!figures.described) return;
    const auto& lines = figures.lines;
    properties_.setVisible(!lines.empty());
    // Goes over the rows of the layout, not over the figures: unused rows are hidden, and figures
    // beyond the fourth aren't shown.
    for (std::size_t i = 0; i < lines_.size(); ++i) {
        lines_[i].frame.setVisible(i < lines.size());
        if (i >= lines.size()) continue;
        lines_[i].name.setText(lines[i].name + ":");
        lines_[i].value.setText(lines[i].desc);
    }
    Label& description = lines.empty() && !army_.visible() ? description_ : shortDescription_;
    description.setVisible(true);
    description.setText(record.configData()->Desc);
}

bool QoRBuildInfoUI::showArmy(const BuildRecord& record) {
    const Player& owner = this->owner();
    const BuildRow& row = *record.configData();
    // Compares player ids, so that troops can be marked in the own village but not while another
    // one is on show.
    const bool dismissible = owner.pId == game.MyPlayer->pId;
    // Returns true so that each case below can fill the panel and report it in one statement.
    const auto show = [&](std::string caption, std::vector<TroopEntry> entries) {
        army_.setVisible(true);
        armyCaption_.setText(caption);
        troops_.show(std::move(entries), dismissible);
        return true;
    };
    switch (record.bId) {
        case ARMY_CAMP: return show("所有军队", armyOf(owner, owner.armyCampMgr.troopList));
        case CLAN_CASTLE:
            // Reads as used space over total space, for example 15/20. The total comes from the
            // design row of the present level.
            return show(fmt::format("当前援军: {}/{}", getClanArmyCapacity(owner), functionValue(row, CastleHousing)),
                        getClanArmyList(owner));
        case SPELL_FACTORY: {
            const Troops& ready = owner.spellFactory.spellCompletedList;
            return show(fmt::format("准备好的法术: {}/{}", housedUnits(ready), functionValue(row, SpellsHeld)),
                        armyOf(owner, ready));
        }
        default: return false;
    }
}

// The buttons and the tip are there only while something is marked, and the short description is
// there only while nothing is. Call it after whatever changes the marks.
void QoRBuildInfoUI::showComfireButton() {
    const bool marked = !troops_.marked().empty();
    for (Widget* part : std::initializer_list<Widget*>{&confirm_, &cancel_, &dismissTip_}) part->setVisible(marked);
    shortDescription_.setVisible(!marked);
}

void QoRBuildInfoUI::dismissMarked() {
    const BuildRecord* record = owner().buildModel.find(page_.serverId);
    // Taken before clearMarks, which sets the counts to zero and would leave nothing to send.
    const auto marked = troops_.marked();
    troops_.clearMarks();
    showComfireButton();
    if (!record) return;
    // An entry's count is the number marked, not the number housed. Clan troops are sent with
    // their level as well, as one type may be there at several levels. For other buildings nothing
    // is sent.
    for (const auto& [type, level, count] : marked) {
        if (record->bId == ARMY_CAMP) send_remove_troop(owner(), type, count);
        if (record->bId == CLAN_CASTLE) send_remove_clan_troop(owner(), {.type = type, .num = count, .level = level});
    }
}

void QoRBuildInfoUI::showUnlockList(int townHallLevel) {
    unlocks_.setVisible(true);
    // exchange stores the new level and returns the old one. The first call for level 3 finds 0
    // and builds the cells; later refreshes at level 3 find 3 and keep them. Once the level rises
    // to 4 they are built anew.
    if (std::exchange(unlocksOf_, townHallLevel) == townHallLevel) return;
    Node& strip = unlockStrip_.content();
    strip.removeAllChildren();
    const auto unlocked = unlockedAbove(townHallLevel);
    // Three unlocked buildings give a content width of 3 * 166 = 498.
    unlockStrip_.setContentSize({unlockCell * static_cast<float>(unlocked.size()), unlockCell});
    for (float x = 0; const auto& [type, desc] : unlocked) {
        Widget& cell = strip.add(ui().load("res/ui/newui/unlock_item.json"));
        const Bind below(ui(), cell, "res/ui/newui/unlock_item.json");
        below.image("Image_head").setPicture(getBuildingIcon(type, 1));
        below.label("Label_num").setText(desc);
        cell.setAnchor({});
        // exchange gives the present x and moves it on by one cell, so the cells start at 0, 166,
        // 332. Their y puts them against the upper edge of the strip.
        cell.setPosition({std::exchange(x, x + unlockCell), unlockStrip_.size().height - unlockCell});
    }
}

// The window closes and the village scene does the upgrade; it also offers to buy what is missing.
void QoRBuildInfoUI::touchUpgradeBtnEvent() {
    const BuildRecord* record = owner().buildModel.find(page_.serverId);
    if (!record || !windows.village()) return;
    leave();
    // Runs after the window has been left, so it captures copies of the page and the level and not
    // the window itself. The record and the village are looked up again when it runs, as either
    // may be gone by then.
    const auto upgrade = [&game = game, &windows = windows, page = page_, level = record->lev]() -> Missing {
        const BuildRecord* record = game.MyPlayer->buildModel.find(page.serverId);
        VillageCommands* village = windows.village();
        if (!record || !village || record->lev != level) return {};  // after a purchase it may have risen already
        // What is missing is returned before anything is ordered; only if nothing is does the
        // village get the order, and its own answer is passed on.
        const Missing missing = canUpgradeBuild(*game.MyPlayer, *record, page.moneyType);
        return missing ? missing : village->upgrade(page.serverId, page.moneyType);
    };
    // Tells apart the buttons by which a wall can be upgraded, following the currency of the page.
    // Any other moneyType means the plain upgrade button.
    const auto button = page_.moneyType == WATER  ? BuildAction::UpgradeWithWater
                        : page_.moneyType == GOLD ? BuildAction::UpgradeWithGold
                                                  : BuildAction::Upgrade;
    attempt(game, {upgrade, {TO_UPGRADE, page_.serverId, static_cast<int>(button)}}, "升级");
}

}  // namespace

void registerBuildingWindows(WindowRegistry& windows) { windows.add<QoRBuildInfoUI>(build_info_ui); }
