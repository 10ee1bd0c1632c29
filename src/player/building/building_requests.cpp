/*
 * Carries out the player's building actions at once and asks the server for the same, then applies
 * what the server reports. Most actions go through `change`, which runs a deed on the player's own
 * village and, if it succeeds, sends the request together with a way to undo it. The handlers at
 * the end deliver the server's side: the last index in use, the end of an upgrade and the find
 * under an obstacle. Both sides meet in nextBuildServerId, which a handler sets and pushNewBuild
 * counts on from.
 */
#include "player/building/building_requests.h"

#include <algorithm>
#include <iterator>

#include "common/game_types.h"
#include "common/gem_price.h"
#include "common/level_row.h"
#include "common/sane.h"
#include "common/text_ids.h"
#include "net/handlers.h"
#include "player/building/building_rules.h"
#include "player/building/building_undo.h"
#include "player/building/layouts.h"
#include "player/deed.h"
#include "player/reward/arrivals.h"

namespace {

// Shared by accelerate, which sends it, and holdUnansweredJobs, which looks for it among the
// pending requests.
constexpr const char* boosting = "operate_building_accelerate";

c2s_operate_building operation(const char* type, std::vector<int> buildings, Operate operate = START) {
    return {.type = type, .index = std::move(buildings), .operate = operate};
}

// Both snapshots must be taken before the deed, since they supply the amount spent and the state
// to return to. A deed that fails ends here with nothing sent. Buildings whose index isn't sure
// are refused first, because the request names them by index.
template <class Message>
Missing change(Player& player, const std::vector<int>& buildings, Message message, auto&& deed) {
    if (!std::ranges::all_of(buildings, [&](int id) { return hasSureIndex(player, id); })) return {Missing::Unanswered};
    const PursesBefore purses(player);
    const BuildingsBefore before(player, buildings);
    if (const Missing missing = deed()) return missing;
    purses.spentOn(player.requests.request(std::move(message))).undo(before.undo(player));
    changed(player, Topic::Buildings, Topic::Account);
    return {};
}

void announceLevel(Player& player, int serverId) {
    const BuildRecord* record = player.buildModel.find(serverId);
    // Silent while a job runs. A level that took no time is announced right away, the others when
    // recv_build_complate ends them.
    if (record && !record->isUpgrading()) player.events(LevelRose{serverId, record->bId, record->lev});
}

const char* jobOf(const BuildRecord& record) {
    return record.isUpgrading() ? "operate_building_upgrade" : "operate_building_remove";
}

// The server may not have begun this job yet.
bool isUnanswered(const Player& player, const BuildRecord& job) {
    // Rebuilds the request that would have started the job and looks for an equal one. A create
    // request carries no index, so a building at level 0 is matched by type: one pending barrack
    // makes all unfinished barracks count as unanswered.
    const auto start = operation(jobOf(job), {job.serverId});
    const bool isNew = job.lev == 0;
    return player.requests.isPending<c2s_operate_building>([&](const auto& asked) { return asked == start; }) ||
           player.requests.isPending<c2s_create_building>(
               [&](const auto& asked) { return isNew && asked.type == job.bId; });
}

// After a sleep, the price to finish a job may have fallen on this side alone.
bool isPriceSure(const Player& player, const BuildRecord& job) {
    // The full time of the job, for an upgrade that of the next level. If the time left still
    // costs as many gems as the full time, a late start on the server makes no difference to the
    // price. Otherwise the start must have been answered.
    const int whole = getBuildUpgradeTime(levelRow(job.bId, job.lev + (job.isUpgrading() ? 1 : 0)));
    return finishPrice(job) == countTimeNeedGem(whole) || !isUnanswered(player, job);
}

// Not every server collects what lies in a building that it upgrades.
Missing collectForUpgrade(Player& player, const BuildRecord& record, Purse* moved) {
    // The upgrade's own conditions are tested first, so that an upgrade bound to fail doesn't
    // empty the building.
    if (const Missing missing = checkBuildUpgrade(player.buildModel, record)) return missing;
    if (const Missing missing = checkResourseEnough(player, priceOf(*nextRow(record)))) return missing;
    return gatherResourse(player, record.serverId, moved);
}

}  // namespace

Missing pushNewBuild(Player& player, int buildType, int pos) {
    Build_Model& model = player.buildModel;
    if (!model.nextBuildServerId) return {Missing::Unanswered};
    // The request below doesn't carry this index, so client and server must count alike. If the
    // last index in use is 41, the next building is 42 here.
    const int id = model.nextBuildServerId;
    const PursesBefore purses(player);
    if (const Missing missing = placeBuilding(player, buildType, pos, id)) return missing;
    // Counted after the placement has succeeded, since a refused one must not use up an index.
    ++model.nextBuildServerId;
    const MapPoint at = getMapPointByNum(pos);
    purses.spentOn(player.requests.request(c2s_create_building{buildType, {at.x, at.y}}))
        .undo(undoOfNewBuilding(player, id));
    player.events(BuildingAdded{id, buildType});
    changed(player, Topic::Buildings, Topic::Account);
    return {};
}

Missing moveBuilds(Player& player, std::span<const p_building_pos> places) {
    std::vector<int> moved;
    for (const auto& place : places) moved.push_back(place.index);
    const auto deed = [&] { return moveBuildings(player, places); };
    const auto missing = places.size() == 1
                             ? change(player, moved, c2s_move_building{places.front()}, deed)
                             : change(player, moved, c2s_move_buildings{{places.begin(), places.end()}}, deed);
    if (missing) return missing;
    for (const auto& place : places) changeBuildPos(player, place);
    return {};
}

Missing upgradeBuild(Player& player, int serverId, int moneyType, Purse* moved) {
    const BuildRecord* record = player.buildModel.find(serverId);
    // The goods are gathered by a request of their own, ahead of the upgrade. What found no room
    // is still in the building, and startUpgrade tries it again after the payment has made some.
    // `moved` adds up both rounds.
    if (record && holdsGoods(*record))
        if (const Missing missing = collectForUpgrade(player, *record, moved)) return missing;
    const bool wall = record && record->bId == WALL;
    // Walls need a named currency and get gold by default. Other buildings must keep 0, because
    // startUpgrade refuses a choice for them.
    if (wall && !moneyType) moneyType = GOLD;
    const auto deed = [&] { return startUpgrade(player, serverId, moneyType, moved); };
    const auto missing = wall ? change(player, {serverId}, c2s_upgrade_building_ex{{serverId}, moneyType}, deed)
                              : change(player, {serverId}, operation("operate_building_upgrade", {serverId}), deed);
    if (!missing) announceLevel(player, serverId);
    return missing;
}

Missing upgradeLineWall(Player& player, std::span<const int> walls, int moneyType) {
    // The request names the filtered list, so the server is asked for just those walls that rise
    // here.
    const auto rising = upgradableWalls(player, walls);
    const auto missing = change(player, rising, c2s_upgrade_building_ex{rising, moneyType},
                                [&] { return raiseWalls(player, rising, moneyType); });
    if (!missing)
        for (const int id : rising) announceLevel(player, id);
    return missing;
}

Missing cancelBuildUpgrade(Player& player, int serverId) {
    const BuildRecord* record = player.buildModel.find(serverId);
    if (!record) return {Missing::Unknown};
    // Type and loss are read beforehand: the deed may erase the record, and its refund fills the
    // very room that the loss is measured against.
    const int type = record->bId;
    const Purse lost = lossOf(player, refundOf(*record));
    const auto missing = change(player, {serverId}, operation("operate_building_upgrade", {serverId}, CANCEL),
                                [&] { return stopUpgrade(player, serverId); });
    if (missing) return missing;
    // Stopping the construction of a building at level 0 takes it off the map.
    if (!player.buildModel.find(serverId)) player.events(BuildingGone{serverId, type});
    if (lost == Purse{}) player.events(Notice{tipText::buildingCancelled});
    tellLoss(player, lost);
    return {};
}

Missing removeBuild(Player& player, int serverId) {
    return change(player, {serverId}, operation("operate_building_remove", {serverId}),
                  [&] { return startRemoval(player, serverId); });
}

Missing cancelRemoveBuild(Player& player, int serverId) {
    const BuildRecord* record = player.buildModel.find(serverId);
    const Purse lost = record ? lossOf(player, refundOf(*record)) : Purse{};
    const auto missing = change(player, {serverId}, operation("operate_building_remove", {serverId}, CANCEL),
                                [&] { return stopRemoval(player, serverId); });
    if (!missing) tellLoss(player, lost);
    return missing;
}

Missing completedBuild(Player& player, int serverId) {
    const BuildRecord* record = player.buildModel.find(serverId);
    if (!record) return {Missing::Unknown};
    if (!isPriceSure(player, *record)) return {Missing::Unanswered};
    // Has to be remembered, since finishing clears the job. A finished removal leaves the obstacle
    // in the list until recv_end_Remove_Build takes it out.
    const bool upgrade = record->isUpgrading();
    const auto missing = change(player, {serverId}, operation(jobOf(*record), {serverId}, FINISH),
                                [&] { return finishJob(player, serverId); });
    if (missing) return missing;
    if (upgrade) announceLevel(player, serverId);
    player.events(Notice{tipText::buildingFinished});
    return {};
}

Missing gatherResourse(Player& player, int serverId, Purse* moved) {
    return change(player, {serverId}, operation("operate_building_gather", {serverId}),
                  [&] { return collect(player, serverId, moved); });
}

Missing accelerate(Player& player, int serverId, bool all) {
    const BuildRecord* record = player.buildModel.find(serverId);
    if (!record) return {Missing::Unknown};
    // A single building goes in unfiltered, so startBoosts can say why it is refused.
    const auto buildings = all ? boostable(player, record->bId) : std::vector<int>{serverId};
    return change(player, buildings, operation(boosting, buildings), [&] { return startBoosts(player, buildings); });
}

Missing fixCombBuild(Player& player, std::span<const int> buildings) {
    const std::vector<int> list(buildings.begin(), buildings.end());
    return change(player, list, operation("operate_building_mend", list), [&] { return mend(player, list); });
}

Missing fixAllCombBuild(Player& player) { return fixCombBuild(player, getAllBrokeBombList(player.buildModel)); }

Missing changeBuildAttackType(Player& player, int serverId) {
    return change(player, {serverId}, c2s_set_build_state{serverId, "state_building_attack"},
                  [&] { return switchAttackMode(player, serverId); });
}

void holdUnansweredJobs(Player& player, int seconds) {
    for (auto& [id, record] : player.buildModel.buildList) {
        if (!(record.isUpgrading() || record.isRemoving()) || !isUnanswered(player, record)) continue;
        int& left = record.isUpgrading() ? record.upgradeTime : *record.removeTime;
        // Makes up for time that passes before the server has answered the start: 30 more seconds
        // offset 30 that are counted off.
        left += seconds;
    }
    for (auto& [id, boost] : player.accelerateTimerList) {
        const bool isUnanswered = player.requests.isPending<c2s_operate_building>(
            [&](const auto& asked) { return asked.type == boosting && std::ranges::count(asked.index, id) > 0; });
        if (!isUnanswered) continue;
        boost.lastTime += seconds;
        // The start moves along with the time left, so the two still describe the same boost.
        boost.startTime += seconds;
    }
}

void send_remove_tomb(Player& player) {
    // Copied before the deed empties the list, and captured by value because the undo can run
    // after this function has returned. The undo appends, so tombstones added in the meantime are
    // kept.
    auto tombstones = player.buildModel.tombList;
    const auto deed = [&] {
        clearTombstones(player);
        return Missing{};
    };
    doAndAsk(player, c2s_remove_tombstone{}, deed, [tombstones](Player& later) {
        std::ranges::copy(tombstones, std::back_inserter(later.buildModel.tombList));
        later.events(BuildingsReset{});
    });
    changed(player, Topic::Account);
}

namespace {

void recvNewIndex(Player& player, const s2c_building_index& last) {
    // Just the first report counts. Later the local count may be ahead by buildings that the
    // server hasn't confirmed, and setting it back would hand out an index twice.
    if (!player.buildModel.nextBuildServerId) player.buildModel.nextBuildServerId = saneAmount(last.index) + 1;
}

void recv_build_complate(Player& player, const s2c_building_timeover& over) {
    // The message may belong to an earlier job of this building, and must then not end the one
    // that runs now.
    if (endsEarlierJob(player, over.index)) return;
    BuildRecord* record = player.buildModel.find(over.index);
    // A job already finished with gems is no longer upgrading, so a late message can't raise the
    // level a second time.
    if (!record || !record->isUpgrading()) return;
    raiseLevel(*record);
    announceLevel(player, over.index);
    changed(player, Topic::Buildings, Topic::Account);
}

void recv_end_Remove_Build(Player& player, const s2c_obstacle_inc_gem& found) {
    const BuildRecord* record = player.buildModel.find(found.index);
    if (!record) return;
    const int type = record->bId;
    player.buildModel.buildList.erase(found.index);
    // Added in 64 bits, so the sum can't overflow before saneAmount sees it.
    player.gem = saneAmount(std::int64_t{player.gem} + found.gem);
    player.events(BuildingGone{found.index, type, found.gem});
    changed(player, Topic::Buildings, Topic::Account);
}

}  // namespace

// The handlers hold the player by reference, so the player must outlive them.
void registerBuildingHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_building_index>([&](const auto& last) { recvNewIndex(player, last); });
    handlers.on<s2c_building_timeover>([&](const auto& over) { recv_build_complate(player, over); });
    handlers.on<s2c_obstacle_inc_gem>([&](const auto& found) { recv_end_Remove_Build(player, found); });
}
