/*
 * Reports the account's state once when it comes, then listens to the player's events and passes
 * on changes of balance and level. Balances go to the analytics alone, while a new level goes to
 * the channel as well.
 */
#include "platform/account_reports.h"

#include "game.h"
#include "platform/native.h"
#include "platform/platform_data.h"
#include "player/attributes.h"
#include "player/player.h"
#include "player/reward/vip.h"

namespace {

// The name of a resource in the operators' reports.
const char* coinName(int key) {
    // The reports have their own names: ATTR_GOLD is "iron" there and ATTR_WATER is "gold". A null
    // keeps other attributes out of them.
    switch (key) {
        case ATTR_GEM: return "gem";
        case ATTR_GOLD: return "iron";
        case ATTR_WATER: return "gold";
        case ATTR_OIL: return "mithril";
        default: return nullptr;
    }
}

void reportCoins(Analytics& analytics, const AttributesChanged& change) {
    for (const auto& [key, values] : change.values) {
        const auto [before, now] = values;
        const char* coin = coinName(key);
        if (!coin || before == now) continue;
        // Amounts are positive either way: from 50 to 30 is a loss of 20 with a total of 30.
        if (now > before)
            analytics.coinGained(coin, now - before, now);
        else
            analytics.coinLost(coin, before - now, now);
        if (key == ATTR_GEM) analytics.uploadNow();
    }
}

}  // namespace

void AccountReports::accountCame(const s2c_role_info& info) {
    Player& player = *game_.MyPlayer;
    Analytics& analytics = game_.host.native.analytics();
    analytics.login(
        {player.pId, player.lev, player.of<Vip>().vipLevel, player.gem, player.gold, player.water, player.oil});
    // An account without an earlier logout counts as new, and its creation is reported before its
    // entry.
    if (info.last_logout_time <= 0) game_.platform->SetRoleReport(RoleReport::createRole, player);
    game_.platform->SetRoleReport(RoleReport::enterServer, player);
    // The handler keeps references to the player and the analytics, so both must outlive this
    // connection.
    events_ = player.events.connect([this, &player, &analytics](const Event& event) {
        on<AttributesChanged>(event, [&](const auto& change) { reportCoins(analytics, change); });
        on<PlayerLevelRose>(event, [&](const auto& rise) {
            game_.platform->SetRoleReport(RoleReport::levelUp, player);
            analytics.level(rise.level);
        });
    });
}
