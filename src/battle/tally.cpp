/*
 * Keeps count of what falls in a fight and sums up the damage to resource buildings. countLoss()
 * sorts a fallen unit into the garrison lists and may bury it; countFallen() counts chosen kinds
 * of buildings. Tombs pile up in tombList, and reportedTombs marks how far countTomb() has handed
 * them out.
 */
#include "battle/tally.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/battle_field.h"
#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "common/level_row.h"

namespace {

int tombKindOf(int troop) {
    const SoldierRow* row = g_CSVHashConfig.soldier.find(levelRow(troop, 1));
    // Level 1 stands for the whole troop type. An unknown troop gets kind 1.
    return row && row->cost_type == OIL ? 2 : 1;
}

bool isBuiltOn(const BattleField& field, MapPoint cell) {
    return std::ranges::any_of(field.buildItemList, [&](const auto& entry) {
        const Build_Class& building = *entry.second;
        const int side = building.buildData.CoverRect;
        // The anchor is the highest cell of the square on both axes: side 3 at anchor 10 covers 8
        // to 10.
        const auto covers = [side](int anchor, int at) { return at <= anchor && at > anchor - side; };
        return covers(building.anchor.x, cell.x) && covers(building.anchor.y, cell.y);
    });
}

void count(std::map<int, p_troop_info>& list, const SoldierBase& unit) {
    auto& entry = list[levelRow(unit.sId, unit.lev)];
    entry.type = unit.sId;
    entry.level = unit.lev;
    ++entry.num;
}

}  // namespace

void Tally::countLoss(BattleField& field, const SoldierBase& unit) {
    if (unit.garrison == CLAN_CASTLE) count(lostCampList, unit);
    if (unit.garrison == TOWN_HALL) count(lostSlaveList, unit);
    const MapPoint cell = villageCellUnder(unit.getPosition());
    // The garrison lists are filled above this line because the defender's units leave here.
    if (!unit.isAttacker() || unit.isHero || !onGrid(cell)) return;
    const bool isTaken =
        std::ranges::any_of(tombList, [&](const auto& tomb) { return tomb.pos_x == cell.x && tomb.pos_y == cell.y; });
    // A cell takes one tomb at most, and none where a building is listed, so some fallen units
    // leave no tomb.
    if (isTaken || isBuiltOn(field, cell)) return;
    tombList.push_back({.type = tombKindOf(unit.sId), .pos_x = cell.x, .pos_y = cell.y});
    field.say(Buried{cell, tombList.back().type});
}

void Tally::countFallen(const Build_Class& building) {
    switch (building.buildId) {
        case TOWN_HALL:
        case MORTAR:
        case WALL:
        case CROSSBOW_TOWER:
        case FIRE_TOWER:
        case BUILDER_HUT: ++desList[building.buildId];
        default: return;
    }
}

std::vector<p_tombstone> Tally::countTomb() {
    // With 3 tombs reported and 5 in the list, the last two are returned and the mark moves to 5.
    // The list must therefore only grow at its end.
    const auto first = tombList.begin() + static_cast<std::ptrdiff_t>(std::exchange(reportedTombs, tombList.size()));
    return {first, tombList.end()};
}

std::vector<p_building_damage> countBuildBroke(const BattleField& field) {
    std::vector<p_building_damage> list;
    for (const auto& [id, building] : field.buildItemList) {
        const bool holdsResources = building->buildId == TOWN_HALL || resourceOfProducer(building->buildId) ||
                                    resourceOfStorage(building->buildId);
        const double left = building->allLife > 0 ? building->curLife / building->allLife : 0;
        // Rounding up keeps a building with 0.4 percent of its life at 1, so that 0 means that
        // nothing is left.
        if (holdsResources) list.push_back({.index = id, .damage = static_cast<int>(std::ceil(left * 100))});
    }
    return list;
}
