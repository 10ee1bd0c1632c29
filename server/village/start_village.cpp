#include "server/village/start_village.h"

#include <algorithm>

#include "common/constants_rules.h"
#include "hero/hero_store.h"
#include "player/army/research.h"

namespace server {
namespace {
constexpr int firstMission = 1001;

void build(Build_Model& model) {
    for (const StartBuildingRow& row : g_CSVConfig.startVillage) {
        BuildRecord& record = model.buildList[row.id];
        record.serverId = row.id;
        record.bId = row.building;
        record.lev = row.level;
        record.pos = getNumByMapPoint(row.x, row.y);
        record.state = row.broken ? brokenBit : 0;
    }
    model.nextBuildServerId = model.buildList.empty() ? 1 : model.buildList.rbegin()->first + 1;
}

void research(LabMgr& lab) {
    initTechInfoList(lab);
    for (p_technology& technology : lab.technologyList)
        if (std::ranges::find(startResearch, technology.type) != startResearch.end()) technology.level = 1;
}
}  // namespace

void furnish(Account& account, std::int64_t now) {
    Village& village = account.village;
    village.serverTick = now;
    build(village.buildModel);
    research(village.labMgr);
    for (const Cost gain : {Cost{GOLD, startGold}, {WATER, startWater}, {OIL, startOil}, {GEM, startGems}})
        allocResourse(village, gain);
    for (const auto& [type, count] : startTroops) addTroops(village.armyCampMgr.troopList, type, count, 1);
    addMission(account.missions, firstMission);
    joinHero(village, startHero);
}

}  // namespace server
