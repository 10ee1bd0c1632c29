#include "player/comparison.h"

#include <algorithm>
#include <utility>

#include "messages/account.h"
#include "messages/role.h"
#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/army/army_requests.h"
#include "player/building/building_undo.h"
#include "player/card/arena.h"
#include "player/login_data.h"
#include "player/reward/lottery.h"
#include "player/reward/vip.h"
#include "player/reward/wheel.h"
#include "player/shields.h"

namespace {

constexpr int secondsToNextTry = 5;

struct Comparison {
    bool due = false;
    bool asked = false;          // and no account has come; so it stays with a server that doesn't know the question
    std::int64_t notBefore = 0;  // by the server's clock
};

int changesOnTheirWay(const Player& player) {
    return (player.of<HeldCancel>().count > 0) + player.requests.changesOnTheirWay();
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

// The fields that the subject lists. What only the client knows of it stays.
template <class Subject>
void takeSubject(Subject& own, Subject& fresh) {
    std::vector<void*> values;
    Subject::each(fresh, [&](const char*, auto& value) { values.push_back(&value); });
    auto next = values.begin();
    Subject::each(own,
                  [&]<class Value>(const char*, Value& value) { value = std::move(*static_cast<Value*>(*next++)); });
}

// Those that "role_info" tells in full.
template <class... Subjects>
void takeSubjects(Player& player, Player& fresh) {
    (takeSubject(player.of<Subjects>(), fresh.of<Subjects>()), ...);
}

void takeOver(Player& player, Player& fresh) {
    const auto take = [&](auto... fields) { ((player.*fields = std::move(fresh.*fields)), ...); };
    player.buildModel.tombList = std::move(fresh.buildModel.tombList);
    take(&Player::gem, &Player::accelerateTimerList, &Player::labMgr, &Player::barrackMgr, &Player::spellFactory,
         &Player::clanTroopList, &Player::requestCDTime, &Player::normalSearchTime, &Player::slaveSearchTime);
    takeSubjects<Shields, Vip, Lottery, Wheel, Arena>(player, fresh);
    takeBuildings(player, std::move(fresh.buildModel.buildList));
    resetTroopList(player, fresh.armyCampMgr.troopList);
    for (const int resource : {GOLD, WATER, OIL, GEM}) player.requests.totalNamed(resource);
    changed(player, Topic::Account, Topic::Buildings, Topic::Training, Topic::Spells, Topic::Research, Topic::Clan,
            Topic::ClanTroops, Topic::Vip, Topic::Lottery, Topic::Wheel);
}

void receiveAccount(Player& player, const s2c_heart_beat& beat, double askedAt) {
    Comparison& comparison = player.of<Comparison>();
    if (beat.fights) comparison = {.due = true, .notBefore = player.serverTick + secondsToNextTry};
    s2c_role_info account;
    if (beat.account.empty() || !decode(beat.account, account)) return;
    // The server wrote the account before it saw the changes that are still on their way. A doubt that has come up
    // since then, as after a sleep, needs a newer one.
    const bool isTooOld = changesOnTheirWay(player) > 0;
    comparison = {.due = comparison.due || isTooOld};
    if (isTooOld) return;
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
