/*
 * Shows the troops of each army camp as people on the village map. mapSoldierList_ holds those who
 * belong to a camp; removeSoldierList_ holds those who only cross the map, towards the clan castle
 * or off it. The event methods change these lists or set people walking, and step moves everybody
 * once per frame. Camps that were moved wait in resettled_, from where strollAgain works them off
 * in portions.
 */
#include "soldier/camp_troops.h"

#include <algorithm>

#include "common/constants_battle.h"
#include "core/random.h"
#include "soldier/unit_rows.h"

namespace {

constexpr MapPoint corner{fineGridWidth, fineGridWidth}, wayOut{fineGridWidth - 1, fineGridWidth - 1};

}  // namespace

CampTroops::CampTroops(VillageGround& ground) : ground_(ground) {
    for (const auto& [camp, troops] : ground_.player.armyCampMgr.armyCampList)
        for (const p_troop_info& troop : troops)
            if (isUnit(troop.type, std::max(1, troop.level)))
                for (int i = 0; i < troop.num; ++i) add(camp, troop.type, troop.level).putBeside(ground_, camp);
}

Person& CampTroops::add(int camp, int type, int level) {
    return *mapSoldierList_[camp].emplace_back(makePerson<Walker>(ground_, type, std::max(1, level)));
}

void CampTroops::appendMapSoldier(const SoldiersArrive& arrival) {
    if (!ground_.find(arrival.campServerId) || !isUnit(arrival.type, std::max(1, arrival.level))) return;
    // Without a building of origin the troops are bound for the castle and join no camp. With one,
    // that building must exist, because they start from a cell beside it.
    if (!arrival.fromServerId) return sendToCastle(arrival);
    if (!ground_.find(arrival.fromServerId)) return;
    for (int i = 0; i < arrival.count; ++i) {
        Person& person = add(arrival.campServerId, arrival.type, arrival.level);
        person.walker->putOn(ground_.cellIn(arrival.fromServerId, 0, 3));
        person.walker->stroll(arrival.campServerId);
    }
}

void CampTroops::sendToCastle(const SoldiersArrive& arrival) {
    for (int i = 0; i < arrival.count; ++i) {
        auto person = makePerson<Walker>(ground_, arrival.type, arrival.level);
        person->walker->putOn(corner);
        person->walker->leave(ground_.cellIn(arrival.campServerId, 0, 3));
        // They never enter mapSoldierList_, so removeMapSoldier, walkSome and soldierLevelChange
        // do not touch them.
        removeSoldierList_.push_back(std::move(person));
    }
}

void CampTroops::removeMapSoldier(const SoldiersLeave& departure) {
    People& camp = mapSoldierList_[departure.campServerId];
    for (int i = 0; i < departure.count; ++i) {
        const auto one = std::ranges::find(camp, departure.type, [](const auto& person) { return person->type; });
        // Fewer people than the departure names is no error: with 2 left and a count of 3, both go
        // and the loop ends.
        if (one == camp.end()) return;
        if (departure.donated) {
            (*one)->walker->leave(wayOut);
            removeSoldierList_.push_back(std::move(*one));
        }
        // After a donation this place holds a moved-out, empty pointer. It must go before the next
        // round, where find would follow it.
        camp.erase(one);
    }
}

void CampTroops::soldierLevelChange(int type, int level) {
    for (const auto& [camp, people] : mapSoldierList_)
        for (const auto& person : people)
            if (person->type == type) person->setLevel(level);
}

void CampTroops::moved(const std::set<int>& buildings) {
    for (const auto& [camp, people] : mapSoldierList_) {
        if (!buildings.contains(camp)) continue;
        resettled_.insert(camp);
        // Only marked here; the walking is started in strollAgain.
        for (const auto& person : people) person->unsettled = true;
    }
}

// Paths cost time: many troops set out over several frames.
void CampTroops::strollAgain() {
    int left = jq_config_soldier_pather_count;
    for (auto camp = resettled_.begin(); camp != resettled_.end(); camp = resettled_.erase(camp)) {
        for (const auto& person : mapSoldierList_[*camp]) {
            if (!person->unsettled) continue;
            // With a limit of 5, five people set out and the sixth ends the frame. The camp then
            // stays in resettled_, and the next frame passes over those already settled. A camp is
            // erased only when its whole list has been gone through.
            if (left-- == 0) return;
            person->unsettled = false;
            person->walker->stroll(*camp);
        }
    }
}

void CampTroops::walkSome(int count) {
    for (const auto& [camp, people] : mapSoldierList_) {
        if (people.empty()) continue;
        for (int i = 0; i < count; ++i) {
            Walker& walker = *ground_.random.pick(people)->walker;
            // The same person may be picked twice or be walking already, so count is the most that
            // set out from a camp, not a fixed number.
            if (walker.state() == Walker::Standing) walker.stroll(camp);
        }
    }
}

void CampTroops::step(double seconds) {
    strollAgain();
    for (auto& [camp, people] : mapSoldierList_) stepAll(people, seconds);
    stepAll(removeSoldierList_, seconds);
}
