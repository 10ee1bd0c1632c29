#include "player/village_time.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "player/army/spells.h"
#include "player/building/building_deeds.h"
#include "player/building/storage_rules.h"

namespace {

bool produceAll(Village& village, int seconds) {
    bool grew = false;
    for (auto& [id, record] : village.buildModel.buildList)
        if (resourceOfProducer(record.bId) && record.lev > 0 && !record.isUpgrading())
            grew |= produce(record, workSeconds(village.accelerateTimerList, id, seconds));
    return grew;
}

bool hasRoomFor(const Village& village, int type) {
    return getCurTroopCapacity(village) + housingOf(village, type) <= getTotalTroopCapacity(village);
}

// Seconds until something ends. A boost that runs out can only make that later, so nothing is missed.
int secondsToNextEnd(const Village& village, std::int64_t until, Jobs jobs) {
    double next = static_cast<double>(until - village.serverTick);
    if (next <= 1) return 1;
    const auto consider = [&](double seconds) { next = std::min(next, std::max(std::ceil(seconds), 1.0)); };
    for (const auto& [id, record] : village.buildModel.buildList) {
        if (jobs == Jobs::Wait) break;
        if (record.isUpgrading()) consider(record.upgradeTime);
        if (record.isRemoving()) consider(*record.removeTime);
    }
    for (const auto& [id, barrack] : village.barrackMgr.barrackList) {
        const auto head = getCurTrainSoldier(village, barrack);
        if (head && !head->isCompleted) consider(head->endsIn / 1000);
        if (head && head->isCompleted && hasRoomFor(village, head->type)) consider(1);
    }
    if (const auto head = getCurCreatingSpell(village)) consider(head->endsIn / 1000);
    if (const auto research = getCurUpgradeTech(village)) consider(research->endsIn / 1000);
    return static_cast<int>(std::min(next, 1e9));
}

void endJobs(Village& village, int seconds, Passed& passed) {
    for (auto& [id, record] : village.buildModel.buildList) {
        if (record.isUpgrading() && (record.upgradeTime -= seconds) <= 0) {
            raiseLevel(record);
            passed.upgraded.push_back(id);
        }
        if (record.isRemoving() && (*record.removeTime -= seconds) <= 0) {
            record.removeTime = 0;
            passed.removals.push_back(id);
        }
    }
}

}  // namespace

Passed passTime(Village& village, std::int64_t until, Jobs jobs) {
    Passed passed;
    while (village.serverTick < until) {
        const int seconds = secondsToNextEnd(village, until, jobs);
        village.serverTick += seconds;
        passed.produced |= produceAll(village, seconds);
        if (jobs == Jobs::End) endJobs(village, seconds, passed);
        accelerateTick(village.accelerateTimerList, seconds);
        std::ranges::copy(runProduce(village), std::back_inserter(passed.trained));
        passed.brewed |= brewStep(village);
        if (const auto research = getCurUpgradeTech(village); research && research->isCompleted)
            passed.researched.push_back({research->type, upgradeTechCompleted(village)});
    }
    return passed;
}
