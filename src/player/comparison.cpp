#include "player/comparison.h"

#include <algorithm>
#include <utility>

#include "messages/account.h"
#include "messages/activity.h"
#include "messages/building.h"
#include "messages/clan.h"
#include "messages/fight.h"
#include "messages/role.h"
#include "messages/slave.h"
#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/army/army_requests.h"
#include "player/building/building_undo.h"
#include "player/login_data.h"
#include "player/reward/wheel.h"

namespace {

constexpr int secondsToNextTry = 5;

struct Comparison {
    bool due = false;
    bool asked = false;          // and no account has come; so it stays with a server that doesn't know the question
    std::int64_t notBefore = 0;  // by the server's clock
};

template <class... Message>
int countUnanswered(const Requests& requests) {
    int count = 0;
    const auto counted = [&](const auto&) {
        ++count;
        return false;
    };
    (requests.isPending<Message>(counted), ...);
    return count;
}

// Counts the changes that the server doesn't know yet, of what `takeOver` would replace.
int changesOnTheirWay(const Player& player) {
    return (player.of<HeldCancel>().count > 0) +
           countUnanswered<c2s_operate_building, c2s_create_building, c2s_upgrade_building_ex, c2s_move_building,
                           c2s_move_buildings, c2s_set_build_state, c2s_remove_tombstone, c2s_edit_layout,
                           c2s_active_layout, c2s_building_produce, c2s_remove_troop, c2s_shop_resource,
                           c2s_clan_request_troops, c2s_clan_donate_troops, c2s_slave_station_troops,
                           c2s_role_find_match, c2s_role_revenge, c2s_fight_result, c2s_lottery, c2s_roulette_lottery>(
               player.requests);
}

// The server wrote its answer at `tick`, some time after `askedAt`. The client's clock is set only if it can't be
// right.
void correctClock(Player& player, std::int64_t tick, double askedAt) {
    playerTick(player);
    const std::int64_t latest = tick + 1 + static_cast<std::int64_t>(player.clock.steady() - askedAt);
    if (player.serverTick < tick || player.serverTick > latest) setSystemTime(player, tick);
}

bool standAlike(const BuildList& some, const BuildList& others) {
    return std::ranges::equal(some, others, [](const auto& one, const auto& other) {
        return one.first == other.first && one.second.bId == other.second.bId && one.second.pos == other.second.pos;
    });
}

void takeBuildings(Player& player, BuildList buildings) {
    BuildList& own = player.buildModel.buildList;
    const bool moved = !standAlike(own, buildings);
    // The server names whole units only, so the part of the next unit is kept.
    for (auto& [id, record] : buildings)
        if (const BuildRecord* known = player.buildModel.find(id)) record.unstocked = known->unstocked;
    // A building that is still there keeps its record in place: windows and views may hold on to it.
    std::erase_if(own, [&](const auto& entry) { return !buildings.contains(entry.first); });
    for (auto& [id, record] : buildings) own.insert_or_assign(id, std::move(record));
    resetPlayerResourse(player);
    forgetAnswered(player);
    if (moved) player.events(BuildingsReset{});
}

void takeOver(Player& player, Player& fresh) {
    const auto take = [&](auto... fields) { ((player.*fields = std::move(fresh.*fields)), ...); };
    player.buildModel.tombList = std::move(fresh.buildModel.tombList);
    take(&Player::gem, &Player::accelerateTimerList, &Player::labMgr, &Player::barrackMgr, &Player::spellFactory,
         &Player::clanTroopList, &Player::shield_time, &Player::shiele_buy_cd, &Player::requestCDTime,
         &Player::normalSearchTime, &Player::slaveSearchTime, &Player::lotteryCDStartTime);
    setFreeTurnUsed(player, fresh.dialFreeTimer);
    takeBuildings(player, std::move(fresh.buildModel.buildList));
    resetTroopList(player, fresh.armyCampMgr.troopList);
    for (const int resource : {GOLD, WATER, OIL, GEM}) player.requests.totalNamed(resource);
    changed(player, Topic::Account, Topic::Buildings, Topic::Training, Topic::Spells, Topic::Research, Topic::Clan,
            Topic::ClanTroops);
}

void receiveAccount(Player& player, const s2c_heart_beat& beat, double askedAt) {
    Comparison& comparison = player.of<Comparison>();
    if (beat.fights) comparison = {.due = true, .notBefore = player.serverTick + secondsToNextTry};
    s2c_role_info account;
    if (beat.account.empty() || !decode(beat.account, account)) return;
    // The server wrote the account before it saw the changes that are still on their way.
    comparison = {.due = changesOnTheirWay(player) > 0};
    if (comparison.due) return;
    correctClock(player, beat.tick, askedAt);
    Player fresh(player.clock, player.requests);
    setSystemTime(fresh, beat.tick);
    recvPlayerInfo(fresh, account);
    // Half a second more than it needs, so that rounding can't cost a whole one.
    fresh.clockAtTick -= static_cast<double>(player.serverTick - beat.tick) + 0.5;
    playerTick(fresh);
    takeOver(player, fresh);
}

}  // namespace

void doubtAccount(Player& player) { player.of<Comparison>().due = true; }

void compareWithServer(Player& player, int secondsPassed) {
    if (player.requests.player != &player) return;  // a visited account
    Comparison& comparison = player.of<Comparison>();
    const int changes = changesOnTheirWay(player);
    comparison.due |= changes > 1 || (changes > 0 && secondsPassed > 0) || secondsPassed > 1;
    if (!comparison.due || comparison.asked || player.serverTick < comparison.notBefore || secondsPassed == 0) return;
    comparison = {.asked = true};
    player.requests.request(c2s_heart_beat{.whole = true})
        .then(player.life,
              [&player, askedAt = player.clock.steady()](const auto& beat) { receiveAccount(player, beat, askedAt); });
}
