/*
 * Turns what the player asks of barracks, spell factory and laboratory into requests, and applies
 * the answers. Training and finishing for gems leave the queues alone until the reply arrives,
 * while cancelling, brewing and research take effect at once and have an undo. A sync overwrites
 * the queues, so unanswered cancellations and spell orders also have a redo that applies them to
 * the new ones. Synced, Cancelled and HeldCancel are kept with the player to link these steps.
 */
#include "player/army/army_requests.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <set>

#include "common/game_types.h"
#include "common/gem_price.h"
#include "common/sane.h"
#include "net/handlers.h"
#include "player/army/army_camps.h"
#include "player/deed.h"
#include "player/reward/arrivals.h"

namespace {

constexpr const char *troops = "building_produce_troop", *spells = "building_produce_spell",
                     *research = "building_produce_upgrade";

c2s_building_produce production(const char* kind, int serverId, Operate operate, int type = 0, int count = 0) {
    return {.type = kind, .index = serverId, .class_ = type, .operate = operate, .count = count};
}

int factoryId(const Player& player) {
    const BuildRecord* factory = spellFactoryOf(player);
    return factory ? factory->serverId : 0;
}

int labId(const Player& player) {
    const BuildRecord* lab = player.buildModel.firstOf(LABORATORY);
    return lab ? lab->serverId : 0;
}

// The buildings whose queues the latest "role_train_sync" has replaced.
struct Synced {
    std::set<int> buildings;
};

// Gems finish the queue that the server has. So while a request to finish is unanswered, nothing else may be asked of
// the same building, and the other way round: the player would pay for troops that he doesn't see, or only one side
// would finish them.
Missing mustWait(const Player& player, const c2s_building_produce& next) {
    // Two unanswered ADDs don't hinder each other, but a pending ADD blocks a FINISH and a pending
    // FINISH blocks an ADD. Other buildings are unaffected, as the index must match.
    const bool undecided = player.requests.isPending<c2s_building_produce>([&](const auto& asked) {
        return asked.index == next.index && (asked.operate == FINISH || next.operate == FINISH);
    });
    return undecided ? Missing{Missing::Unanswered} : Missing{};
}

Missing askToFinish(Player& player, const c2s_building_produce& message, double seconds) {
    if (const Missing missing = mustWait(player, message)) return missing;
    // The gems are only checked here. The queue is finished when the FINISH reply comes in.
    const Missing missing = checkResourseEnough(player, {GEM, countTimeNeedGem(seconds)});
    if (!missing) player.requests.request(message);
    return missing;
}

// What cancellations on their way have taken out of the queues. A refusal puts it back.
struct Cancelled {
    // Weak, because the undo and redo of a request own its part. Once they are gone the pointer
    // expires, and the next cancel() sweeps it out.
    std::vector<std::weak_ptr<ProductionQueue::Part>> parts;

    // For an order that was refused itself: its units don't come back.
    int forget(int type, int count) {
        int forgotten = 0;
        for (const auto& each : parts) {
            const auto part = each.lock();
            if (!part || part->units.type != type) continue;
            // Never strikes more than `count` units over all the parts together. A part brought
            // down to 0 makes putBack() do nothing.
            const int units = std::min(part->units.num, count - forgotten);
            part->units.num -= units;
            forgotten += units;
        }
        return forgotten;
    }
};

using QueueOf = std::function<ProductionQueue&(Player&)>;

// `unqueue` takes units out of a queue at once; the server is asked to do the same.
Missing cancel(Player& player, const c2s_building_produce& message, const QueueOf& queueOf, auto&& unqueue) {
    if (const Missing missing = mustWait(player, message)) return missing;
    // Must be read before unqueue(), since it records the place in the queue and the start time
    // for a later undo.
    const auto taken = std::make_shared<ProductionQueue::Part>(queueOf(player).partOf(message.class_, message.count));
    auto& cancelled = player.of<Cancelled>().parts;
    std::erase_if(cancelled, [](const auto& part) { return part.expired(); });
    cancelled.push_back(taken);
    const PursesBefore purses(player);
    const Purse lost = lossOf(player, priceOfUnits(player, message.class_, message.count));
    unqueue();
    purses.spentOn(player.requests.request(message))
        .undo([=](Player& later) {
            queueOf(later).putBack(*taken);
            changed(later, Topic::Training, Topic::Spells, Topic::Account);
        })
        .redo([=](Player& later) {
            // A queue that the sync didn't replace still lacks these units; taking them again
            // would remove them twice.
            if (!later.of<Synced>().buildings.contains(message.index)) return;
            *taken = queueOf(later).partOf(message.class_, message.count);
            queueOf(later).take(message.class_, message.count);
        });
    changed(player, Topic::Training, Topic::Spells, Topic::Account);
    tellLoss(player, lost);
    return {};
}

}  // namespace

Missing mayTrain(const Player& player, int serverId, int type, int count) {
    int onTheirWay = 0;  // a quick finger could order more than there is room for
    // Used for the sum that the predicate gathers; its result is ignored. With 4 units of the type
    // on their way and 1 more wanted, canAddSoldier is asked about 5.
    player.requests.isPending<c2s_building_produce>([&](const auto& asked) {
        if (asked.index == serverId && asked.operate == ADD && asked.class_ == type) onTheirWay += asked.count;
        return false;
    });
    return canAddSoldier(player, serverId, type, onTheirWay + count);
}

Missing trainSoldiers(Player& player, int serverId, int type, int count) {
    const auto message = production(troops, serverId, ADD, type, count);
    if (const auto missing = mustWait(player, message)) return missing;
    if (const auto missing = mayTrain(player, serverId, type, count)) return missing;
    // There is no undo, because nothing has changed yet: recvTroops queues the units when the
    // server agrees.
    player.requests.request(message);
    return {};
}

Missing cancelTraining(Player& player, int serverId, int type, int count) {
    const Barrack* barrack = player.barrackMgr.getBarrack(serverId);
    // Asking for more than is queued cancels what there is; without a barracks or a unit of the
    // type the answer is Unknown.
    count = std::min(count, barrack ? barrack->troopQueue.numOf(type) : 0);
    if (count <= 0) return {Missing::Unknown};
    // Finds the queue afresh at each call and captures just the index, as undo and redo run later,
    // when a sync may have replaced the queue's contents.
    const QueueOf queue = [serverId](Player& own) -> auto& { return own.barrackMgr.barrackList[serverId].troopQueue; };
    return cancel(player, production(troops, serverId, CANCEL, type, count), queue,
                  [&] { unqueueSoldiers(player, serverId, type, count); });
}

Missing cancelOneMore(Player& player, int serverId, int type) {
    // This message serves the check alone. The request itself goes out in tellCancelled, with the
    // full count.
    if (const Missing missing = mustWait(player, production(troops, serverId, CANCEL))) return missing;
    const Barrack* barrack = player.barrackMgr.getBarrack(serverId);
    if (!barrack || !barrack->troopQueue.numOf(type)) return {Missing::Unknown};
    // The refund is measured by what the player holds before and after, so that tellCancelled can
    // take back exactly what was gained.
    const int resource = priceOfUnits(player, type, 1).type, before = held(player, resource);
    unqueueSoldiers(player, serverId, type, 1);
    const HeldCancel earlier = player.of<HeldCancel>();
    // Building and type are overwritten while the sums carry on, so tellCancelled has to be called
    // before units of another type or building are held.
    player.of<HeldCancel>() = {serverId, type, earlier.count + 1, earlier.cameBack + held(player, resource) - before};
    changed(player, Topic::Training, Topic::Account);
    return {};
}

// Taken back first: a request has to know what it changes, in case the server refuses.
void tellCancelled(Player& player) {
    // Emptied at once, so a second call finds a count of 0 and does nothing.
    const auto [serverId, type, count, cameBack] = std::exchange(player.of<HeldCancel>(), {});
    if (!count) return;
    // After three units that brought back 150 in all, 3 units are queued again and 150 is paid,
    // then cancelTraining takes the 3 out as one request with one undo.
    player.barrackMgr.barrackList[serverId].troopQueue.add(type, count, player.milliseconds());
    costResourse(player, {priceOfUnits(player, type, 1).type, cameBack});
    cancelTraining(player, serverId, type, count);
}

Missing quickCompleted(Player& player, int serverId) {
    const Barrack* barrack = player.barrackMgr.getBarrack(serverId);
    if (!barrack || barrack->troopQueue.entries.empty()) return {Missing::Unknown};
    if (const auto missing = canFinishQueue(player, *barrack)) return missing;
    return askToFinish(player, production(troops, serverId, FINISH), trainingSeconds(player, *barrack));
}

Missing addCreateSpell(Player& player, int type, int count) {
    const auto message = production(spells, factoryId(player), ADD, type, count);
    // Comes before queueSpells, which already changes the queue: an order that has to wait must
    // leave no trace.
    if (const Missing missing = mustWait(player, message)) return missing;
    const PursesBefore purses(player);
    if (const Missing missing = queueSpells(player, type, count)) return missing;
    purses.spentOn(player.requests.request(message))
        .undo([=](Player& later) {
            // Units of the refused order that have left the queue were either cancelled or brewed.
            // With 3 ordered, 1 still queued and 1 in a pending cancellation, `gone` is 2:
            // forget() strikes the cancelled one, so that it can't return, and the other is taken
            // from the ready spells.
            const int gone = count - later.spellFactory.spellCreatingList.take(type, count);
            const int brewed = gone - later.of<Cancelled>().forget(type, gone);
            takeTroops(later.spellFactory.spellCompletedList, type, brewed);
            changed(later, Topic::Spells, Topic::Account);
        })
        .redo([=](Player& later) {
            // In a queue that the sync left alone the order is still present, and adding it again
            // would double it.
            if (later.of<Synced>().buildings.contains(factoryId(later)))
                later.spellFactory.spellCreatingList.add(type, count, later.milliseconds());
        });
    changed(player, Topic::Spells, Topic::Account);
    return {};
}

Missing removeCreateSpell(Player& player, int type, int count) {
    count = std::min(count, player.spellFactory.spellCreatingList.numOf(type));
    if (count <= 0) return {Missing::Unknown};
    const QueueOf queue = [](Player& own) -> auto& { return own.spellFactory.spellCreatingList; };
    return cancel(player, production(spells, factoryId(player), CANCEL, type, count), queue,
                  [&] { unqueueSpells(player, type, count); });
}

Missing quickCompletedSpells(Player& player) {
    if (!getCurCreatingSpell(player)) return {Missing::Unknown};
    return askToFinish(player, production(spells, factoryId(player), FINISH), getRemainTime(player));
}

Missing upgradeTech(Player& player, int type) {
    const auto undo = [=](Player& later) {
        LabMgr& lab = later.labMgr;
        // The laboratory is cleared only if it is still at this research; anything else there
        // stays untouched. There is no redo, as a sync doesn't replace the research.
        if (lab.upgradeType == type) {
            lab.upgradeType = 0;
            lab.startTime = lab.endTime = -1;
        }
        changed(later, Topic::Research, Topic::Account);
    };
    const auto missing = doAndAsk(
        player, production(research, labId(player), ADD, type), [&] { return beginResearch(player, type); }, undo);
    if (!missing) changed(player, Topic::Research, Topic::Account);
    return missing;
}

Missing quickCompletedTech(Player& player) {
    const auto running = getCurUpgradeTech(player);
    if (!running) return {Missing::Unknown};
    // The remaining time is converted from milliseconds, since askToFinish prices seconds.
    return askToFinish(player, production(research, labId(player), FINISH, running->type), running->remainTime / 1000);
}

void holdUnansweredWork(Player& player, int seconds) {
    const auto isUnanswered = [&](const char* kind) {
        return player.requests.isPending<c2s_building_produce>(
            [&](const auto& asked) { return asked.type == kind && asked.operate == ADD; });
    };
    if (isUnanswered(research)) {
        // Start and end move together, so the research keeps its length and merely begins later.
        player.labMgr.startTime += seconds;
        player.labMgr.endTime += seconds;
    }
    ProductionQueue& brewing = player.spellFactory.spellCreatingList;
    // A start equal to the present means that the first spell has made no progress yet; one that
    // is already running isn't held up by a new order behind it. At time 5000, a hold of 1 second
    // moves the start from 5000 to 6000, and once the clock has advanced as much the two are equal
    // again.
    if (brewing.startTime == player.milliseconds() && isUnanswered(spells)) brewing.startTime += seconds * 1000LL;
}

void setTrainInfo(Player& player, const std::vector<p_train_queue>& queues) {
    // The redos ask which queues the latest sync replaced, so entries of an earlier one must not
    // linger.
    player.of<Synced>().buildings.clear();
    for (const auto& queue : queues) {
        const BuildRecord* building = player.buildModel.find(queue.index);
        if (!building || building->isUpgrading()) continue;  // the start of an upgrade empties the queue
        ProductionQueue production{saneTime(queue.start_time) * 1000, queue.que};
        for (p_type_num& entry : production.entries) entry.num = saneCount(entry.num);
        // A building that the sync doesn't name, or that is skipped above, isn't entered here. Its
        // queue keeps the client's own changes and must not get them a second time.
        player.of<Synced>().buildings.insert(queue.index);
        if (building->bId == BARRACK || building->bId == DARK_BARRACKS)
            player.barrackMgr.barrackList[queue.index] = {queue.index, production};
        if (building->bId == SPELL_FACTORY) player.spellFactory.spellCreatingList = production;
    }
}

namespace {

void recvTroops(Player& player, const s2c_building_produce& reply) {
    const BuildRecord* barracks = player.buildModel.find(reply.index);
    // The start of an upgrade has emptied the queue, and paid it back.
    const bool givenUp = barracks && barracks->isUpgrading();
    // This is where ordered troops enter the queue, with the count that the server has confirmed.
    if (reply.operate == ADD && !givenUp) queueSoldiers(player, reply.index, reply.class_, saneCount(reply.count));
    Barrack* barrack = reply.operate == FINISH ? player.barrackMgr.getBarrack(reply.index) : nullptr;
    if (barrack)
        for (const auto& [from, type, count] : finishQueue(player, *barrack))
            allocSoldierToArmyCamp(player, type, count, from);
    changed(player, Topic::Training, Topic::Army, Topic::Account);
}

void recvSpells(Player& player, const s2c_building_produce& reply) {
    // Orders and cancellations of spells took effect when they were requested, so their replies
    // change nothing.
    if (reply.operate != FINISH) return;
    finishSpellQueue(player);
    changed(player, Topic::Spells);
}

void recvResearch(Player& player, const s2c_building_produce& reply) {
    // An idle laboratory has type 0, so a reply without a type would match it if 0 weren't ruled
    // out. A reply for a research that is no longer running is dropped too.
    if (reply.operate != FINISH || !reply.class_ || player.labMgr.upgradeType != reply.class_) return;
    player.events(ResearchDone{reply.class_, upgradeTechCompleted(player), true});
    changed(player, Topic::Research);
}

void recv_building_produce(Player& player, const s2c_building_produce& reply) {
    if (reply.type == troops) recvTroops(player, reply);
    if (reply.type == spells) recvSpells(player, reply);
    if (reply.type == research) recvResearch(player, reply);
}

// A sync replaces the spell queue but names no ready spells, and client and server may finish a spell up to a moment
// apart. Without this, a spell that only the server has finished would be lost, and one that only the client has
// finished would be brewed twice.
void keepSpellsEndedMeanwhile(Player& player, const ProductionQueue& own, const std::optional<ProductionStatus>& head) {
    constexpr double mostApart = 2;  // seconds
    const ProductionQueue& synced = player.spellFactory.spellCreatingList;
    Troops& ready = player.spellFactory.spellCompletedList;
    // The time since the last tick, which the client's own queue has not yet taken into account.
    const double unticked = player.clock.steady() - player.clockAtTick;
    // If the client's first spell was due about now and the server's queue has fewer of its type,
    // the server has finished it. With 1500 ms to go and 0.2 seconds unticked, 1.5 is within 2.2;
    // own 3 against synced 2 then adds one ready spell.
    if (head && head->endsIn / 1000 <= unticked + mostApart && synced.numOf(head->type) < own.numOf(head->type))
        addTroops(ready, head->type, 1, getTechnologyLevelByType(player.labMgr, head->type));
    // The other way round, the server's first spell is due but still queued, so it will be
    // completed from there. With 3 queued by the server and 2 by the client, one ready spell is
    // taken away; a difference of 0 or less takes none.
    if (const auto theirs = getCurCreatingSpell(player); theirs && theirs->isCompleted)
        for (const auto& [type, num] : synced.entries) takeTroops(ready, type, num - own.numOf(type));
}

// The server wrote the sync before it saw the requests that are still unanswered: they are done again on top of it.
void recv_role_train_sync(Player& player, const s2c_role_train_sync& sync) {
    // Copies, because setTrainInfo is about to overwrite the queue, and its head can't be reckoned
    // afterwards.
    const ProductionQueue ownSpells = player.spellFactory.spellCreatingList;
    const auto ownHead = getCurCreatingSpell(player);
    std::vector<p_troop_info> soldiers;
    std::ranges::copy_if(sync.troop, std::back_inserter(soldiers), isTroop, &p_troop_info::type);
    resetTroopList(player, soldiers);
    setTrainInfo(player, sync.train);
    // Has to follow setTrainInfo, as the redos look up which buildings were replaced.
    player.requests.redo<c2s_building_produce>();
    // Units of a finger still held down have no request yet, so no redo covers them, and the
    // server's queue still contains them.
    if (const HeldCancel& more = player.of<HeldCancel>(); player.of<Synced>().buildings.contains(more.serverId))
        player.barrackMgr.barrackList[more.serverId].troopQueue.take(more.type, more.count);
    player.requests.redo<c2s_remove_troop>();
    // Comes after the redos: the client's old queue included the unanswered work, so the new one
    // must include it as well for the counts to be comparable.
    keepSpellsEndedMeanwhile(player, ownSpells, ownHead);
    changed(player, Topic::Training, Topic::Spells);
}

}  // namespace

void registerArmyHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_building_produce>([&](const auto& reply) { recv_building_produce(player, reply); });
    handlers.on<s2c_role_train_sync>([&](const auto& sync) { recv_role_train_sync(player, sync); });
    // The troops left when the request was made, so an agreeing reply has nothing to do.
    handlers.on<s2c_remove_troop>([](const auto&) {});
}
