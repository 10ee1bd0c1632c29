/*
 * Opens chests for gems, or a single one for nothing once its cooldown is over. canDraw decides
 * whether a draw may go out, and drawChests asks it before sending the request. The cooldown and
 * the count of draws change only when the answer comes, while the chests' contents reach listeners
 * through ChestsOpened from the registered handler.
 */
#include "player/reward/lottery.h"

#include <algorithm>

#include "common/constants_rules.h"
#include "config/design_config.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"

int chestPrice(Chests chests) {
    return chests == Chests::One ? g_DesignConfig.lottery_gem_cost : g_DesignConfig.batch_lottery_gem_cost;
}

// Never negative: once jq_lottery_cd seconds have passed since the start it stays 0, which
// isLotteryFree takes as free.
int lotteryCDTime(const Player& player) {
    const std::int64_t passed = player.serverTick - player.of<Lottery>().lotteryCDStartTime;
    return static_cast<int>(std::max<std::int64_t>(jq_lottery_cd - passed, 0));
}

bool isLotteryFree(const Player& player) { return lotteryCDTime(player) == 0; }

Missing canDraw(const Player& player, Chests chests) {
    // Checked first, so that not even a free draw can go out twice.
    if (player.requests.mustWait(c2s_lottery{})) return {Missing::Unanswered};
    if (chests == Chests::One && isLotteryFree(player)) return {};
    return checkResourseEnough(player, {GEM, chestPrice(chests)});
}

// The reply doesn't say which kind of draw it answers, so each request keeps its own.
Missing drawChests(Player& player, Chests chests) {
    if (const Missing missing = canDraw(player, chests)) return missing;
    const bool isSingle = chests == Chests::One;
    player.requests.request(c2s_lottery{static_cast<int>(chests), isSingle && isLotteryFree(player)})
        .then(player.life,
              [&player, isSingle](const auto&) {
                  // A draw of ten leaves the cooldown and the count as they are.
                  if (!isSingle) return;
                  Lottery& lottery = player.of<Lottery>();
                  lottery.lotteryCDStartTime = player.serverTick;
                  ++lottery.lotteryCount;
              })
        .finally(player.life, [&player] { changed(player, Topic::Lottery); });
    // Announced at once, because the request now under way changes what canDraw answers; `finally`
    // announces it again when that ends.
    changed(player, Topic::Lottery);
    return {};
}

void registerLotteryHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_lottery>([&player](const auto& reply) {
        player.events(ChestsOpened{reply});
        changed(player, Topic::Lottery);
    });
}
