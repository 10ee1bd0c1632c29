#include "ui/building/building_window.h"

#include <fmt/format.h>

#include "game.h"
#include "game_manager.h"
#include "player/army/army_camps.h"
#include "player/army/research.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "ui/building/building_figures.h"
#include "ui/building/upgrade_offer.h"
#include "ui/common/remedy.h"
#include "ui/common/window_registry.h"

namespace {

constexpr float unlockCell = 166;

std::vector<TroopEntry> armyOf(const Player& player, const Troops& troops) {
    std::vector<TroopEntry> entries;
    for (const auto& troop : troops)
        entries.push_back({troop.type, getTechnologyLevelByType(player.labMgr, troop.type), troop.num});
    return entries;
}

std::vector<TroopEntry> getClanArmyList(const Player& player) {
    std::vector<TroopEntry> entries;
    for (const auto& [row, troop] : player.clanTroopList) entries.push_back({troop.type, troop.level, troop.num});
    return entries;
}

int housedUnits(const Troops& troops) {
    int sum = 0;
    for (const auto& troop : troops) sum += troop.num;
    return sum;
}

}  // namespace

QoRBuildInfoUI::QoRBuildInfoUI(Game& game, WindowHost& host)
    : Window(game, host, "res/ui/newui/buildinfo.json"), troops_(game.host.ui, bind("ListView_camp")) {
    for (int i = 1; i <= 4; ++i)
        lines_.push_back({bind(fmt::format("Panel_info{}", i)), bind(fmt::format("Label_info{}", i)),
                          bind(fmt::format("Label_info{}_value", i))});
    for (const char* name : {"BTN_close", "Panel_close"}) static_cast<Widget&>(bind(name)).onTap = [this] { leave(); };
    upgrade_.button.onTap = [this] { touchUpgradeBtnEvent(); };
    confirm_.onTap = [this] { dismissMarked(); };
    cancel_.onTap = [this] {
        troops_.clearMarks();
        showComfireButton();
    };
    troops_.onMark = [this] { showComfireButton(); };
    follow({Topic::Buildings, Topic::Account, Topic::Army, Topic::ClanTroops, Topic::Spells, Topic::Training});
}

Player& QoRBuildInfoUI::player() const { return game.Manager ? game.Manager->getCurrentPlayer() : *game.MyPlayer; }

void QoRBuildInfoUI::opened(const std::any& page) {
    page_ = std::any_cast<BuildingPage>(page);
    troops_.clearMarks();
}

void QoRBuildInfoUI::refresh() {
    for (Widget* part :
         std::initializer_list<Widget*>{&description_, &shortDescription_, &properties_, &army_, &unlocks_})
        part->setVisible(false);
    upgrade_.hide();
    title_.setText("");
    picture_.setPicture("");
    bars_.show({});
    const BuildRecord* record = player().buildModel.find(page_.serverId);
    const BuildRow* row = record ? record->configData() : nullptr;
    if (!row) return;
    if (page_.upgrade && nextRow(*record))
        showUpgrade(*record);
    else
        showInformation(*record);
    showPicture(*row);
}

// It has all the height that the upgrade below it leaves.
void QoRBuildInfoUI::showPicture(const BuildRow& row) {
    constexpr float gap = 14;
    const float all = pictureFrame_.parent()->size().height, below = upgrade_.height();
    const float height = below > 0 ? all - below - gap : all;
    const float top = pictureFrame_.position().y + pictureFrame_.size().height * (1 - pictureFrame_.anchor().y);
    pictureFrame_.setPosition({pictureFrame_.position().x, top - height * (1 - pictureFrame_.anchor().y)});
    pictureFrame_.setSize({pictureFrame_.size().width, height});
    picture_.setPosition({pictureFrame_.size().width / 2, height / 2});
    picture_.setPicture("res/ui/building/" + row.Icon);
}

void QoRBuildInfoUI::showTitle(const BuildRow& row) { title_.setText(fmt::format("{}(等级{})", row.Name, row.Level)); }

void QoRBuildInfoUI::showInformation(const BuildRecord& record) {
    showTitle(*record.configData());
    const BuildingFigures figures = figuresOf(player(), record, false);
    bars_.show(figures.bars);
    const bool hasArmy = showArmy(record);
    showText(record, figures);
    if (hasArmy) showComfireButton();
}

void QoRBuildInfoUI::showUpgrade(const BuildRecord& record) {
    const BuildingFigures figures = figuresOf(player(), record, true);
    bars_.show(figures.bars);
    if (record.bId == TOWN_HALL)
        showUnlockList(record.lev);
    else
        showText(record, figures);
    const UpgradeOffer offer = upgradeOffer(player(), record, page_.moneyType);
    showTitle(*offer.next);
    upgrade_.show(offer);
}

// Beside an army or a list of properties there is room for a short description only.
void QoRBuildInfoUI::showText(const BuildRecord& record, const BuildingFigures& figures) {
    if (!figures.described) return;
    const auto& lines = figures.lines;
    properties_.setVisible(!lines.empty());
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
    const Player& owner = player();
    const BuildRow& row = *record.configData();
    const bool dismissible = owner.pId == game.MyPlayer->pId;
    const auto show = [&](std::string caption, std::vector<TroopEntry> entries) {
        army_.setVisible(true);
        armyCaption_.setText(caption);
        troops_.show(std::move(entries), dismissible);
        return true;
    };
    switch (record.bId) {
        case ARMY_CAMP: return show("所有军队", armyOf(owner, owner.armyCampMgr.troopList));
        case CLAN_CASTLE:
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

void QoRBuildInfoUI::showComfireButton() {
    const bool marked = !troops_.marked().empty();
    for (Widget* part : std::initializer_list<Widget*>{&confirm_, &cancel_, &dismissTip_}) part->setVisible(marked);
    shortDescription_.setVisible(!marked);
}

void QoRBuildInfoUI::dismissMarked() {
    const BuildRecord* record = player().buildModel.find(page_.serverId);
    const auto marked = troops_.marked();
    troops_.clearMarks();
    showComfireButton();
    if (!record) return;
    for (const auto& [type, level, count] : marked) {
        if (record->bId == ARMY_CAMP) send_remove_troop(player(), type, count);
        if (record->bId == CLAN_CASTLE) send_remove_clan_troop(player(), {.type = type, .num = count, .level = level});
    }
}

void QoRBuildInfoUI::showUnlockList(int townHallLevel) {
    unlocks_.setVisible(true);
    if (std::exchange(unlocksOf_, townHallLevel) == townHallLevel) return;
    Node& strip = unlockStrip_.content();
    strip.removeAllChildren();
    const auto unlocked = unlockedAbove(townHallLevel);
    unlockStrip_.setContentSize({unlockCell * static_cast<float>(unlocked.size()), unlockCell});
    for (float x = 0; const auto& [type, desc] : unlocked) {
        Widget& cell = strip.add(game.host.ui.load("res/ui/newui/unlock_item.json"));
        const Bind below(game.host.ui, cell, "res/ui/newui/unlock_item.json");
        const BuildRow* row = g_CSVHashConfig.build.find(type * 100 + 1);
        static_cast<ImageView&>(below("Image_head")).setPicture(row ? "res/ui/newui/" + row->Icon : "");
        static_cast<Label&>(below("Label_num")).setText(desc);
        cell.setAnchor({});
        cell.setPosition({std::exchange(x, x + unlockCell), unlockStrip_.size().height - unlockCell});
    }
}

// The village takes over: it frees a builder, pays and starts. What lacks is offered, and then it goes on there.
void QoRBuildInfoUI::touchUpgradeBtnEvent() {
    const BuildRecord* record = player().buildModel.find(page_.serverId);
    if (!record || !host.village()) return;
    leave();
    attempt(game, [&game = game, &host = host, page = page_]() -> Missing {
        const BuildRecord* record = game.MyPlayer->buildModel.find(page.serverId);
        VillageCommands* village = host.village();
        if (!record || !village) return {};
        const Missing missing = canUpgradeBuild(*game.MyPlayer, *record, page.moneyType);
        return missing ? missing : village->upgrade(page.serverId, page.moneyType);
    });
}

void registerBuildingWindows(WindowRegistry& windows) { windows.add<QoRBuildInfoUI>("build_info_ui"); }
