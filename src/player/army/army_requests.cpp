#include "player/army/army_requests.h"

#include <algorithm>

#include "common/game_types.h"
#include "common/gem_price.h"
#include "net/handlers.h"
#include "player/army/army_camps.h"
#include "player/deed.h"

namespace {

constexpr const char *troops = "building_produce_troop", *spells = "building_produce_spell",
                     *research = "building_produce_upgrade";

c2s_building_produce production(const char* kind, int serverId, Operate operate, int type = 0, int count = 0) {
    return {.type = kind, .index = serverId, .class_ = type, .operate = operate, .count = count};
}

Missing gemsFor(const Player& player, double seconds) {
    return checkResourseEnough(player, {GEM, countTimeNeedGem(seconds)});
}

int factoryId(const Player& player) {
    const BuildRecord* factory = spellFactoryOf(player);
    return factory ? factory->serverId : 0;
}

int labId(const Player& player) {
    const BuildRecord* lab = player.buildModel.firstOf(LABORATORY);
    return lab ? lab->serverId : 0;
}

}  // namespace

Missing trainSoldiers(Player& player, int serverId, int type, int count) {
    if (const auto missing = canAddSoldier(player, serverId, type, count)) return missing;
    player.requests.request(production(troops, serverId, ADD, type, count));
    return {};
}

Missing cancelTraining(Player& player, int serverId, int type, int count) {
    const Barrack* barrack = player.barrackMgr.getBarrack(serverId);
    count = std::min(count, barrack ? barrack->troopQueue.numOf(type) : 0);
    if (count <= 0) return {Missing::Unknown};
    const auto deed = [&] {
        unqueueSoldiers(player, serverId, type, count);
        return Missing{};
    };
    const auto undo = [serverId, queue = barrack->troopQueue](Player& later) {
        later.barrackMgr.barrackList[serverId].troopQueue = queue;
        changed(later, Topic::Training, Topic::Account);
    };
    const auto missing = doAndAsk(player, production(troops, serverId, CANCEL, type, count), deed, undo);
    changed(player, Topic::Training, Topic::Account);
    return missing;
}

Missing quickCompleted(Player& player, int serverId) {
    const Barrack* barrack = player.barrackMgr.getBarrack(serverId);
    if (!barrack || barrack->troopQueue.entries.empty()) return {Missing::Unknown};
    if (const auto missing = canFinishQueue(player, *barrack)) return missing;
    if (const auto missing = gemsFor(player, trainingSeconds(player, *barrack))) return missing;
    player.requests.request(production(troops, serverId, FINISH));
    return {};
}

Missing addCreateSpell(Player& player, int type, int count) {
    const auto undo = [=](Player& later) {
        later.spellFactory.spellCreatingList.take(type, count);
        changed(later, Topic::Spells, Topic::Account);
    };
    const auto missing = doAndAsk(
        player, production(spells, factoryId(player), ADD, type, count),
        [&] { return queueSpells(player, type, count); }, undo);
    if (!missing) changed(player, Topic::Spells, Topic::Account);
    return missing;
}

Missing removeCreateSpell(Player& player, int type, int count) {
    count = std::min(count, player.spellFactory.spellCreatingList.numOf(type));
    if (count <= 0) return {Missing::Unknown};
    const auto deed = [&] {
        unqueueSpells(player, type, count);
        return Missing{};
    };
    const auto undo = [queue = player.spellFactory.spellCreatingList](Player& later) {
        later.spellFactory.spellCreatingList = queue;
        changed(later, Topic::Spells, Topic::Account);
    };
    const auto missing = doAndAsk(player, production(spells, factoryId(player), CANCEL, type, count), deed, undo);
    changed(player, Topic::Spells, Topic::Account);
    return missing;
}

Missing quickCompletedSpells(Player& player) {
    if (!getCurCreatingSpell(player)) return {Missing::Unknown};
    if (const auto missing = gemsFor(player, getRemainTime(player))) return missing;
    player.requests.request(production(spells, factoryId(player), FINISH));
    return {};
}

Missing upgradeTech(Player& player, int type) {
    const auto undo = [=](Player& later) {
        if (later.labMgr.upgradeType == type) later.labMgr.upgradeType = 0;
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
    if (const auto missing = gemsFor(player, running->remainTime / 1000)) return missing;
    player.requests.request(production(research, labId(player), FINISH, running->type));
    return {};
}

void setTrainInfo(Player& player, const std::vector<p_train_queue>& queues) {
    for (const auto& queue : queues) {
        const BuildRecord* building = player.buildModel.find(queue.index);
        const ProductionQueue production{queue.start_time * 1000, queue.que};
        if (building && (building->bId == BARRACK || building->bId == DARK_BARRACKS))
            player.barrackMgr.barrackList[queue.index] = {queue.index, production};
        if (building && building->bId == SPELL_FACTORY) player.spellFactory.spellCreatingList = production;
    }
}

namespace {

void recvTroops(Player& player, const s2c_building_produce& reply) {
    if (reply.operate == ADD) queueSoldiers(player, reply.index, reply.class_, reply.count);
    Barrack* barrack = reply.operate == FINISH ? player.barrackMgr.getBarrack(reply.index) : nullptr;
    if (barrack)
        for (const auto& [from, type, count] : finishQueue(player, *barrack))
            allocSoldierToArmyCamp(player, type, count, from);
    changed(player, Topic::Training, Topic::Army, Topic::Account);
}

void recvSpells(Player& player, const s2c_building_produce& reply) {
    if (reply.operate != FINISH) return;
    finishSpellQueue(player);
    changed(player, Topic::Spells);
}

void recvResearch(Player& player, const s2c_building_produce& reply) {
    if (reply.operate != FINISH || !reply.class_ || player.labMgr.upgradeType != reply.class_) return;
    player.events(ResearchDone{reply.class_, upgradeTechCompleted(player), true});
    changed(player, Topic::Research);
}

void recv_building_produce(Player& player, const s2c_building_produce& reply) {
    if (reply.type == troops) recvTroops(player, reply);
    if (reply.type == spells) recvSpells(player, reply);
    if (reply.type == research) recvResearch(player, reply);
}

// A sync that crosses one of our requests lacks its change, so it is skipped; the next sync has it.
void recv_role_train_sync(Player& player, const s2c_role_train_sync& sync) {
    if (player.requests.isPending("building_produce") || player.requests.isPending("remove_troop")) return;
    std::vector<p_troop_info> soldiers;
    std::ranges::copy_if(sync.troop, std::back_inserter(soldiers), isTroop, &p_troop_info::type);
    resetTroopList(player, soldiers);
    setTrainInfo(player, sync.train);
    changed(player, Topic::Training, Topic::Spells);
}

}  // namespace

void registerArmyHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_building_produce>([&](const auto& reply) { recv_building_produce(player, reply); });
    handlers.on<s2c_role_train_sync>([&](const auto& sync) { recv_role_train_sync(player, sync); });
    handlers.on<s2c_remove_troop>([](const auto&) {});
}
