/*
 * Answers from the config tables and the building list what may be built, upgraded or removed,
 * what it costs and where it fits; no record is changed. The checks begin with the type's own row,
 * go on to the town hall and the other buildings needed, and end with a free builder. They stop at
 * the first thing missing, so their order decides which reason is given. A place is named by its
 * anchor, the corner with the highest coordinates.
 */
#include "player/building/building_rules.h"

#include <algorithm>

#include "common/level_row.h"

const BuildRow* nextRow(const BuildRecord& record) {
    return g_CSVHashConfig.build.find(levelRow(record.bId, record.lev + 1));
}

int getBuildUpgradeTime(int rowId) {
    const BuildRow* row = g_CSVHashConfig.build.find(rowId);
    return row ? getSecByDHMS(row->CostTime) : -1;
}

Cost priceOf(const BuildRow& row, int moneyType) {
    // Gold or water named by the caller counts even when the row's price in it is 0. Otherwise the
    // first price that isn't 0 is taken.
    if (moneyType == GOLD) return {GOLD, row.CostGold};
    if (moneyType == WATER) return {WATER, row.CostHolyWater};
    if (row.CostGold) return {GOLD, row.CostGold};
    if (row.CostHolyWater) return {WATER, row.CostHolyWater};
    return row.CostOil ? Cost{OIL, row.CostOil} : Cost{};
}

Cost removalPriceOf(const BuildRow& row) {
    return row.CostGold ? Cost{GOLD, row.CostGold} : Cost{WATER, row.CostHolyWater};
}

Cost builderHutPrice(int hutsStanding) {
    constexpr int gems[] = {0, 250, 500, 1000, 2000};
    // The first hut is free, the fifth costs 2000, and the clamp keeps larger counts at that last
    // price.
    return {GEM, gems[std::clamp(hutsStanding, 0, 4)]};
}

int ammunitionOf(const BuildRow& row) { return row.repaire[2] > 1 ? row.repaire[2] : 0; }

Cost repairPriceOf(const BuildRecord& record) {
    const BuildRow* row = record.configData();
    if (!row) return {};
    const auto [resource, price, capacity] = row->repaire;
    if (!ammunitionOf(*row)) return {resource, record.isBroke() ? price : 0};
    const long long lacking = std::max(capacity - record.bulletCount, 0);
    // Rounded up, so that a single shot isn't free: at a price of 50 and a capacity of 100, one
    // lacking shot costs (50 + 99) / 100 = 1. The capacity is above 1 here, since ammunitionOf
    // gave no 0.
    return {resource, static_cast<int>((lacking * price + capacity - 1) / capacity)};
}

WorkerCount getWorkerCount(const BuildList& buildings) {
    WorkerCount workers;
    for (const auto& [id, record] : buildings) {
        if (record.bId == BUILDER_HUT) {
            ++workers.free;
            ++workers.all;
        }
        if (record.isUpgrading()) --workers.free;
        if (record.isRemoving()) --workers.free;
    }
    return workers;
}

ShortestJob getMinTimeUpdateBuild(const BuildList& buildings) {
    ShortestJob shortest;
    for (const auto& [id, record] : buildings) {
        // A removal that has reached 0 seconds is no longer a running job and is passed over. Of
        // equal times the first one met stays.
        const int seconds = record.isUpgrading() ? record.upgradeTime : record.isRemoving() ? *record.removeTime : 0;
        if (seconds && (!shortest.serverId || seconds < shortest.seconds)) shortest = {id, seconds};
    }
    return shortest;
}

BuildCount getBuildCountAndMax(const Build_Model& model, int buildType) {
    const auto count =
        std::ranges::count(model.buildList, buildType, [](const auto& entry) { return entry.second.bId; });
    const BuildLimitRow* limit = g_CSVHashConfig.buildlimit.find(buildType);
    return {static_cast<int>(count), limit ? limit->at(model.townHallLevel()) : 0};
}

bool overlap(const BuildRow& a, int posA, const BuildRow& b, int posB) {
    const MapPoint p = getMapPointByNum(posA), q = getMapPointByNum(posB);
    if (!onGrid(p) || !onGrid(q)) return false;
    // A building covers CoverRect cells down from its anchor. One of 3 at x = 10 covers 8 to 10,
    // and one of 2 at x = 12 covers 11 and 12: 10 > 12 - 2 fails, so they may touch.
    return p.x > q.x - b.CoverRect && q.x > p.x - a.CoverRect && p.y > q.y - b.CoverRect && q.y > p.y - a.CoverRect;
}

bool standsOnGrid(const BuildRow& row, int pos) {
    const MapPoint anchor = getMapPointByNum(pos);
    // Cells count from 1: a building of 3 may have its anchor at 3, but at 2 it would reach cell
    // 0.
    return onGrid(anchor) && anchor.x >= row.CoverRect && anchor.y >= row.CoverRect;
}

bool fits(const BuildList& buildings, const BuildRow& row, int pos, int exceptServerId) {
    return standsOnGrid(row, pos) && std::ranges::none_of(buildings, [&](const auto& entry) {
               const BuildRow* other = entry.second.configData();
               return entry.first != exceptServerId && other && overlap(row, pos, *other, entry.second.pos);
           });
}

Missing checkBuilder(const Build_Model& model, int buildType) {
    const bool needed = buildType != BUILDER_HUT && getWorkerCount(model.buildList).free <= 0;
    return needed ? Missing{Missing::Builder} : Missing{};
}

Missing checkStanding(const Build_Model& model, int buildType, int leastLevel) {
    Missing missing{Missing::Building, buildType, leastLevel};
    for (const auto& [id, record] : model.buildList) {
        if (record.bId != buildType || record.lev < leastLevel) continue;
        // One idle building is enough, so the search goes on past those being upgraded and
        // remembers them as the better reason.
        if (!record.isUpgrading()) return {};
        missing = {Missing::Upgrade, buildType};
    }
    return missing;
}

namespace {

Missing checkNeeds(const Build_Model& model, const BuildRow& row) {
    if (model.townHallLevel() < row.NeedCampLevel) return {Missing::Level, TOWN_HALL, row.NeedCampLevel};
    for (const auto [type, level] : row.NeedOtherBuild) {
        const Missing missing = type && level ? checkStanding(model, type, level) : Missing{};
        if (missing) return missing;
    }
    return {};
}

}  // namespace

Missing checkBuild(const Build_Model& model, int buildType) {
    const BuildRow* row = g_CSVHashConfig.build.find(levelRow(buildType, 1));
    if (!row || row->Type == OBSTACLE_CATEGORY) return {Missing::Unknown};
    const auto [count, max] = getBuildCountAndMax(model, buildType);
    // Must precede the count: with a limit of 0 the town hall is too low, not the number used up.
    if (!max) return {Missing::Level, TOWN_HALL, row->NeedCampLevel};
    if (count >= max) return {Missing::Count, buildType, max};
    if (const auto missing = checkNeeds(model, *row)) return missing;
    return checkBuilder(model, buildType);
}

Missing checkBuildUpgrade(const Build_Model& model, const BuildRecord& record) {
    const BuildRow* own = record.configData();
    if (!own || own->Type == OBSTACLE_CATEGORY) return {Missing::Unknown};
    // A building below level 1 is still under construction.
    if (record.isUpgrading() || record.lev < 1) return {Missing::Busy};
    if (record.bId == CLAN_CASTLE && record.isBroke()) return {Missing::Building, CLAN_CASTLE, record.lev};
    const BuildRow* next = nextRow(record);
    if (!next) return {Missing::TopLevel};
    // The needs are those of the level to be reached, not of the present one.
    if (const auto missing = checkNeeds(model, *next)) return missing;
    return checkBuilder(model, record.bId);
}

Missing checkRemoval(const Build_Model& model, const BuildRecord& record) {
    const BuildRow* row = record.configData();
    if (!row || row->Type != OBSTACLE_CATEGORY) return {Missing::Unknown};
    // Even 0 seconds left counts as busy, because the optional still holds a value.
    if (record.removeTime) return {Missing::Busy};
    return checkBuilder(model, 0);
}
