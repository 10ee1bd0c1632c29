/*
 * Follows the main missions and pays their awards. Goals about buildings, heroes and equipment are
 * read from what the account owns now, while the others come from the tallies. recount() passes
 * these figures to the missions in the account's list, as time passes and before the whole list is
 * sent.
 */
#include <algorithm>

#include "config/tables.h"
#include "player/reward/main_missions.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

// Starts from 0, which is therefore the answer for an empty collection.
int greatest(const auto& things, auto&& value) {
    int greatest = 0;
    for (const auto& thing : things) greatest = std::max(greatest, value(thing));
    return greatest;
}

// The best building of the type counts, not the sum: levels 3 and 5 give 5. A broken one counts as
// 0, whatever its level.
int buildingLevel(const Account& account, int type) {
    return greatest(account.village.buildModel.buildList, [&](const auto& entry) {
        return entry.second.bId == type && !entry.second.isBroke() ? entry.second.lev : 0;
    });
}

// The mission's target picks what is compared: 1 the level, 2 the colour, anything else the grade.
// The best hero counts.
int heroProgress(const Account& account, int what) {
    return greatest(account.village.heroes, [&](const auto& entry) {
        const Hero& hero = entry.second;
        return what == 1 ? hero.level : what == 2 ? hero.color : hero.grade;
    });
}

int pieceProgress(const Account& account, int what) {
    return greatest(account.village.equips,
                    [&](const auto& entry) { return what == 1 ? entry.second.grade : entry.second.color; });
}

// What the account has reached of a mission's goal. Trainings, raids and expeditions are counted where they happen.
int progressOf(const Account& account, const MainMissionRow& row) {
    switch (const auto type = static_cast<MissionType>(row.type)) {
        case MissionType::Build: return buildingLevel(account, row.target);
        case MissionType::Hero: return heroProgress(account, row.target);
        case MissionType::Equipment: return pieceProgress(account, row.target);
        default: return counted(account, type, row.target);
    }
}

std::vector<p_mission> recount(Account& account) {
    std::vector<p_mission> changed;
    for (auto& mission : account.missions.missionList) {
        const MainMissionRow* row = g_CSVHashConfig.mainMission.find(mission.id);
        // A mission whose row is gone from the tables stays in the list untouched, and only those
        // that advance() reports as changed are returned.
        if (row && advance(mission, progressOf(account, *row), row->count)) changed.push_back(mission);
    }
    return changed;
}

void tellProgress(Session& session, Span) {
    if (const auto changed = recount(*session.account); !changed.empty()) session.push(s2c_update_mission{changed});
}

void takeMissionAward(Session& session, const c2s_mission_take_award& request) {
    Account& account = *session.account;
    auto& missions = account.missions.missionList;
    const auto mission = std::ranges::find(missions, request.id, &p_mission::id);
    const MainMissionRow* row = g_CSVHashConfig.mainMission.find(request.id);
    // The state is the one left by the last recount, as nothing is counted anew here.
    if (mission == missions.end() || !row || mission->state != MISSION_AWARD_WAITS)
        return session.refuse(request, ERROR_NOT_FOUND);
    grant(account, awardOf(*row));
    // Takes the whole list and may change it, so the iterator found above isn't used from here on.
    takeAward(account.missions, request.id);
    session.reply(s2c_mission_take_award{request.id});
}

}  // namespace

void serveMissions(Desk& desk) {
    desk.asTimePasses(tellProgress);
    // The result of the recount is dropped, since the reply carries the full list anyway.
    desk.on<c2s_all_mission>([](Session& session, const auto&) {
        recount(*session.account);
        session.reply(s2c_all_mission{session.account->missions.missionList});
    });
    desk.on<c2s_mission_take_award>(takeMissionAward);
}

}  // namespace server
