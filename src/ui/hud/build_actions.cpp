/*
 * Works out which actions a building offers, and in what order. A building without a config row,
 * an obstacle and a decoration are settled at once. For the rest a list is chosen by type and
 * state, and isOffered then drops what the player or the building can't use now. The order within
 * the lists is the order of the buttons.
 */
#include "ui/hud/build_actions.h"

#include "player/building/building_rules.h"
#include "player/player.h"

namespace {

using Act = BuildAction;
using Actions = std::vector<BuildAction>;

constexpr int firstBoostLevel = 5;  // of mines and mints
constexpr int firstWaterWallLevel = 6;

Actions idleActions(int buildType, bool isTrap) {
    switch (buildType) {
        case CLAN_CASTLE: return {Act::Upgrade, Act::Collect, Act::Clan, Act::RequestTroops};
        case GOLD_MINE:
        case WATER_COLLECTOR:
        case OIL_DRILL: return {Act::Boost, Act::BoostAll, Act::Upgrade, Act::Collect};
        case BARRACK:
        case DARK_BARRACKS: return {Act::Boost, Act::BoostAll, Act::Upgrade, Act::Train};
        case LABORATORY: return {Act::Upgrade, Act::Research};
        case SPELL_FACTORY: return {Act::Boost, Act::Upgrade, Act::Spells};
        case HERO_HALL: return {Act::Upgrade, Act::Garrison, Act::DevelopHero};
        case SMITHY: return {Act::Smithy};
        case WALL: return {Act::ChooseRow, Act::UpgradeWithGold, Act::UpgradeWithWater};
        case CROSSBOW_TOWER:
        case FIRE_TOWER: return {Act::Upgrade, Act::Reload, Act::SwitchAttack};
        default: return isTrap ? Actions{Act::Upgrade, Act::Rearm, Act::RearmAll} : Actions{Act::Upgrade};
    }
}

Actions busyActions(int buildType) {
    switch (buildType) {
        case CLAN_CASTLE: return {Act::Clan};
        case HERO_HALL: return {Act::Garrison, Act::DevelopHero};
        default: return {};
    }
}

// A broken clan castle offers Repair in place of its usual list, even while it upgrades.
Actions actionsByType(const BuildRecord& building, bool isTrap) {
    if (building.bId == CLAN_CASTLE && building.isBroke()) return {Act::Repair};
    return building.isUpgrading() ? busyActions(building.bId) : idleActions(building.bId, isTrap);
}

// The level limit holds for gold mines and water collectors: no boost at level 4, a boost from 5
// on. Other buildings pass at any level.
bool mayBoost(const BuildRecord& building) {
    const bool ripens = building.bId == GOLD_MINE || building.bId == WATER_COLLECTOR;
    return !ripens || building.lev >= firstBoostLevel;
}

bool isOffered(const Player& player, const BuildRecord& building, BuildAction action) {
    switch (action) {
        case Act::Boost: return mayBoost(building);
        case Act::BoostAll: return mayBoost(building) && !boostOf(player.accelerateTimerList, building.serverId);
        case Act::Rearm: return building.isBroke();
        case Act::RequestTroops: return player.clanData.has_value();
        // The config row can be dereferenced because actionsFor has already returned for a
        // building without one.
        case Act::Reload: return building.bulletCount != ammunitionOf(*building.configData());
        case Act::Upgrade:
        case Act::UpgradeWithGold: return nextRow(building);
        // A wall of level 5 takes gold alone; from level 6 on water is offered too, as long as
        // there is a next level.
        case Act::UpgradeWithWater: return nextRow(building) && building.lev >= firstWaterWallLevel;
        default: return true;
    }
}

}  // namespace

Actions actionsFor(const Player& player, const BuildRecord& building) {
    const BuildRow* row = building.configData();
    if (!row) return {};
    if (row->Type == OBSTACLE_CATEGORY) return {building.isRemoving() ? Act::CancelRemoval : Act::Remove};
    if (row->Type == DECORATION_CATEGORY) return building.isRemoving() ? Actions{} : Actions{Act::Sell};

    Actions actions;
    if (building.lev > 0) actions.push_back(Act::Info);
    for (BuildAction action : actionsByType(building, row->Type == TRAP_CATEGORY)) {
        if (!isOffered(player, building, action)) continue;
        // A running boost turns Boost into BoostLeft in the same place, while isOffered has left
        // BoostAll out.
        const bool boosted = action == Act::Boost && boostOf(player.accelerateTimerList, building.serverId);
        actions.push_back(boosted ? Act::BoostLeft : action);
    }
    // An upgrading gold mine of level 3 ends up with Info, FinishNow and CancelUpgrade, as
    // busyActions gives it nothing.
    if (building.isUpgrading()) actions.insert(actions.end(), {Act::FinishNow, Act::CancelUpgrade});
    return actions;
}
