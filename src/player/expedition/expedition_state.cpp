/*
 * Keeps the books of the expeditions: energy, entries, stars and free sweeps. The functions work
 * on a bare DungeonMgr and take the VIP level and the time as arguments, so they need no player
 * object. Runs are booked through bookRuns, which changes nothing for an unknown expedition and
 * tells its callers so.
 */
#include "player/expedition/expedition_state.h"

#include <algorithm>

#include "config/design_config.h"
#include "config/tables.h"
#include "player/reward/vip.h"

namespace {

bool bookRuns(DungeonMgr& state, int id, int times) {
    const ExpeditionRow* row = g_CSVHashConfig.expedition.find(id);
    if (!row) return false;
    state.dungeonCountList[id] += times;
    // Energy isn't checked here, so whether the runs can be paid has to be settled beforehand.
    state.curEnergy -= row->need_energy * times;
    return true;
}

}  // namespace

bool isOnTheMap(const ExpeditionRow& expedition) {
    return expedition.type == DungeonType::Normal || expedition.type == DungeonType::Elite;
}

int maxEnergy(int vipLevel) {
    return g_DesignConfig.max_energy_count + getVipAccByType(vipLevel, VIP_ACC_TYPE::ENERGY_LIMIT);
}

int energyPurchasesADay(int vipLevel) {
    return g_DesignConfig.max_buy_energy_count + getVipAccByType(vipLevel, VIP_ACC_TYPE::BUY_ENERGY_LIMIT);
}

int energyPrice(int boughtToday) {
    if (boughtToday <= 0) return 0;
    // With a cost of 50, the purchases of a day cost 0, 25, and then 50 each.
    return boughtToday == 1 ? g_DesignConfig.buy_energy_cost / 2 : g_DesignConfig.buy_energy_cost;
}

// Time that passes at the maximum isn't saved up.
bool recoverEnergy(DungeonMgr& state, int vipLevel, std::int64_t now) {
    if (state.recoverTime == INVALID_RECOVER_TIME) state.recoverTime = now;
    const int before = state.curEnergy;
    // The clock also runs on at full energy: client and server look at different moments, and must agree on when the
    // next point comes.
    for (; state.recoverTime + g_DesignConfig.energy_recover_time < now;
         state.recoverTime += g_DesignConfig.energy_recover_time)
        if (state.curEnergy < maxEnergy(vipLevel)) ++state.curEnergy;
    return state.curEnergy > before;
}

void modifyExpeditionStar(DungeonMgr& state, int id, int stars) {
    if (stars <= 0) return;
    int& best = state.passedDungeonList[id];
    best = std::max(best, stars);
}

void addEnterExpedition(DungeonMgr& state, int id, int stars) {
    // The run is booked first, so an id without a row leaves no stars behind.
    if (stars > 0 && bookRuns(state, id, 1)) modifyExpeditionStar(state, id, stars);
}

void EnterDungeonSucceed(DungeonMgr& state, int vipLevel, int id, int times, RunKind kind) {
    // Only the free part of the runs is counted: 5 runs with 3 free ones left add 3.
    if (bookRuns(state, id, times) && kind == RunKind::Swept)
        state.usedFreeTrustCount += std::min(times, freeSweepsLeft(state, vipLevel));
}

int freeSweepsLeft(const DungeonMgr& state, int vipLevel) {
    const int aDay = g_DesignConfig.free_trust_count + getVipAccByType(vipLevel, VIP_ACC_TYPE::FREE_TRUST_COUNT);
    return std::max(aDay - state.usedFreeTrustCount, 0);
}

void startExpeditionDay(DungeonMgr& state) {
    std::erase_if(state.dungeonCountList, [](const auto& entries) {
        const ExpeditionRow* row = g_CSVHashConfig.expedition.find(entries.first);
        // An id that has no row any more keeps its count.
        return row && isOnTheMap(*row);
    });
    state.usedFreeTrustCount = 0;
}
