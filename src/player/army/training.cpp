/*
 * Trains troops in barracks, each with its own queue, and reckons prices, status and remaining
 * time for spells as well. canAddSoldier has to come before queueSoldiers, which queues and pays
 * without a check of its own. runProduce then sends finished units to the camps as far as their
 * shared housing allows. finishQueue empties a queue at once and leaves the question of room to
 * canFinishQueue.
 */
#include "player/army/training.h"

#include <algorithm>

#include "player/building/storage_rules.h"
#include "player/village.h"

namespace {

// Null for a barracks that isn't built yet.
const BuildRow* standingRow(const BuildRecord* barracks) {
    return barracks && barracks->lev > 0 ? barracks->configData() : nullptr;
}

// None when troops that came home have overfilled the camps.
int freeHousing(const Village& village) {
    // With 200 places and 210 taken this is 0, not -10. runProduce also counts on it, as a
    // negative room there means that it hasn't been reckoned yet.
    return std::max(getTotalTroopCapacity(village) - getCurTroopCapacity(village), 0);
}

Delivery deliver(Village& village, Barrack& barrack, int count) {
    // Copied before finishHead changes the entry. The queue mustn't be empty.
    const int type = barrack.troopQueue.entries.front().type;
    barrack.troopQueue.finishHead(count, village.milliseconds());
    addTroops(village.armyCampMgr.troopList, type, count, getTechnologyLevelByType(village.labMgr, type));
    return {barrack.serverID, type, count};
}

// To make one of a kind.
std::optional<int> secondsFor(const LabMgr& lab, int type) {
    // Nothing comes back for a type that is neither spell nor troop, or that has no config row at
    // its present level.
    if (const SpellRow* spell = isSpell(type) ? getSpellConfigInfo(lab, type) : nullptr) return spell->cost_sec;
    if (const SoldierRow* soldier = isTroop(type) ? getSoldierInfo(lab, type) : nullptr) return soldier->train_sec;
    return {};
}

}  // namespace

Cost priceOfUnits(const Village& village, int type, int count) {
    // Generic, because soldier and spell rows are different types that share these two fields.
    // Without a row the cost is empty.
    const auto price = [count](const auto* row) {
        return row ? Cost{row->cost_type, row->cost_value * count} : Cost{};
    };
    return isSpell(type) ? price(getSpellConfigInfo(village.labMgr, type))
                         : price(getSoldierInfo(village.labMgr, type));
}

std::optional<ProductionStatus> currentWork(const Village& village, const ProductionQueue& queue, int building) {
    const auto seconds = queue.entries.empty() ? std::nullopt : secondsFor(village.labMgr, queue.entries.front().type);
    if (!seconds) return {};
    const BuildRecord* record = village.buildModel.find(building);
    // The boost depends on the kind of building; one that isn't found counts as a barracks.
    const auto boost = boostSpan(village.accelerateTimerList, building, record ? record->bId : BARRACK);
    // Config times are seconds, queue times milliseconds.
    return headStatus(queue, *seconds * 1000LL, boost, village.milliseconds());
}

int secondsOfWork(const Village& village, const ProductionQueue& queue, int building) {
    const auto head = currentWork(village, queue, building);
    // Adds full times to what is left of the first unit. With 20 seconds left on the first of 3
    // units at 60, and 2 more at 30, that is 20 + 120 + 60 = 200. This is work, so a boost doesn't
    // shorten it.
    return head ? secondsLeft(queue, *head, [&](int type) { return secondsFor(village.labMgr, type).value_or(0); }) : 0;
}

int getBarrackTotalCapacity(const Village& village, int serverId) {
    const BuildRecord* record = village.buildModel.find(serverId);
    const BuildRow* row = record ? record->configData() : nullptr;
    return row ? functionValue(*row, TroopHousing) : 0;
}

int getCurTrainingNum(const Village& village, const Barrack& barrack) {
    int housing = 0;
    // Counts places, not units: 5 units of housing 2 and 3 of housing 4 take 22.
    for (const auto& entry : barrack.troopQueue.entries) housing += housingOf(village, entry.type) * entry.num;
    return housing;
}

// The first reason that applies is the one returned; price comes last, so a player isn't sent for
// resources while something else stands in the way.
Missing canAddSoldier(const Village& village, int serverId, int type, int count) {
    const BuildRecord* building = village.buildModel.find(serverId);
    const BuildRow* row = standingRow(building);
    const SoldierRow* soldier = getSoldierInfo(village.labMgr, type);
    if (!row || !soldier || count < 1) return {Missing::Unknown};
    if (building->isUpgrading()) return {Missing::Busy};
    if (soldier->level == 0) return {Missing::Research, type};
    if (!makes(*row, type)) return {Missing::Level, building->bId, levelThatMakes(building->bId, type)};
    const Barrack* barrack = village.barrackMgr.getBarrack(serverId);
    // A barracks without an entry in the manager counts as one with an empty queue.
    const long long queued = barrack ? getCurTrainingNum(village, *barrack) : 0;
    // A capacity of 20 with 14 queued takes three more of housing 2, but not four. The 64-bit
    // product keeps a large count from overflowing.
    if (getBarrackTotalCapacity(village, serverId) < queued + 1LL * soldier->housing_space * count)
        return {Missing::Place};
    return checkResourseEnough(village, {soldier->cost_type, soldier->cost_value * count});
}

void queueSoldiers(Village& village, int serverId, int type, int count) {
    // Makes the entry if there is none yet. Its serverID is then set, because status, boosts and
    // deliveries go by it.
    Barrack& barrack = village.barrackMgr.barrackList[serverId];
    barrack.serverID = serverId;
    barrack.troopQueue.add(type, count, village.milliseconds());
    costResourse(village, priceOfUnits(village, type, count));
}

void unqueueSoldiers(Village& village, int serverId, int type, int count) {
    Barrack* barrack = village.barrackMgr.getBarrack(serverId);
    if (barrack) allocResourse(village, priceOfUnits(village, type, barrack->troopQueue.take(type, count)));
}

std::optional<ProductionStatus> getCurTrainSoldier(const Village& village, const Barrack& barrack) {
    return currentWork(village, barrack.troopQueue, barrack.serverID);
}

// Gives at most one unit from each barracks a call, so the pace of the calls limits the output.
std::vector<Delivery> runProduce(Village& village) {
    std::vector<Delivery> delivered;
    int room = -1;  // reckoned once the first unit is done
    for (auto& [id, barrack] : village.barrackMgr.barrackList) {
        const auto head = getCurTrainSoldier(village, barrack);
        if (!head || !head->isCompleted) continue;
        if (room < 0) room = freeHousing(village);
        const int housing = housingOf(village, head->type);
        // A unit that doesn't fit holds up only its own barracks. With room for 5 and finished
        // units of 4, 3 and 1, the first and the third leave.
        if (housing > room) continue;
        // The camps are measured once a call, so each delivery has to be subtracted here or the
        // next barracks would count the same places again.
        room -= housing;
        delivered.push_back(deliver(village, barrack, 1));
    }
    return delivered;
}

int trainingSeconds(const Village& village, const Barrack& barrack) {
    return secondsOfWork(village, barrack.troopQueue, barrack.serverID);
}

Missing canFinishQueue(const Village& village, const Barrack& barrack) {
    return getCurTrainingNum(village, barrack) > freeHousing(village) ? Missing{Missing::Place} : Missing{};
}

std::vector<Delivery> finishQueue(Village& village, Barrack& barrack) {
    std::vector<Delivery> delivered;
    // Makes one Delivery for each entry, not for each unit.
    while (!barrack.troopQueue.entries.empty())
        delivered.push_back(deliver(village, barrack, barrack.troopQueue.entries.front().num));
    return delivered;
}

int getTotalTrainingHouseSpace(const Village& village) {
    int housing = 0;
    for (const auto& [id, barrack] : village.barrackMgr.barrackList) housing += getCurTrainingNum(village, barrack);
    return housing;
}

std::vector<int> getAllArmyBuildList(const Village& village) {
    std::vector<int> buildings;
    // Going by kind first groups the list; within a kind the order is that of buildList.
    for (const int type : {BARRACK, SPELL_FACTORY, DARK_BARRACKS})
        for (const auto& [id, record] : village.buildModel.buildList)
            if (record.bId == type && record.lev > 0 && !record.isUpgrading()) buildings.push_back(id);
    return buildings;
}

int neighbourArmyBuild(const Village& village, int serverId, int step) {
    const auto buildings = getAllArmyBuildList(village);
    const auto at = std::ranges::find(buildings, serverId);
    const auto count = std::ssize(buildings);
    // Adding the count keeps the index from going negative: from place 0 of 4, a step of -1 gives
    // (0 - 1 + 4) % 4 = 3. An empty list returns 0 before the modulo is reached.
    return at == buildings.end() ? 0
                                 : buildings[static_cast<std::size_t>((at - buildings.begin() + step + count) % count)];
}
