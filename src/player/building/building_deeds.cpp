/*
 * Carries out the player's building deeds on a Village in memory and works out their prices,
 * refunds and losses. Checks come first, then the payment, then the changes to records, and this
 * order is what lets an early return leave the village untouched. A running job lives in its
 * record as seconds left, which stopping, finishing and refunding read to tell an upgrade from a
 * removal. Goods and refunds go back through allocResourse, so the room in the storages decides
 * how much of them arrives.
 */
#include "player/building/building_deeds.h"

#include <algorithm>
#include <utility>

#include "common/constants_battle.h"
#include "common/constants_rules.h"
#include "common/gem_price.h"
#include "common/level_row.h"
#include "player/army/training.h"
#include "player/reward/arrivals.h"

namespace {

int hutsOf(const Village& village) { return getBuildCountAndMax(village.buildModel, BUILDER_HUT).count; }

// Whether this resource can pay for the level. Low walls cost gold only: that their price in water is 0 doesn't make
// them free.
bool takesMoney(const BuildRow& next, int moneyType) {
    // The second half lets a level that is free in its own currency pass with whatever moneyType
    // was asked for.
    return priceOf(next, moneyType).amount > 0 || priceOf(next).amount == 0;
}

bool keepsGoods(const BuildRecord& record) { return resourceOfProducer(record.bId) || record.bId == CLAN_CASTLE; }

// An upgrade first collects what the building holds. What the storages have no room for is lost.
void emptyOut(Village& village, BuildRecord& record, Purse* moved) {
    if (!keepsGoods(record)) return;
    collect(village, record.serverId, moved);
    // `collect` leaves in the building what found no room, so the rest has to be wiped here or it
    // would survive the upgrade.
    record.gold = record.water = record.oil = 0;
}

// Gives back the price of all units still queued. The entries are taken out of the queue before
// the first refund, and the loop runs over the removed list, which lives until the loop ends. A
// building without a queue is left alone.
void stopProduction(Village& village, int building) {
    ProductionQueue* queue = queueOf(village, building);
    if (!queue) return;
    for (const auto& entry : std::exchange(queue->entries, {}))
        allocResourse(village, priceOfUnits(village, entry.type, entry.num));
}

int leastLevelToBoost(int buildType) { return buildType == GOLD_MINE || buildType == WATER_COLLECTOR ? 5 : 1; }

// A build time of 0 raises the level at once, so a new building can go from 0 to 1 without ever
// being under construction. Callers have to ask isUpgrading afterwards instead of assuming that a
// job runs.
void start(BuildRecord& record, int seconds) {
    if (seconds > 0)
        record.upgradeTime = seconds;
    else
        raiseLevel(record);
}

// The cells covered with the anchor at `pos`, which needn't be where the building stands, so a
// move can be tried before it is made. The helper is given a number of cells: a CoverRect of 3
// asks for 9. Without a design row the result is empty.
std::vector<int> footprint(const BuildRecord& record, int pos) {
    const BuildRow* row = record.configData();
    return row ? getRangeNumByNumAndRange(pos, row->CoverRect * row->CoverRect) : std::vector<int>{};
}

}  // namespace

void raiseLevel(BuildRecord& record) {
    ++record.lev;
    record.upgradeTime = 0;
}

Missing placeBuilding(Village& village, int buildType, int pos, int serverId) {
    if (const auto missing = checkBuild(village.buildModel, buildType)) return missing;
    // The dereference relies on checkBuild having turned down a type that has no row for level 1.
    const BuildRow& row = *g_CSVHashConfig.build.find(levelRow(buildType, 1));
    // A hut is priced by the number of huts, not by its row. This must be worked out before the
    // new record goes into the list, or the hut could count towards its own price.
    const Cost price = buildType == BUILDER_HUT ? builderHutPrice(hutsOf(village)) : priceOf(row);
    if (const auto missing = checkResourseEnough(village, price)) return missing;
    // An index already in use is refused too, because `buildList[serverId]` below would then
    // return the existing building and overwrite it.
    if (village.buildModel.find(serverId) || !fits(village.buildModel.buildList, row, pos)) return {Missing::Place};

    costResourse(village, price);
    BuildRecord& record = village.buildModel.buildList[serverId];
    record.serverId = serverId;
    record.bId = buildType;
    record.pos = pos;
    start(record, getSecByDHMS(row.CostTime));
    return {};
}

Missing moveBuildings(Village& village, std::span<const p_building_pos> places) {
    std::map<int, int> target;
    for (const auto& place : places) {
        const BuildRecord* record = village.buildModel.find(place.index);
        const BuildRow* row = record ? record->configData() : nullptr;
        if (!row || row->Type == OBSTACLE_CATEGORY) return {Missing::Unknown};
        // If an index is listed twice, its last place wins, though both places must lie on the
        // grid.
        target[place.index] = getNumByMapPoint(place.pos_x, place.pos_y);
        if (!standsOnGrid(*row, target[place.index])) return {Missing::Place};
    }

    // One slot more than there are cells, so a cell numbered gridWidth * gridWidth is still a
    // valid index.
    std::vector<bool> taken(gridWidth * gridWidth + 1);
    // Buildings that stay block their cells, while those that move don't block their old ones,
    // which is what makes a swap possible. The targets are marked as they are tested, so two moved
    // buildings can't claim the same cell. Positions are written after all of them have passed.
    for (const auto& [id, record] : village.buildModel.buildList)
        if (!target.contains(id))
            for (const int cell : footprint(record, record.pos)) taken[cell] = true;
    for (const auto& [id, pos] : target)
        for (const int cell : footprint(*village.buildModel.find(id), pos)) {
            if (taken[cell]) return {Missing::Place};
            taken[cell] = true;
        }
    for (const auto& [id, pos] : target) village.buildModel.find(id)->pos = pos;
    return {};
}

Missing startUpgrade(Village& village, int serverId, int moneyType, Purse* moved) {
    BuildRecord* record = village.buildModel.find(serverId);
    if (!record || (moneyType && record->bId != WALL)) return {Missing::Unknown};
    if (const auto missing = checkBuildUpgrade(village.buildModel, *record)) return missing;
    const BuildRow& next = *nextRow(*record);
    if (!takesMoney(next, moneyType)) return {Missing::Unknown};
    // Paying comes before emptying: goods inside the building can't help to pay, but the payment
    // makes room for them. With 900 of 1000 stored, a price of 500 and 400 in the building, the
    // storage goes to 400 and then 800. The other way round, 300 would be lost.
    if (const auto missing = spend(village, priceOf(next, moneyType))) return missing;

    emptyOut(village, *record, moved);
    stopProduction(village, serverId);
    // A running boost ends here without compensation, even if the level takes no time. This keeps
    // to the rule in startBoosts that a building under upgrade has no boost.
    village.accelerateTimerList.erase(serverId);
    start(*record, getSecByDHMS(next.CostTime));
    return {};
}

Purse lossOfUpgrade(const Village& village, int serverId) {
    const BuildRecord* record = village.buildModel.find(serverId);
    const BuildRow* next = record ? nextRow(*record) : nullptr;
    // The payment is tried on a copy, so the room measured below is what startUpgrade would find
    // after paying, and the real village stays as it is.
    Village later = village;
    if (!next || spend(later, priceOf(*next))) return {};
    Purse room = roomIn(later), lost{};
    if (record->bId == CLAN_CASTLE)
        for (const int resource : {GOLD, WATER, OIL}) takeIn(room, {resource, record->stock(resource)}, lost);
    // `room` shrinks as amounts are taken in, so the entries compete for it. With room for 100,
    // refunds of 80 and 50 of the same resource lose 30.
    if (const ProductionQueue* queue = queueOf(village, serverId))
        for (const auto& entry : queue->entries) takeIn(room, priceOfUnits(village, entry.type, entry.num), lost);
    return lost;
}

// Keeps the given order and drops unknown indexes, other buildings, walls that can't rise and
// repeats, so 5, 5, 7 becomes 5, 7. Without the last rule a wall would be priced and raised twice.
std::vector<int> upgradableWalls(const Village& village, std::span<const int> walls) {
    std::vector<int> chosen;
    for (const int id : walls) {
        const BuildRecord* wall = village.buildModel.find(id);
        const bool rises = wall && wall->bId == WALL && wall->lev < topWallLevel && nextRow(*wall);
        if (rises && std::ranges::find(chosen, id) == chosen.end()) chosen.push_back(id);
    }
    return chosen;
}

Cost lineWallPrice(const Village& village, std::span<const int> walls, int moneyType) {
    Cost sum{moneyType, 0};
    // Filtering here lets callers pass a raw selection. A list that is filtered already comes
    // through unchanged.
    for (const int id : upgradableWalls(village, walls))
        sum.amount += priceOf(*nextRow(*village.buildModel.find(id)), moneyType).amount;
    return sum;
}

Missing raiseWalls(Village& village, std::span<const int> walls, int moneyType) {
    if (moneyType != GOLD && moneyType != WATER) return {Missing::Unknown};
    const auto rising = upgradableWalls(village, walls);
    if (rising.empty()) return {Missing::TopLevel};
    // The whole line is checked before the one payment, so either all these walls rise or none
    // does.
    for (const int id : rising) {
        const BuildRecord& wall = *village.buildModel.find(id);
        if (const auto missing = checkBuildUpgrade(village.buildModel, wall)) return missing;
        if (!takesMoney(*nextRow(wall), moneyType)) return {Missing::Unknown};
    }
    if (const auto missing = spend(village, lineWallPrice(village, rising, moneyType))) return missing;
    // Unlike startUpgrade, this raises the level directly, whatever build time the row names.
    for (const int id : rising) raiseLevel(*village.buildModel.find(id));
    return {};
}

Missing stopUpgrade(Village& village, int serverId) {
    BuildRecord* record = village.buildModel.find(serverId);
    if (!record || !record->isUpgrading()) return {Missing::Unknown};
    // The refund must be read first: refundOf needs the running upgradeTime, and for a building at
    // level 0 the erase below destroys the record.
    const Cost refund = refundOf(*record);
    if (record->lev == 0)
        village.buildModel.buildList.erase(serverId);
    else
        record->upgradeTime = 0;
    allocResourse(village, refund);
    return {};
}

Missing startRemoval(Village& village, int serverId) {
    BuildRecord* record = village.buildModel.find(serverId);
    if (!record) return {Missing::Unknown};
    if (const auto missing = checkRemoval(village.buildModel, *record)) return missing;
    const BuildRow& row = *record->configData();
    if (const auto missing = spend(village, removalPriceOf(row))) return missing;
    record->removeTime = getSecByDHMS(row.CostTime);
    return {};
}

Missing stopRemoval(Village& village, int serverId) {
    BuildRecord* record = village.buildModel.find(serverId);
    // A removal whose time has run down to 0 no longer counts as running, so it can't be stopped
    // while it waits for the server.
    if (!record || !record->isRemoving()) return {Missing::Unknown};
    allocResourse(village, refundOf(*record));
    record->removeTime.reset();
    return {};
}

Cost refundOf(const BuildRecord& record) {
    // An upgrade is priced by the row of the level it leads to, which for a new building is level
    // 1. Halving drops the odd unit: 251 gives back 125.
    const BuildRow* row = record.isUpgrading() ? nextRow(record) : record.configData();
    if (!row) return {};
    if (!record.isUpgrading()) return removalPriceOf(*row);
    const Cost price = priceOf(*row);
    return {price.type, price.amount / 2};
}

int finishPrice(const BuildRecord& record) {
    return countTimeNeedGem(record.isUpgrading() ? record.upgradeTime : record.removeTime.value_or(0));
}

Missing finishJob(Village& village, int serverId) {
    BuildRecord* record = village.buildModel.find(serverId);
    if (!record || !(record->isUpgrading() || record->isRemoving())) return {Missing::Unknown};
    // The price has to be taken while the job still runs, because both branches below wipe its
    // time.
    if (const auto missing = spend(village, {GEM, finishPrice(*record)})) return missing;
    if (record->isUpgrading())
        raiseLevel(*record);
    else
        record->removeTime = 0;  // the server still has to say what lay under it
    return {};
}

bool holdsGoods(const BuildRecord& record) { return keepsGoods(record) && (record.gold || record.water || record.oil); }

Missing collect(Village& village, int serverId, Purse* moved) {
    BuildRecord* record = village.buildModel.find(serverId);
    if (!record || record->lev < 1 || !keepsGoods(*record)) return {Missing::Unknown};
    auto& buildings = village.buildModel.buildList;
    for (const int resource : {GOLD, WATER, OIL}) {
        // What finds no room stays in the building. With 500 inside and room for 300, 200 remain
        // and `moved` grows by 300. The index into the purse relies on GOLD, WATER and OIL being
        // consecutive.
        const int before = record->stock(resource);
        const int left = allocResourse(buildings, resource, before);
        record->stock(resource) = left;
        if (moved) (*moved)[resource - GOLD] += before - left;
    }
    // The started fraction of a unit is given up with each successful collection.
    record->unstocked = 0;
    resetPlayerResourse(village);
    return {};
}

// Leaves out buildings that startBoosts would refuse as too low, upgrading or already boosted,
// since a single one of them would make it refuse the whole list.
std::vector<int> boostable(const Village& village, int buildType) {
    std::vector<int> chosen;
    for (const auto& [id, record] : village.buildModel.buildList)
        if (record.bId == buildType && record.lev >= leastLevelToBoost(buildType) && !record.isUpgrading() &&
            !boostOf(village.accelerateTimerList, id))
            chosen.push_back(id);
    return chosen;
}

namespace {

int boostPrice(const Village& village, const BuildRecord& record) {
    const auto& open = village.activeOpenState;
    if (record.bId == SPELL_FACTORY) return get_fs_speedup_dem(record.bId, open);
    if (record.bId == BARRACK || record.bId == DARK_BARRACKS) return get_by_speedup_dem(record.bId, open);
    // Producers are priced by level too, the army buildings above by type alone.
    return get_zy_speedup_dem(record.lev, record.bId, open);
}

}  // namespace

int boostPrice(const Village& village, std::span<const int> buildings) {
    int price = 0;
    for (const int id : buildings)
        if (const BuildRecord* record = village.buildModel.find(id)) price += boostPrice(village, *record);
    return price;
}

Missing startBoosts(Village& village, std::span<const int> buildings) {
    for (const int id : buildings) {
        const BuildRecord* record = village.buildModel.find(id);
        if (!record || record->lev < 1 || !boostKind(record->bId).seconds) return {Missing::Unknown};
        // The answer carries the type and the level it needs: a gold mine at level 4 gives
        // GOLD_MINE and 5.
        if (const int least = leastLevelToBoost(record->bId); record->lev < least)
            return {Missing::Building, record->bId, least};
        if (record->isUpgrading() || boostOf(village.accelerateTimerList, id)) return {Missing::Busy};
    }
    if (const auto missing = spend(village, {GEM, boostPrice(village, buildings)})) return missing;
    for (const int id : buildings)
        analysisAccelerate(village.accelerateTimerList, id, village.buildModel.find(id)->bId, village.serverTick);
    return {};
}

std::vector<int> getAllBrokeBombList(const Build_Model& model) {
    std::vector<int> broken;
    for (const auto& [id, record] : model.buildList) {
        const BuildRow* row = record.isBroke() ? record.configData() : nullptr;
        if (row && row->Type == TRAP_CATEGORY) broken.push_back(id);
    }
    return broken;
}

// Costs are summed per resource before the check, since prices that are affordable one by one may
// not be together: 100 gold covers either of two repairs at 60, but not both. A building listed
// twice is refused.
Missing mend(Village& village, std::span<const int> buildings) {
    Purse sums{};
    for (const int id : buildings) {
        const BuildRecord* record = village.buildModel.find(id);
        if (!record || !record->configData() || std::ranges::count(buildings, id) > 1) return {Missing::Unknown};
        const Cost price = repairPriceOf(*record);
        // A price in something other than the three storable resources is left out, which also
        // keeps the index within the purse.
        if (price.type >= GOLD && price.type <= OIL) sums[price.type - GOLD] += price.amount;
    }
    for (const int resource : {GOLD, WATER, OIL})
        if (const auto missing = checkResourseEnough(village, {resource, sums[resource - GOLD]})) return missing;

    for (const int resource : {GOLD, WATER, OIL}) costResourse(village, {resource, sums[resource - GOLD]});
    for (const int id : buildings) {
        BuildRecord& record = *village.buildModel.find(id);
        record.state = withBit(record.state, brokenBit, false);
        // Ammunition is refilled for all listed buildings, whether or not they were broken.
        record.bulletCount = ammunitionOf(*record.configData());
    }
    return {};
}

Missing switchAttackMode(Village& village, int serverId) {
    BuildRecord* record = village.buildModel.find(serverId);
    if (!record || !hasTwoModes(record->bId)) return {Missing::Unknown};
    // Flipping the bit moves weaponType between 1 and 2, so a second call restores the first mode.
    record->state ^= secondAttackBit;
    return {};
}

Purse tombstoneGain(const Build_Model& model) {
    Purse gain{};
    for (const auto& tombstone : model.tombList) {
        if (tombstone.type == 1)
            gain[WATER - GOLD] += jq_config_tomb_price1;
        else
            gain[OIL - GOLD] += jq_config_tomb_price2;
    }
    return gain;
}

void clearTombstones(Village& village) {
    // The gain is computed from the list, so it must be read before the list is cleared.
    const Purse gain = tombstoneGain(village.buildModel);
    village.buildModel.tombList.clear();
    for (const int resource : {WATER, OIL}) allocResourse(village, {resource, gain[resource - GOLD]});
}
