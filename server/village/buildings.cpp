// Buildings, their jobs and what they make.
#include "common/game_types.h"
#include "messages/building.h"
#include "player/building/building_deeds.h"
#include "player/village_time.h"
#include "server/reward/tallies.h"
#include "server/village/army.h"
#include "server/village/refunds.h"
#include "server/village/village_work.h"
#include "server/world.h"

namespace server {
namespace {

void createBuilding(Session& session, const c2s_create_building& request) {
    Village& village = session.account->village;
    int& next = village.buildModel.nextBuildServerId;
    if (session.refuses(request, placeBuilding(village, request.type,
                                               getNumByMapPoint(request.pos.pos_x, request.pos.pos_y), next)))
        return;
    ++next;
    session.reply(s2c_create_building{});
}

void clearObstacle(Session& session, int serverId) {
    const int gems = session.random.between(0, mostGemsInAnObstacle);
    session.account->village.buildModel.buildList.erase(serverId);
    session.account->village.gem += gems;
    count(*session.account, MissionType::Obstacle);
    session.push(s2c_obstacle_inc_gem{serverId, gems});
}

Missing operateUpgrade(Session& session, int serverId, int operate) {
    Village& village = session.account->village;
    const BuildRecord* record = village.buildModel.find(serverId);
    if (operate == START) return upgradeAndRefund(*session.account, serverId);
    if (operate == CANCEL) return stopUpgrade(village, serverId);
    if (operate != FINISH || !record || !record->isUpgrading()) return {Missing::Unknown};
    const Missing missing = finishJob(village, serverId);
    if (!missing) session.push(s2c_building_timeover{serverId});
    return missing;
}

Missing operateRemoval(Session& session, int serverId, int operate) {
    Village& village = session.account->village;
    const BuildRecord* record = village.buildModel.find(serverId);
    if (operate == START) return startRemoval(village, serverId);
    if (operate == CANCEL) return stopRemoval(village, serverId);
    if (operate != FINISH || !record || !record->isRemoving()) return {Missing::Unknown};
    const Missing missing = finishJob(village, serverId);
    if (!missing) clearObstacle(session, serverId);
    return missing;
}

Missing gather(Session& session, int serverId) {
    Account& account = *session.account;
    Purse moved{};
    const Missing missing = collect(account.village, serverId, &moved);
    if (moved == Purse{}) {
        if (!missing) tellTotals(session);  // the client may be a moment ahead, and has booked something
        return missing;
    }
    count(account, MissionType::Collect);
    if (account.village.buildModel.find(serverId)->bId != CLAN_CASTLE)
        count(account, MissionType::Harvest, 0, moved[0] + moved[1]);
    return missing;
}

void operateBuilding(Session& session, const c2s_operate_building& request) {
    Village& village = session.account->village;
    const int first = request.index.empty() ? 0 : request.index.front();
    Missing missing{Missing::Unknown};
    if (request.type == "operate_building_upgrade") missing = operateUpgrade(session, first, request.operate);
    if (request.type == "operate_building_remove") missing = operateRemoval(session, first, request.operate);
    if (request.type == "operate_building_gather") missing = gather(session, first);
    if (request.type == "operate_building_accelerate") missing = startBoosts(village, request.index);
    if (request.type == "operate_building_mend") missing = mend(village, request.index);
    if (!session.refuses(request, missing)) session.reply(s2c_operate_building{});
}

void upgradeWalls(Session& session, const c2s_upgrade_building_ex& request) {
    Village& village = session.account->village;
    const BuildRecord* first = request.index.empty() ? nullptr : village.buildModel.find(request.index.front());
    if (!first || first->bId != WALL) return session.refuse(request, ERROR_NOT_FOUND);
    const bool one = request.index.size() == 1;
    session.refuses(request, one ? startUpgrade(village, request.index.front(), request.money_type)
                                 : raiseWalls(village, request.index, request.money_type));
}

// At the login, the client is told whole units of each stock and counts on from them. So does the server.
void forgetFractions(Session& session) {
    for (auto& [id, record] : session.account->village.buildModel.buildList) record.unstocked = 0;
}

}  // namespace

void letVillageWork(Session& session, std::int64_t now) {
    const std::int64_t before = session.account->village.serverTick;
    const Passed passed = passTime(session.account->village, now);
    count(*session.account, MissionType::Train, 0, static_cast<int>(passed.trained.size()));
    for (const int obstacle : passed.removals) clearObstacle(session, obstacle);
    for (const int building : passed.upgraded) session.push(s2c_building_timeover{building});
    confirmArmy(session, before);
}

void serveBuildings(Desk& desk) {
    desk.afterLogin(forgetFractions);
    desk.on<c2s_create_building>(createBuilding);
    desk.on<c2s_operate_building>(operateBuilding);
    desk.on<c2s_upgrade_building_ex>(upgradeWalls);
    desk.on<c2s_move_building>([](Session& session, const auto& request) {
        const std::vector place{request.pos};
        if (!session.refuses(request, moveBuildings(session.account->village, place)))
            session.reply(s2c_move_building{});
    });
    desk.on<c2s_move_buildings>([](Session& session, const auto& request) {
        session.refuses(request, moveBuildings(session.account->village, request.pos));
    });
    desk.on<c2s_set_build_state>([](Session& session, const auto& request) {
        session.refuses(request, switchAttackMode(session.account->village, request.index));
    });
    desk.on<c2s_remove_tombstone>([](Session& session, const auto&) { clearTombstones(session.account->village); });
}

}  // namespace server
