/*
 * Turns the actions a building offers into buttons with label, icon, price and state. For a
 * building of the own village, actionsFor gives the actions; buttonOf prices each one, picks its
 * icon, and lets explain add what depends on the state, such as a stock, a countdown or a hint.
 * Rows of walls, the layout editor and visited villages have their own short lists. Nothing is
 * changed here: the player and the buildings are only read, so the menu can ask as often as it
 * likes.
 */
#include "ui/hud/build_menu_rules.h"

#include <algorithm>

#include "build/build_look.h"
#include "config/tables.h"
#include "core/time_text.h"
#include "player/building/building_deeds.h"
#include "player/player.h"
#include "ui/hud/build_actions.h"

namespace {

using Act = BuildAction;

const char* labelOf(BuildAction action) {
    switch (action) {
        case Act::Info: return "信息";
        case Act::Boost: return "加速";
        case Act::BoostAll: return "加速所有";
        case Act::Upgrade:
        case Act::UpgradeWithGold:
        case Act::UpgradeWithWater:
        case Act::UpgradeRowWithGold:
        case Act::UpgradeRowWithWater: return "升级";
        case Act::Collect: return "收集";
        case Act::Remove: return "拆除";
        case Act::Clan: return "查看联盟";
        case Act::Research: return "研究";
        case Act::Train: return "训练";
        case Act::ChooseRow: return "选中整行";
        case Act::FinishNow: return "立即完成";
        case Act::CancelUpgrade: return "取消升级";
        case Act::Sell: return "出售";
        case Act::CancelRemoval:
        case Act::EndRemoving: return "取消";
        case Act::BoostLeft: return "提速还剩下";
        case Act::Spells: return "配置法术";
        case Act::Rearm: return "配置陷阱";
        case Act::RearmAll: return "配置全部陷阱";
        case Act::RequestTroops: return "请求增援";
        case Act::Reload: return "充能";
        case Act::SwitchAttack: return "改变状态";
        case Act::RotateRow: return "旋转";
        case Act::Repair: return "修理";
        case Act::Garrison: return "英雄驻守";
        case Act::Smithy: return "铁匠铺";
        case Act::UpgradeEquipment: return "装备升级";
        case Act::DevelopHero: return "英雄培养";
        case Act::PutAway: return "移除";
    }
    return "";
}

std::string iconOf(BuildAction action, int buildType) {
    const BuildOperationIconRow* row = g_CSVHashConfig.buildoperationicon.find(static_cast<int>(action));
    if (!row || row->icon.empty()) return "";
    // Resource numbers start at 1 and pick the icon at number - 1; max turns 0 or less into the
    // first icon. Resource 3 asks for index 2, and a row with two icons falls back to index 0.
    const std::size_t wanted = std::max(resourceOfProducer(buildType), 1) - 1;
    return row->icon[wanted < row->icon.size() ? wanted : 0];
}

MenuButton plainButton(BuildAction action, int buildType = 0) {
    return {.action = action, .label = labelOf(action), .icon = iconOf(action, buildType)};
}

MenuButton pricedButton(const Player& player, BuildAction action, Cost price) {
    MenuButton button = plainButton(action);
    // A price of zero is left out altogether, so the button shows no amount. explain relies on
    // this for RearmAll.
    if (!price.amount) return button;
    button.price = price;
    button.lacking = static_cast<bool>(checkResourseEnough(player, price));
    return button;
}

// Walls have a price in gold and one in water, so the action decides between them; other buildings
// take the single price of their next row. At the highest level there is no price.
Cost nextPrice(const BuildRecord& building, BuildAction action) {
    const BuildRow* next = nextRow(building);
    if (!next) return {};
    if (action == Act::UpgradeWithGold) return {GOLD, next->CostGold};
    if (action == Act::UpgradeWithWater) return {WATER, next->CostHolyWater};
    return priceOf(*next);
}

Cost rearmAllPrice(const Player& player) {
    Cost sum{GOLD, 0};
    // The ids come from the same build model, so find is dereferenced without a check. The sum is
    // counted in gold.
    for (const int trap : getAllBrokeBombList(player.buildModel))
        sum.amount += repairPriceOf(*player.buildModel.find(trap)).amount;
    return sum;
}

Cost priceOf(const Player& player, const BuildRecord& building, BuildAction action) {
    switch (action) {
        // Boost prices this building alone, BoostAll the whole list that boostable gives for its
        // type.
        case Act::Boost: return {GEM, boostPrice(player, std::array{building.serverId})};
        case Act::BoostAll: return {GEM, boostPrice(player, boostable(player, building.bId))};
        case Act::Upgrade:
        case Act::UpgradeWithGold:
        case Act::UpgradeWithWater: return nextPrice(building, action);
        case Act::Remove: return removalPriceOf(*building.configData());
        case Act::FinishNow: return {GEM, finishPrice(building)};
        case Act::Rearm:
        case Act::Repair:
        case Act::Reload: return repairPriceOf(building);
        case Act::RearmAll: return rearmAllPrice(player);
        default: return {};
    }
}

void showStock(MenuButton& button, const Player& player, const BuildRecord& building) {
    // The first resource in stock is shown, in the order gold, water, oil: with no gold and 300
    // water the figure is 300.
    const int resource = building.gold > 0 ? GOLD : building.water > 0 ? WATER : OIL;
    const int amount = building.stock(resource);
    button.idle = amount <= 0;
    if (button.idle) button.hint = "暂无资源";
    // A clan castle with something in stock can be tapped, but shows no amount.
    if (button.idle || building.bId == CLAN_CASTLE) return;
    button.figure = std::to_string(amount);
    button.lacking = held(player, resource) < amount;
}

void showRequest(MenuButton& button, const Player& player, const BuildRecord& castle) {
    const BuildLook look = lookOf(player, castle);
    // A full castle comes before the cooldown: it shows the hint and no time, even while the
    // countdown runs. A cooldown alone greys the icon but doesn't make the button idle.
    if (look.held >= look.room) {
        button.idle = true;
        button.hint = "要塞已满";
    } else if (player.requestCDTime > 0) {
        button.figure = getFormatTimeStrBySec(player.requestCDTime);
        button.coolsDown = true;
    }
}

// The label tells the mode the tower is in now, not the one a tap switches to.
const char* attackModeOf(const BuildRecord& building) {
    const bool first = building.weaponType() == 1;
    if (building.bId == CROSSBOW_TOWER) return first ? "现在对地/空" : "现在只对地";
    return first ? "现在是群体攻击" : "现在是单体攻击";
}

void explain(MenuButton& button, const Player& player, const BuildRecord& building) {
    switch (button.action) {
        case Act::Collect: return showStock(button, player, building);
        case Act::RequestTroops: return showRequest(button, player, building);
        case Act::SwitchAttack: button.label = attackModeOf(building); return;
        case Act::BoostLeft:
            // actionsFor offers BoostLeft only when boostOf finds a boost for this building, so
            // the result can be dereferenced.
            button.figure = getFormatTimeStrBySec(boostOf(player.accelerateTimerList, building.serverId)->lastTime);
            return;
        case Act::RearmAll:
            // Without broken traps the sum is 0 and pricedButton has set no price. This is why
            // explain has to run after the pricing.
            button.idle = !button.price;
            if (button.idle) button.hint = "陷阱完好";
            return;
        default: return;
    }
}

MenuButton buttonOf(const Player& player, const BuildRecord& building, BuildAction action) {
    MenuButton button = pricedButton(player, action, priceOf(player, building, action));
    // pricedButton doesn't know the building and has taken the icon for type 0, so the icon is
    // chosen again by type.
    button.icon = iconOf(action, building.bId);
    explain(button, player, building);
    return button;
}

struct RowPrice {
    bool blocked = false;  // a wall needs a higher town hall
    int gold = 0, water = 0;
    bool waterWillDo = true;
};

// Adds up the next level of each wall, skipping unknown ids and walls without a next level. Next
// prices of 1000 gold without water and 2000 gold or 2000 water give 3000 gold, and waterWillDo
// turns false because one wall can't be paid in water.
RowPrice rowPrice(const Player& player, std::span<const int> walls) {
    RowPrice sum;
    for (const int id : walls) {
        const BuildRecord* wall = player.buildModel.find(id);
        const BuildRow* next = wall ? nextRow(*wall) : nullptr;
        if (!next) continue;
        // One wall that needs a higher town hall blocks the whole row, whatever the others cost.
        if (player.buildModel.townHallLevel() < next->NeedCampLevel) return {.blocked = true};
        sum.gold += next->CostGold;
        sum.water += next->CostHolyWater;
        sum.waterWillDo &= next->CostHolyWater > 0;
    }
    return sum;
}

}  // namespace

MenuButtons get_choose_build_btn(const Player& player, const BuildRecord& building) {
    MenuButtons buttons;
    for (const BuildAction action : actionsFor(player, building)) buttons.push_back(buttonOf(player, building, action));
    return buttons;
}

MenuButtons get_line_wall_btn(const Player& player, std::span<const int> walls, bool editing) {
    if (editing) return {plainButton(Act::PutAway), plainButton(Act::RotateRow)};
    MenuButtons buttons{plainButton(Act::RotateRow)};
    const RowPrice price = rowPrice(player, walls);
    if (price.blocked || price.gold + price.water == 0) return buttons;
    // The sums are compared with the storage room, not with what the player holds. A purse that
    // falls short still gets the button, marked as lacking by pricedButton.
    const Purse room = getAllRam(player.buildModel.buildList);
    if (price.gold < room[0]) buttons.push_back(pricedButton(player, Act::UpgradeRowWithGold, {GOLD, price.gold}));
    if (price.waterWillDo && price.water < room[1])
        buttons.push_back(pricedButton(player, Act::UpgradeRowWithWater, {WATER, price.water}));
    return buttons;
}

// A null building stands for the removing mode, which gets a single button to end it. Obstacles
// keep the buttons of the own village, prices included, and a wall can also select its row.
MenuButtons get_edit_choose_btn(const Player& player, const BuildRecord* building) {
    if (!building) return {plainButton(Act::EndRemoving)};
    const BuildRow* row = building->configData();
    if (row && row->Type == OBSTACLE_CATEGORY) return get_choose_build_btn(player, *building);
    if (building->bId == WALL) return {plainButton(Act::PutAway), plainButton(Act::ChooseRow)};
    return {plainButton(Act::PutAway)};
}

MenuButtons get_watch_build_btn(const BuildRecord& building) {
    const BuildRow* row = building.configData();
    // The comparison relies on the numeric order of the categories: those from DECORATION_CATEGORY
    // up tell nothing, nor does a building of level 0.
    const bool tells = row && row->Type < DECORATION_CATEGORY && building.lev > 0;
    return tells ? MenuButtons{plainButton(Act::Info)} : MenuButtons{};
}

std::string getMenuBuildLbl(const BuildRecord& building) {
    const BuildRow* row = building.configData();
    return row ? row->Name + "(" + std::to_string(building.lev) + "级)" : "";
}
