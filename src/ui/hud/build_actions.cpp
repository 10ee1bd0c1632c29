#include "ui/hud/build_actions.h"

#include "player/building/building_rules.h"
#include "player/player.h"

namespace {

using Act = BuildAction;
using Actions = std::vector<BuildAction>;

constexpr int firstBoostLevel = 5;  // of mines and mints
constexpr int firstWaterWallLevel = 6;

Actions idleActions(int buildType) {
    switch (buildType) {
        case TOWN_HALL:
        case GOLD_STORAGE:
        case WATER_STORAGE:
        case OIL_STORAGE:
        case ARMY_CAMP:
        case CANNON:
        case MORTAR:
        case ARROW_TOWER:
        case AIR_DEFENSE:
        case MAGE_TOWER:
        case HIDDEN_TOWER: return {Act::Upgrade};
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
        case BOMB:
        case LARGE_BOMB:
        case AIR_BOMB:
        case HOMING_AIR_MINE: return {Act::Upgrade, Act::Rearm, Act::RearmAll};
        case FLING_TRAP:
        case OPEN_TRAP: return {Act::Rearm, Act::RearmAll};
        default: return {};
    }
}

Actions busyActions(int buildType) {
    switch (buildType) {
        case CLAN_CASTLE: return {Act::Clan};
        case HERO_HALL: return {Act::Garrison, Act::DevelopHero};
        default: return {};
    }
}

Actions actionsByType(const BuildRecord& building) {
    if (building.bId == CLAN_CASTLE && building.isBroke()) return {Act::Repair};
    return building.isUpgrading() ? busyActions(building.bId) : idleActions(building.bId);
}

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
        case Act::Reload: return building.bulletCount != ammunitionOf(*building.configData());
        case Act::Upgrade:
        case Act::UpgradeWithGold: return nextRow(building);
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
    for (BuildAction action : actionsByType(building)) {
        if (!isOffered(player, building, action)) continue;
        const bool boosted = action == Act::Boost && boostOf(player.accelerateTimerList, building.serverId);
        actions.push_back(boosted ? Act::BoostLeft : action);
    }
    if (building.isUpgrading()) actions.insert(actions.end(), {Act::FinishNow, Act::CancelUpgrade});
    return actions;
}
