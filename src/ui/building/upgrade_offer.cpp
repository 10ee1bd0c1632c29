/*
 * Works out what a building's next level costs and requires, and whether an upgrade can be ordered
 * now. upgradeOffer gathers everything for display, met or not, while canUpgradeBuild stops at the
 * first obstacle. Both take the price from the next level's row and the chosen currency.
 */
#include "ui/building/upgrade_offer.h"

#include <fmt/format.h>

#include "common/level_row.h"
#include "player/building/building_rules.h"
#include "player/player.h"

namespace {

std::vector<UpgradeNeed> needsOf(const Build_Model& model, const BuildRow& next) {
    std::vector<UpgradeNeed> needs;
    for (const auto [type, level] : next.NeedOtherBuild) {
        const BuildRow* row = g_CSVHashConfig.build.find(levelRow(type, level));
        // Pairs with a zero type or level ask for nothing, and those without a design row have no
        // name to show.
        if (!type || !level || !row) continue;
        const Missing missing = checkStanding(model, type, level);
        // The words differ when the needed building's upgrade has yet to finish; otherwise they
        // name the level to reach.
        const std::string goal = missing.what == Missing::Upgrade ? "完成升级" : fmt::format("达到{}级", level);
        needs.push_back({fmt::format("需要:{}{}", row->Name, goal), !missing});
    }
    return needs;
}

}  // namespace

UpgradeOffer upgradeOffer(const Player& player, const BuildRecord& record, int moneyType) {
    const BuildRow* next = nextRow(record);
    if (!next) return {};
    const Cost price = priceOf(*next, moneyType);
    // Zero once the level is reached: if the next level needs 5, a town hall of 4 gives 5 and one
    // of 5 gives 0.
    const int townHall = player.buildModel.townHallLevel() < next->NeedCampLevel ? next->NeedCampLevel : 0;
    std::vector<UpgradeNeed> needs = needsOf(player.buildModel, *next);
    // Joins the list only if there are other needs; alone it is left to townHallLevel, for which
    // the panel has a label of its own. It goes first so that it isn't cut off when the panel runs
    // out of lines.
    if (townHall && !needs.empty()) needs.insert(needs.begin(), {fmt::format("需要:大本营达到{}级", townHall), false});
    return {.next = next,
            .price = price,
            .payable = !checkResourseEnough(player, price),
            .seconds = getSecByDHMS(next->CostTime),
            .townHallLevel = townHall,
            .needs = std::move(needs)};
}

Missing canUpgradeBuild(const Player& player, const BuildRecord& record, int moneyType) {
    const Missing missing = checkBuildUpgrade(player.buildModel, record);
    // Every lack but that of a builder ends the check here. With no builder free the price is
    // still checked, and the result then speaks of resources only.
    if (missing && missing.what != Missing::Builder) return missing;
    return checkResourseEnough(player, priceOf(*nextRow(record), moneyType));
}
