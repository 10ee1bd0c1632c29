/*
 * Serves what a player does with the army: training troops, brewing spells, researching and
 * dismissing. produce picks a function by the request's type, and each of these returns a Missing
 * that is empty on success and otherwise says why the request is refused. They check before they
 * charge, and produce sends either the refusal or the confirmation. confirmArmy works from the
 * clock instead of a request and sends the army once units have arrived.
 */
#include "server/village/army.h"

#include <algorithm>

#include "common/game_types.h"
#include "common/gem_price.h"
#include "messages/building.h"
#include "player/army/spells.h"
#include "player/army/training.h"
#include "server/expedition/expeditions.h"
#include "server/reward/tallies.h"
#include "server/role/role_info.h"
#include "server/village/refunds.h"
#include "server/world.h"

namespace server {
namespace {

constexpr int secondsToWalk = 2;

Missing payGems(Village& village, double seconds) { return spend(village, {GEM, countTimeNeedGem(seconds)}); }

// ADD queues and then notes what was paid; CANCEL hands over to cancelUnits; FINISH buys the
// remaining time with gems. Any other operation is refused as unknown.
Missing produceTroops(Account& account, const c2s_building_produce& request) {
    Village& village = account.village;
    if (request.operate == ADD) {
        if (const Missing missing = canAddSoldier(village, request.index, request.class_, request.count))
            return missing;
        queueSoldiers(village, request.index, request.class_, request.count);
        notePaid(account, request.index, request.class_, request.count);
        return {};
    }
    Barrack* barrack = village.barrackMgr.getBarrack(request.index);
    if (!barrack) return {Missing::Unknown};
    if (request.operate == CANCEL) return cancelUnits(account, request.index, request.class_, request.count);
    if (request.operate != FINISH || barrack->troopQueue.entries.empty()) return {Missing::Unknown};
    // Asked before the gems are spent. The price in the next step needs the queue as it is, so
    // finishQueue comes last.
    if (const Missing missing = canFinishQueue(village, *barrack)) return missing;
    if (const Missing missing = payGems(village, trainingSeconds(village, *barrack))) return missing;
    // Target 0 counts towards the tally for troops of any type alone: five units add 5 to tally
    // 300,000.
    for (const auto& left : finishQueue(village, *barrack)) count(account, MissionType::Train, 0, left.count);
    return {};
}

Missing produceSpells(Account& account, const c2s_building_produce& request) {
    Village& village = account.village;
    const BuildRecord* factory = spellFactoryOf(village);
    if (!factory) return {Missing::Unknown};
    if (request.operate == ADD) {
        if (const Missing missing = queueSpells(village, request.class_, request.count)) return missing;
        // The factory's own id stands for the building here and in the cancelling below; the index
        // in the request isn't used for spells.
        notePaid(account, factory->serverId, request.class_, request.count);
        return {};
    }
    const ProductionQueue& brewing = village.spellFactory.spellCreatingList;
    // No message names the spells that are ready: if the client cancels one of them, only a refusal gives it back.
    if (request.operate == CANCEL && brewing.numOf(request.class_) >= request.count)
        return cancelUnits(account, factory->serverId, request.class_, request.count);
    // A CANCEL for more spells than are brewing ends here too: with 3 in the queue, cancelling 4
    // is refused as a whole.
    if (request.operate != FINISH || brewing.entries.empty()) return {Missing::Unknown};
    if (const Missing missing = payGems(village, getRemainTime(village))) return missing;
    finishSpellQueue(village);
    return {};
}

// The items that a research needs are used up.
Missing research(Account& account, int type) {
    Village& village = account.village;
    const int dungeon = activationDungeon(village.labMgr, type);
    // 0 means that the research depends on no dungeon.
    if (dungeon && !expeditionsOf(account).isDungeonPassed(dungeon)) return {Missing::Research, type};
    const LabRow* row = getNextUpgradeTechInfo(village.labMgr, type).row;
    if (const Missing missing = beginResearch(village, type)) return missing;
    // The row is followed only after beginResearch has accepted the type, and the items are taken
    // last, so a refused research costs none.
    const auto [item, count] = row->cost_item;
    takeItems(village.items, item, count);
    return {};
}

Missing produceResearch(Account& account, const c2s_building_produce& request) {
    Village& village = account.village;
    if (request.operate == ADD) return research(account, request.class_);
    const auto running = getCurUpgradeTech(village);
    // The request must name the research that is running, or gems could finish another one than
    // the player meant.
    if (request.operate != FINISH || !running || running->type != request.class_) return {Missing::Unknown};
    // The remaining time is in milliseconds and payGems takes seconds: 90,000 is priced as 90.
    if (const Missing missing = payGems(village, running->remainTime / 1000)) return missing;
    upgradeTechCompleted(village);
    return {};
}

void produce(Session& session, const c2s_building_produce& request) {
    // Stays Unknown when the type matches none of the three, so such a request is refused.
    Missing missing{Missing::Unknown};
    if (request.type == "building_produce_troop") missing = produceTroops(*session.account, request);
    if (request.type == "building_produce_spell") missing = produceSpells(*session.account, request);
    if (request.type == "building_produce_upgrade") missing = produceResearch(*session.account, request);
    if (session.refuses(request, missing)) return;
    session.reply(s2c_building_produce{request.type, request.index, request.class_, request.operate, request.count});
    if (request.operate == CANCEL) tellTotals(session);  // the client may have booked more than was left
}

void dismissTroops(Session& session, const c2s_remove_troop& request) {
    Account& account = *session.account;
    // A level in the request means the clan's troops, and the entry must then match it. Without
    // one the village's own troops are meant, and value_or compares each level with itself, so the
    // first entry of the type is taken.
    Troops& troops = request.level ? account.clan_troop : account.village.armyCampMgr.troopList;
    const auto entry = std::ranges::find_if(troops, [&](const auto& troop) {
        return troop.type == request.type && troop.level == request.level.value_or(troop.level);
    });
    // A negative count would add troops in the subtraction below, so it is refused like one that
    // is too large.
    if (entry == troops.end() || request.count < 1 || entry->num < request.count)
        return session.refuse(request, ERROR_NOT_FOUND);
    // An entry that reaches 0 is removed, so the list keeps no empty ones. `entry` is invalid
    // after that.
    if ((entry->num -= request.count) == 0) troops.erase(entry);
    session.reply(s2c_remove_troop{request.type, request.count, request.level});
}

}  // namespace

void tellArmy(Session& session) {
    const Village& village = session.account->village;
    session.push(s2c_role_train_sync{village.armyCampMgr.troopList, queuesOf(village)});
}

void confirmArmy(Session& session, std::int64_t before) {
    const Village& village = session.account->village;
    const bool somebodyHasArrived = std::ranges::any_of(village.barrackMgr.barrackList, [&](const auto& entry) {
        const std::int64_t arrival = entry.second.troopQueue.startTime / 1000 + secondsToWalk;
        // The span excludes `before` and includes the present. A start at 100,000 ms arrives at
        // second 102: it is told when `before` is 101 and the tick 102, and not again when
        // `before` is 102.
        return arrival > before && arrival <= village.serverTick;
    });
    if (somebodyHasArrived) tellArmy(session);
}

void serveArmy(Desk& desk) {
    desk.on<c2s_building_produce>(produce);
    desk.on<c2s_remove_troop>(dismissTroops);
}

}  // namespace server
