#include <algorithm>

#include "common/calendar.h"
#include "common/constants_rules.h"
#include "common/gem_price.h"
#include "player/attributes.h"
#include "player/building/shop_goods.h"
#include "player/village.h"
#include "server/world.h"

namespace server {
namespace {

// Sells only as much as the storages hold: nobody pays for what would be lost.
Missing buyResource(Village& village, int resource, int amount) {
    if (amount <= 0) return {Missing::Unknown};
    const PriceKind kind = resource == OIL ? PriceKind::Oil : PriceKind::GoldOrWater;
    if (const Missing missing = spend(village, {GEM, x_gem_exchange_resource(kind, amount)})) return missing;
    const int before = held(village, resource);
    allocResourse(village, {resource, amount});
    return held(village, resource) - before < amount ? Missing{Missing::Place} : Missing{};
}

Missing buyShield(Account& account, int days, std::int64_t now) {
    const ShopRow* goods = findGoods(SHIELD, days);
    if (!goods) return {Missing::Unknown};
    const auto cooldown = std::ranges::find_if(
        account.cooldowns, [&](const p_cooldown& cd) { return cd.type == "cd_type_buy_shield" && cd.index == days; });
    if (cooldown != account.cooldowns.end()) {
        if (now < cooldown->begtime + jq_shield_cd_value[days] * secondsADay) return {Missing::Busy};
        account.cooldowns.erase(cooldown);
    }
    if (const Missing missing = spend(account.village, {GEM, goods->price[1]})) return missing;
    account.shield_time = std::max(account.shield_time, now) + days * secondsADay;
    account.cooldowns.push_back({"cd_type_buy_shield", days, now});
    return {};
}

// Slots of the heroes' bag and store.
Missing buySlots(Account& account, int kind, int count) {
    const ShopRow* goods = findGoods(kind, count);
    if (!goods) return {Missing::Unknown};
    const Missing missing = spend(account.village, {GEM, goods->price[1]});
    if (!missing) account.boughtSlots[kind] += count;
    return missing;
}

Missing sell(Account& account, const c2s_shop_resource& request, std::int64_t now) {
    switch (request.type) {
        case FILL_GOLD:
        case FILL_WATER:
        case FILL_OIL: return buyResource(account.village, request.type, request.param);
        case SHIELD: return buyShield(account, request.param, now);
        case HERO_BAG_SLOTS:
        case HERO_STORE_SLOTS: return buySlots(account, request.type, request.param);
        default: return {Missing::Unknown};
    }
}

void buy(Session& session, const c2s_shop_resource& request) {
    Village& village = session.account->village;
    if (session.refuses(request, sell(*session.account, request, session.now()))) return;
    if (request.type == SHIELD) session.push(s2c_cd_reset{session.account->cooldowns.back()});
    session.reply(s2c_shop_resource{.kvs = {{ATTR_GEM, village.gem},
                                            {ATTR_GOLD, village.gold},
                                            {ATTR_WATER, village.water},
                                            {ATTR_OIL, village.oil}},
                                    .arg1 = request.arg1,
                                    .arg2 = request.arg2,
                                    .arg3 = request.arg3,
                                    .arg4 = request.arg4});
}

}  // namespace

void serveShop(Desk& desk) { desk.on<c2s_shop_resource>(buy); }

}  // namespace server
