/*
 * Moves an account forward in whole seconds of the steady clock. setSystemTime pairs the server's
 * time with a reading of that clock, and playerTick measures from this reading. Time passes first
 * for the work in the village, then for buildings and cooldowns; only then do the listeners hear
 * what was finished. The comparison with the server comes last.
 */
#include <algorithm>
#include <cmath>

#include "common/sane.h"
#include "guild/clan_requests.h"
#include "net/requests.h"
#include "player/army/army_camps.h"
#include "player/army/army_requests.h"
#include "player/building/building_requests.h"
#include "player/building/building_rules.h"
#include "player/comparison.h"
#include "player/expedition/expeditions.h"
#include "player/reward/wheel.h"
#include "player/shields.h"
#include "player/social/friend_history.h"
#include "player/village_time.h"

// Both values must be set together: a new server time with the old reading would let the same
// seconds pass twice.
void setSystemTime(Player& player, std::int64_t serverTime) {
    player.serverTick = saneTime(serverTime);
    player.clockAtTick = player.clock.steady();
}

namespace {

void countDown(int& secondsLeft, int seconds) { secondsLeft = std::max(secondsLeft - seconds, 0); }

void coolDown(Player& player, int seconds) {
    for (int* left : {&player.requestCDTime, &player.normalSearchTime, &player.slaveSearchTime})
        countDown(*left, seconds);
    coolShields(player, seconds);
    coolWheel(player);
}

// The server says when a job is over; until then it stays at its last second.
void countJobs(BuildRecord& record, int seconds) {
    if (record.upgradeTime > seconds) record.upgradeTime -= seconds;
    if (record.removeTime) countDown(*record.removeTime, seconds);
}

void tell(Player& player, const Passed& passed) {
    if (passed.produced) changed(player, Topic::Buildings);
    // New soldiers get their camps before the army's topic is announced, so listeners find them in
    // place.
    for (const auto& [barrack, type, count] : passed.trained) allocSoldierToArmyCamp(player, type, count, barrack);
    if (!passed.trained.empty()) changed(player, Topic::Army, Topic::Training);
    if (passed.brewed) changed(player, Topic::Spells);
    for (const auto& [type, level] : passed.researched) player.events(ResearchDone{type, level});
    if (!passed.researched.empty()) changed(player, Topic::Research);
}

}  // namespace

void playerTick(Player& player) {
    const int seconds = static_cast<int>(std::floor(player.clock.steady() - player.clockAtTick));
    // Less than a whole second leaves the account's time alone, but the comparison still runs.
    if (seconds <= 0) return compareWithServer(player, 0);
    // Adds the whole seconds instead of taking the present reading, so fractions aren't lost: from
    // 10.0 to 12.7 two seconds pass, the reading becomes 12.0 and 0.7 counts towards the next
    // tick.
    player.clockAtTick += seconds;
    const bool isOwn = player.requests.player == &player, hasSlept = seconds > 1;
    if (isOwn && !hasSlept) {  // what was ordered before a sleep has reached the server
        holdUnansweredJobs(player, seconds);
        holdUnansweredWork(player, seconds);
    }
    const Passed passed = passTime(player, player.serverTick + seconds, Jobs::Wait);
    for (auto& [id, record] : player.buildModel.buildList) countJobs(record, seconds);
    coolDown(player, seconds);
    tell(player, passed);
    expeditionTick(player);
    clanTick(player);
    saveMemoryChat(player);
    compareWithServer(player, seconds);
}
