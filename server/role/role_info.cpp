/*
 * Turns an Account into the messages that describe it: roleInfo for its owner, roleVisit for a
 * guest. Both use the same helpers, which copy buildings, troops and queues into lists and leave
 * the account unchanged. Running jobs are reckoned from the village's serverTick rather than from
 * a clock, so they fit the state sent with them.
 */
#include "server/role/role_info.h"

#include <cmath>

#include "common/level_row.h"
#include "player/building/building_rules.h"

namespace server {
namespace {
p_role_base_info baseOf(const Account& account) {
    return {
        .id = account.id, .name = account.name, .trophy = account.trophy, .level = account.level, .label = account.id};
}

std::vector<p_building_info> buildingsOf(const Village& village) {
    std::vector<p_building_info> buildings;
    for (const auto& [index, record] : village.buildModel.buildList)
        buildings.push_back(x_cf_encode_p_building_info(record));
    return buildings;
}

// The client reckons the time left from the job's beginning.
p_timer runningJob(const char* type, int index, int left, int whole, std::int64_t now) {
    // With 100 left of a whole 300 and now at 5000, the job runs from 4800 to 5100.
    return {.type = type, .index = index, .begtime = now - (whole - left), .endtime = now + left};
}

std::vector<p_timer> timersOf(const Village& village) {
    std::vector<p_timer> timers;
    const std::int64_t now = village.serverTick;
    for (const auto& [index, record] : village.buildModel.buildList) {
        // The whole time is that of lev + 1, the level being built, not of the level the building
        // has.
        if (record.isUpgrading())
            timers.push_back(runningJob("timer_type_upgrade", index, record.upgradeTime,
                                        getBuildUpgradeTime(levelRow(record.bId, record.lev + 1)), now));
        // Without a table row there is no CostTime to reckon the beginning from, so no timer is
        // sent.
        if (const BuildRow* row = record.configData(); row && record.removeTime)
            timers.push_back(
                runningJob("timer_type_remove_obstacle", index, *record.removeTime, getSecByDHMS(row->CostTime), now));
    }
    // A boost keeps its own start, so only its end is reckoned, and lastTime counts from now, not
    // from startTime.
    for (const auto& [index, boost] : village.accelerateTimerList)
        timers.push_back({"timer_type_accelerate", index, boost.startTime, now + boost.lastTime});
    // The start loses its fraction and the end is rounded up, so the client never sees the upgrade
    // end too early: 10.7 to 20.2 goes out as 10 to 21.
    if (const LabMgr& lab = village.labMgr; lab.isBusy())
        timers.push_back({"timer_type_troop_upgrade", lab.upgradeType, static_cast<std::int64_t>(lab.startTime),
                          static_cast<std::int64_t>(std::ceil(lab.endTime))});
    return timers;
}

std::vector<p_troop_info> troopsOf(const Village& village) {
    // A copy, so that adding the spells doesn't lengthen the camp's own list.
    std::vector<p_troop_info> troops = village.armyCampMgr.troopList;
    const Troops& spells = village.spellFactory.spellCompletedList;
    troops.insert(troops.end(), spells.begin(), spells.end());
    return troops;
}

p_train_queue queueOf(int index, const ProductionQueue& queue) {
    // The message carries the start in units a thousand times coarser than the queue keeps.
    return {index, queue.startTime / 1000, queue.entries};
}

std::vector<p_key_value> countsOf(const Account& account) {
    std::vector<p_key_value> counts;
    for (const auto& [key, value] : account.counts) counts.push_back({key, value});
    return counts;
}
}  // namespace

std::vector<p_train_queue> queuesOf(const Village& village) {
    std::vector<p_train_queue> queues;
    for (const auto& [index, barrack] : village.barrackMgr.barrackList)
        queues.push_back(queueOf(index, barrack.troopQueue));
    // The spell queue travels as one more entry beside the barracks, under the factory's serverId.
    // Without a factory it is left out.
    if (const BuildRecord* factory = village.buildModel.firstOf(SPELL_FACTORY))
        queues.push_back(queueOf(factory->serverId, village.spellFactory.spellCreatingList));
    return queues;
}

// Covers what account and village hold themselves. At login and for a whole heartbeat,
// wholeAccount passes the result on to the roleInfo hooks before it is sent.
s2c_role_info roleInfo(const Account& account) {
    const Village& village = account.village;
    return {
        .base = baseOf(account),
        .exp = account.exp,
        .gem = village.gem,
        .shield_time = account.shield_time,
        .honor = account.honor,
        .vip_level = account.vip_level,
        .sum_pay = account.sum_pay,
        .vip_award_levels = account.vip_award_levels,
        .buy_energy_count = account.buy_energy_count,
        .count_list = countsOf(account),
        .building = buildingsOf(village),
        .timer = timersOf(village),
        .cd_list = account.cooldowns,
        .tombstone = village.buildModel.tombList,
        .clan_troop = account.clan_troop,
        .troop = troopsOf(village),
        .train = queuesOf(village),
        .clan = account.clan,
        .last_logout_time = account.last_logout_time,
        .lab = village.labMgr.technologyList,
    };
}

s2c_role_visit roleVisit(const Account& account) {
    s2c_role_visit visit{
        .base = baseOf(account),
        .building = buildingsOf(account.village),
        .clan = account.clan,
        .clan_troop = account.clan_troop,
        .troop = troopsOf(account.village),
        .train = queuesOf(account.village),
    };
    // Dropped here and not in buildingsOf, because roleInfo uses that too and the owner still gets
    // his hidden buildings.
    std::erase_if(visit.building, [](const p_building_info& building) { return isHidden(building.type); });
    for (const auto& [id, hero] : account.village.heroes)
        if (hero.build_idx) visit.guard_heros.push_back({hero.id, hero.type_id, hero.build_idx, hero.level});
    return visit;
}

}  // namespace server
