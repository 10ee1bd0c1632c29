/*
 * Looks goods up in the shop table, prices them, checks whether they can be had now and sends the
 * purchase. buyGoods() keeps a fixed order: no purchase unanswered, goods available, price
 * affordable, then the request that carries the price. For a fill, the check, the price and the
 * request all take their amount from fillOf(), so they agree as long as the stocks don't change in
 * between. A shield also changes the player's own state here before the answer comes.
 */
#include "player/building/shop_goods.h"

#include <algorithm>

#include "common/calendar.h"
#include "common/gem_price.h"
#include "common/level_row.h"
#include "messages/role.h"
#include "net/requests.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "player/expedition/expedition_state.h"
#include "player/player.h"
#include "player/shields.h"

namespace {

constexpr int builderHutLadder = 8;  // the currency of goods whose price grows with the huts
constexpr int builderHutGoods = 20;  // the shop has a button of its own for it

int hutsOf(const Player& player) { return getWorkerCount(player.buildModel.buildList).all; }

Missing checkShield(const Player& player, int days) {
    return cooldownOf(player.of<Shields>(), days) > 0 ? Missing{Missing::Busy} : Missing{};
}

// The shield and its cooldown begin on the client at once; a refusal takes both back.
void startShield(Player& player, int days) {
    add_shield_time(player, days * secondsADay);
    setShieleBuyCd(player, days);
}

void buyShield(Player& player, const ShopRow& goods, Cost price) {
    player.requests.request(c2s_shop_resource{.type = goods.itemfunc, .param = goods.itemvalue})
        .spends(price)
        .undo([days = goods.itemvalue](Player& later) {
            Shields& shields = later.of<Shields>();
            // The days are subtracted instead of restoring the old end, so shield time gained or
            // lost since the request stays counted.
            shields.shield_time -= std::int64_t{days} * secondsADay;
            // What is left may already end in the past, and then it becomes noShield.
            if (shields.shield_time <= later.serverTick) shields.shield_time = noShield;
            shields.shiele_buy_cd.erase(days);
            changed(later, Topic::Account);
        });
    startShield(player, goods.itemvalue);
}

}  // namespace

const ShopRow* findGoods(int itemFunc, int value) {
    const auto goods = std::ranges::find_if(
        g_CSVConfig.shop, [&](const ShopRow& row) { return row.itemfunc == itemFunc && row.itemvalue == value; });
    return goods == g_CSVConfig.shop.end() ? nullptr : &*goods;
}

Fill fillOf(const Village& village, const ShopRow& goods) {
    const int resource = goods.itemfunc;
    const long long room = getAllRam(village.buildModel.buildList)[resource - GOLD];
    // With room for 10000, a value of 50 and 3000 held, the target is 5000 and 2000 are missing;
    // with 6000 held, nothing is. The product is formed in 64 bits, because room times percentage
    // can exceed an int before the division.
    const int target = static_cast<int>(room * goods.itemvalue / 100);
    return {target, std::max(target - held(village, resource), 0)};
}

Cost priceOf(const Player& player, const ShopRow& goods) {
    const auto [currency, amount] = goods.price;
    switch (goods.itemfunc) {
        case FILL_GOLD:
        case FILL_WATER:
        case FILL_OIL: {
            const Fill fill = fillOf(player, goods);
            const PriceKind kind = goods.itemfunc == FILL_OIL ? PriceKind::Oil : PriceKind::GoldOrWater;
            // A target already reached costs 0 gems without asking for an exchange price;
            // checkGoods() refuses such a fill.
            return {GEM, fill.missing ? x_gem_exchange_resource(kind, fill.missing) : 0};
        }
        case ENERGY: return {GEM, energyPrice(player.buyEnergyCount)};
        case NEW_BUILDING:
            return currency == builderHutLadder ? builderHutPrice(hutsOf(player)) : Cost{currency, amount};
        // The table's currency is ignored here: the amount counts as gems.
        default: return {GEM, amount};
    }
}

Missing checkGoods(const Player& player, const ShopRow& goods) {
    switch (goods.itemfunc) {
        case FILL_GOLD:
        case FILL_WATER:
        case FILL_OIL: return fillOf(player, goods).missing ? Missing{} : Missing{Missing::Place};
        case SHIELD: return checkShield(player, goods.itemvalue);
        case ARENA_ATTEMPTS: return {Missing::Unknown};  // not sold
        case NEW_BUILDING: {
            const Missing missing = checkBuild(player.buildModel, goods.itemvalue);
            return missing.what == Missing::Builder ? Missing{} : missing;
        }
        default: return {};
    }
}

int townHallLevelFor(const Player& player, const ShopRow& goods) {
    const BuildRow* row = g_CSVHashConfig.build.find(levelRow(goods.itemvalue, 1));
    const BuildLimitRow* limit = g_CSVHashConfig.buildlimit.find(goods.itemvalue);
    if (!row || !limit) return 0;
    const int standing = getBuildCountAndMax(player.buildModel, goods.itemvalue).count;
    // Limits of 1, 1 and 2 at levels 1 to 3 with one building standing give 3. The search starts
    // no lower than the level that the building's first row demands.
    for (int level = std::max(row->NeedCampLevel, 1); level <= static_cast<int>(limit->levels.size()); ++level)
        if (limit->at(level) > standing) return level;
    return 0;
}

int getFreeBuildCount(const Player& player, int category) {
    int free = 0;
    for (const ShopRow& goods : g_CSVConfig.shop) {
        if (goods.itemfunc != NEW_BUILDING || goods.id == builderHutGoods) continue;
        if (category && goods.shopid != category) continue;
        const auto [standing, allowed] = getBuildCountAndMax(player.buildModel, goods.itemvalue);
        free += allowed - standing;
    }
    return std::max(free, 0);
}

Missing buyGoods(Player& player, const ShopRow& goods) {
    // This comes first, so that nothing is checked or sent while an earlier purchase is
    // unanswered.
    if (player.requests.mustWait(c2s_shop_resource{})) return {Missing::Unanswered};
    if (const Missing missing = checkGoods(player, goods)) return missing;
    const Cost price = priceOf(player, goods);
    if (const Missing missing = checkResourseEnough(player, price)) return missing;
    // Shields take their own path because their request needs an undo for the time granted at
    // once.
    if (goods.itemfunc == SHIELD) {
        buyShield(player, goods, price);
        return Missing{};
    }
    // The fills are numbered 1 to 3. They send the units missing, such as 2000 for a storage with
    // 3000 of a target of 5000, while other goods send the table's value.
    const bool fills = goods.itemfunc <= FILL_OIL;
    const int amount = fills ? fillOf(player, goods).missing : goods.itemvalue;
    player.requests.request(c2s_shop_resource{.type = goods.itemfunc, .param = amount}).spends(price);
    return {};
}
