/*
 * Fills a Player from the server's login message, or from the shorter one for a visited player.
 * Both go through the same helpers for base data, buildings, clan and army, but only the login
 * restores timers and cooldowns, raises topics and runs the atLogin callbacks. Start times are
 * turned into seconds left by comparing them with player.serverTick, which therefore has to be set
 * before. Buildings come before timers, because a timer finds its building by index.
 */
#include "player/login_data.h"

#include <algorithm>

#include "common/calendar.h"
#include "common/constants_rules.h"
#include "common/direct_search.h"
#include "common/level_row.h"
#include "common/sane.h"
#include "player/army/army_camps.h"
#include "player/army/army_requests.h"
#include "player/attributes.h"
#include "player/building/building_rules.h"
#include "player/card/arena.h"
#include "player/reward/lottery.h"
#include "player/reward/vip.h"
#include "player/reward/wheel.h"
#include "player/shields.h"

namespace {

void setBase(Player& player, const p_role_base_info& base) {
    player.pId = base.id;
    player.name = base.name;
    player.trophy = base.trophy;
    player.lev = base.level;
    player.labelId = base.label;
}

void setBuildings(Player& player, const std::vector<p_building_info>& buildings, auto&& isShown) {
    // The predicate decides by type which buildings enter the list. Each is stored under its
    // server index, by which timers find it later.
    for (const auto& building : buildings)
        if (isShown(building.type)) player.buildModel.buildList[building.index] = x_cf_decode_p_building_info(building);
    resetPlayerResourse(player);
}

void setClan(Player& player, const std::optional<p_clan_brief>& clan, const std::vector<p_troop_info>& castleTroops) {
    // A clan id of zero or less counts as no clan. The castle's troops are taken over either way.
    if (clan && clan->clan_id > 0) recv_camp_changed(player, clan);
    // The key joins type and level, so a second entry with the same pair would replace the first,
    // not add to it.
    for (const auto& troop : castleTroops) player.clanTroopList[levelRow(troop.type, troop.level)] = troop;
}

void setArmy(Player& player, const std::vector<p_troop_info>& troops, const std::vector<p_train_queue>& queues) {
    std::vector<p_troop_info> soldiers;
    // The message mixes soldiers and spells in one list. Soldiers go to initTroop together, and
    // the spells are added to the spell factory one by one below.
    std::ranges::copy_if(troops, std::back_inserter(soldiers), isTroop, &p_troop_info::type);
    initTroop(player, soldiers);
    for (const auto& troop : troops)
        if (isSpell(troop.type)) addTroops(player.spellFactory.spellCompletedList, troop.type, troop.num, troop.level);
    setTrainInfo(player, queues);
}

// A job that should have ended holds its last second until the server says so.
void restoreUpgrade(BuildRecord& record, std::int64_t secondsPassed) {
    // The time belongs to the level being built, hence lev + 1. Of 600 seconds, 200 passed leave
    // 400, 900 passed leave 1, and a start that seems to lie 50 seconds ahead leaves 600. Without
    // a positive duration the record stays unchanged, as the clamp needs an upper bound of at
    // least 1.
    const int whole = getBuildUpgradeTime(levelRow(record.bId, record.lev + 1));
    if (whole > 0) record.upgradeTime = static_cast<int>(std::clamp<std::int64_t>(whole - secondsPassed, 1, whole));
}

void restoreRemoval(BuildRecord& record, std::int64_t secondsPassed) {
    const BuildRow* row = record.configData();
    // A missing row gives a duration of zero, and so a removeTime of zero. Unlike an upgrade, a
    // removal may come out as finished.
    const int whole = row ? getSecByDHMS(row->CostTime) : 0;
    record.removeTime = static_cast<int>(std::clamp<std::int64_t>(whole - secondsPassed, 0, whole));
}

void restoreTimer(Player& player, const p_timer& timer) {
    const std::int64_t passed = player.serverTick - saneTime(timer.begtime);
    // Here the index is what is being researched, not a building, so this is handled before the
    // search for a record. Once upgradeType is set, further timers of this kind are ignored.
    if (timer.type == "timer_type_troop_upgrade" && !player.labMgr.upgradeType) {
        player.labMgr.upgradeType = static_cast<int>(timer.index);
        player.labMgr.startTime = static_cast<double>(timer.begtime);
        player.labMgr.endTime = static_cast<double>(timer.endtime);
    }
    BuildRecord* record = player.buildModel.find(static_cast<int>(timer.index));
    // A timer whose index matches no known building is dropped.
    if (!record) return;
    if (timer.type == "timer_type_upgrade") restoreUpgrade(*record, passed);
    if (timer.type == "timer_type_remove_obstacle") restoreRemoval(*record, passed);
    if (timer.type == "timer_type_accelerate")
        analysisAccelerate(player.accelerateTimerList, record->serverId, record->bId, saneTime(timer.begtime), passed);
}

}  // namespace

void recvPlayerTimer(Player& player, const p_cooldown& cooldown) {
    // Seconds left of a cooldown, kept between zero and its whole length: of 100 seconds, 30
    // passed leave 70, and 130 passed leave 0. A start that lies ahead of serverTick gives the
    // full 100.
    const auto left = [&](std::int64_t whole) {
        return static_cast<int>(
            std::clamp<std::int64_t>(whole - (player.serverTick - saneTime(cooldown.begtime)), 0, whole));
    };
    if (cooldown.type == "cd_type_buy_shield")
        player.of<Shields>().shiele_buy_cd[cooldown.index] =
            left(jq_shield_cd_value[cooldown.index] * std::int64_t{secondsADay});
    if (cooldown.type == "cd_type_request_help") player.requestCDTime = left(jq_request_cd);
    // Keeps the start itself, unlike the neighbouring cooldowns, which keep the seconds left.
    if (cooldown.type == "cd_type_lottery") player.of<Lottery>().lotteryCDStartTime = saneTime(cooldown.begtime);
    if (cooldown.type == "cd_type_search_enemy_direct") player.normalSearchTime = left(directSearchSeconds);
    if (cooldown.type == "cd_type_search_slave_direct") player.slaveSearchTime = left(directSearchSeconds);
    if (cooldown.type == "cd_type_roulette_lottery") setFreeTurnUsed(player, saneTime(cooldown.begtime));
}

void recvPlayerInfo(Player& player, const s2c_role_info& info) {
    setBase(player, info.base);
    player.exp = info.exp;
    player.gem = saneAmount(info.gem);
    player.of<Arena>().honourValue = info.honor;
    player.of<Arena>().pvpLevel = info.pvplvl;
    player.of<Vip>() = {info.vip_level, info.sum_pay, info.vip_award_levels};
    player.buyEnergyCount = info.buy_energy_count;
    // A shield that has already run out is stored as noShield, not as a time in the past.
    player.of<Shields>().shield_time = info.shield_time > player.serverTick ? info.shield_time : noShield;
    // Keys outside this range are skipped, because the result of attributeOf is written through at
    // once.
    for (const auto& [key, value] : info.count_list)
        if (key >= ATTR_PVP_TIMES && key <= ATTR_FIRST_CHARGE) *attributeOf(player, key) = value;
    for (const auto& cooldown : info.cd_list) recvPlayerTimer(player, cooldown);

    setBuildings(player, info.building, [](int) { return true; });
    player.buildModel.tombList = info.tombstone;
    initTechInfoList(player.labMgr);
    initTech(player.labMgr, info.lab);
    // Needs the building list filled above, or the upgrade, removal and accelerate timers would
    // find no record.
    for (const auto& timer : info.timer) restoreTimer(player, timer);

    setClan(player, info.clan, info.clan_troop);
    setArmy(player, info.troop, info.train);
    // Raised after all parts are filled in, so that no listener sees a half-loaded player.
    changed(player, Topic::Account, Topic::Buildings, Topic::Army);
    // These come last, so that what they ask for builds on complete login data. The request for
    // the expedition record is one of them.
    for (const auto& ask : player.atLogin) ask();
}

void recvWatchPlayerInfo(Player& player, const s2c_role_visit& visit) {
    setBase(player, visit.base);
    // Buildings of a hidden type are left out of a visited village.
    setBuildings(player, visit.building, [](int type) { return !isHidden(type); });
    setClan(player, visit.clan, visit.clan_troop);
    // What he has researched shows only in his troops.
    for (const auto& troop : visit.troop) initTech(player.labMgr, {{troop.type, troop.level}});
    // Follows the research levels set just before from the same troop list, which again holds
    // soldiers and spells together.
    setArmy(player, visit.troop, visit.train);
    player.watchHeroList = visit.guard_heros;
}
