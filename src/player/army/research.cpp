/*
 * Keeps the levels of troops and spells and runs one research at a time. The levels stand in a
 * list sorted by type, and config rows are looked up by type and present level. beginResearch
 * checks, takes the price and notes start and end in server seconds, from which getCurUpgradeTech
 * reckons the progress. The level stays as it was until upgradeTechCompleted raises it and frees
 * the laboratory.
 */
#include "player/army/research.h"

#include <algorithm>

#include "common/level_row.h"
#include "hero/prices.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "player/village.h"

int getTechnologyLevelByType(const LabMgr& lab, int type) {
    const auto found = std::ranges::find(lab.technologyList, type, &p_technology::type);
    return found == lab.technologyList.end() ? 1 : found->level;
}

namespace {

// The binary search needs the list sorted by type. Inserting at the lower bound keeps it so and
// free of duplicates: with types 1 and 3 listed, 2 goes in before 3.
void setLevel(LabMgr& lab, int type, int level) {
    const auto at = std::ranges::lower_bound(lab.technologyList, type, {}, &p_technology::type);
    if (at != lab.technologyList.end() && at->type == type)
        at->level = level;
    else
        lab.technologyList.insert(at, {type, level});
}

const BuildRecord* getLabBuild(const Village& village) {
    const BuildRecord* lab = village.buildModel.firstOf(LABORATORY);
    return lab && lab->lev > 0 ? lab : nullptr;
}

Price itemPriceOf(const LabRow& row) { return {Price::Item, row.cost_item[0], row.cost_item[1]}; }

}  // namespace

// Types that `levels` doesn't name keep what they had, so this goes after initTechInfoList, which
// would set the levels back to 0.
void initTech(LabMgr& lab, const std::vector<p_technology>& levels) {
    for (const auto& tech : levels) setLevel(lab, tech.type, tech.level);
}

const BuildRow* getMaxLevelConfigByBuildType(int buildType) {
    const BuildRow* best = nullptr;
    // The hundreds of a row's id are its building type: 1203 belongs to type 12.
    for (const auto& row : g_CSVConfig.build)
        if (row.id / 100 == buildType && (!best || row.Level > best->Level)) best = &row;
    return best;
}

std::vector<int> researchable(int buildType) {
    const BuildRow* row = getMaxLevelConfigByBuildType(buildType);
    const auto units = row ? unitsMade(*row) : std::span<const int>{};
    return {units.begin(), units.end()};
}

void initTechInfoList(LabMgr& lab) {
    for (const int building : {BARRACK, SPELL_FACTORY, DARK_BARRACKS})
        for (const int type : researchable(building)) setLevel(lab, type, 0);
}

const SoldierRow* getSoldierInfo(const LabMgr& lab, int type) {
    return g_CSVHashConfig.soldier.find(levelRow(type, getTechnologyLevelByType(lab, type)));
}

const SpellRow* getSpellConfigInfo(const LabMgr& lab, int type) {
    return g_CSVHashConfig.spell.find(levelRow(type, getTechnologyLevelByType(lab, type)));
}

NextTech getNextUpgradeTechInfo(const LabMgr& lab, int type) {
    const int level = getTechnologyLevelByType(lab, type);
    // At level 0 this finds the row of level 1, the one that activation pays for.
    if (const LabRow* next = g_CSVHashConfig.lab.find(levelRow(type, level + 1))) return {next, false};
    const LabRow* own = g_CSVHashConfig.lab.find(levelRow(type, level));
    // When the present level has no row either, `top` stays false and the row null, so callers can
    // tell an unknown type from a finished one.
    return {own, own != nullptr};
}

double researchSeconds(const Village& village, const LabRow& row) {
    const BuildRecord* lab = getLabBuild(village);
    const BuildRow* level = lab ? lab->configData() : nullptr;
    const int percent = level ? functionValue(*level, TimePercent) : 0;
    // A percent of 0 means that none is set and counts as 100. With 80, a research of 36000
    // seconds takes 28800.
    return getSecByDHMS(row.upgrade_time) * (percent ? percent : 100) / 100.0;
}

int activationDungeon(const LabMgr& lab, int type) {
    const LabRow* row =
        getTechnologyLevelByType(lab, type) == 0 ? g_CSVHashConfig.lab.find(levelRow(type, 1)) : nullptr;
    return row ? row->dungeon_id : 0;
}

Missing canActive(const Village& village, int type, bool dungeonPassed) {
    if (getTechnologyLevelByType(village.labMgr, type) > 0) return {};
    const LabRow* row = g_CSVHashConfig.lab.find(levelRow(type, 1));
    if (!row) return {Missing::Unknown};
    // The dungeon is asked for before the items, so a player who lacks both hears of the dungeon
    // first.
    if (row->dungeon_id && !dungeonPassed) return {Missing::Research, type};
    return lacking(village, itemPriceOf(*row));
}

Missing canUpgradeTech(const Village& village, int type) {
    if (!getLabBuild(village)) return {Missing::Building, LABORATORY, 1};
    if (village.labMgr.isBusy()) return {Missing::Busy};
    const auto [row, top] = getNextUpgradeTechInfo(village.labMgr, type);
    // Has to come before the prices: at the top the row is that of the present level, which has
    // been paid for already.
    if (top) return {Missing::TopLevel};
    if (!row) return {Missing::Unknown};
    if (const Missing missing = lacking(village, itemPriceOf(*row))) return missing;
    return checkResourseEnough(village, {row->cost_type, row->cost_value});
}

Missing beginResearch(Village& village, int type) {
    if (const auto missing = canUpgradeTech(village, type)) return missing;
    // Never null here, since canUpgradeTech has turned down a type without a row.
    const LabRow& row = *getNextUpgradeTechInfo(village.labMgr, type).row;
    costResourse(village, {row.cost_type, row.cost_value});
    const double now = static_cast<double>(village.serverTick);
    village.labMgr.upgradeType = type;
    village.labMgr.startTime = now;
    village.labMgr.endTime = now + researchSeconds(village, row);
    return {};
}

std::optional<ProductionStatus> getCurUpgradeTech(const Village& village) {
    const LabMgr& lab = village.labMgr;
    // The level hasn't risen yet, so the next row is still the one under research.
    const LabRow* row = lab.isBusy() ? getNextUpgradeTechInfo(lab, lab.upgradeType).row : nullptr;
    if (!row) return {};
    const double left = std::max(lab.endTime - static_cast<double>(village.serverTick), 0.0),
                 whole = researchSeconds(village, *row);
    ProductionStatus status{lab.upgradeType, left <= 0, 100, left * 1000, left * 1000};
    // With 30 of 120 seconds left this gives 75. The laboratory's percent is read afresh, so
    // `whole` may be shorter than `left`; the floor keeps progress from going below 0.
    if (left > 0 && whole > 0) status.progress = std::max(100 - left / whole * 100, 0.0);
    return status;
}

// Call it only while upgradeType names a research, as the new level is reckoned from that type.
int upgradeTechCompleted(Village& village) {
    LabMgr& lab = village.labMgr;
    const int level = getTechnologyLevelByType(lab, lab.upgradeType) + 1;
    setLevel(lab, lab.upgradeType, level);
    // Troops and spells that stand ready get the new level too.
    for (Troops* ready : {&village.armyCampMgr.troopList, &village.spellFactory.spellCompletedList})
        for (p_troop_info& troop : *ready)
            if (troop.type == lab.upgradeType) troop.level = level;
    // Cleared last, because the loops above still compare with it.
    lab.upgradeType = 0;
    lab.startTime = lab.endTime = -1;
    return level;
}
