/*
 * Draws awards, claim buttons and counts for the reward windows, and guards claims against full
 * storages. claimGoods() compares the goods with the room twice, once as the storages are and once
 * with claims on their way taken off, and then claims, asks or refuses.
 */
#include "ui/reward/claims.h"

#include <fmt/format.h>

#include "engine/widget/button.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "item/award_cell.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/activities.h"
#include "player/reward/arrivals.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/tips.h"

namespace {

// The room is taken by value, so takeIn() fills a copy and this remains a mere question.
bool fitInto(Purse room, std::span<const p_goods> goods) { return takeIn(room, goods).lost == Purse{}; }

}  // namespace

void showAwards(Game& game, Widget& cells, std::span<const p_goods> goods) {
    auto next = goods.begin();
    for (Widget* cell : inner::children<Widget>(cells)) {
        cell->setVisible(next != goods.end());
        // Goes on rather than stopping, so that the cells left over are hidden. Goods beyond the
        // last cell aren't shown.
        if (next == goods.end()) continue;
        setItemInfo(game, *cell, next->type_id, next->num);
        ++next;
    }
}

void showClaim(Button& button, Claim claim) {
    button.setVisible(true);
    button.setTitle(claim == Claim::Taken ? "已领取" : "领取");
    setUsable(button, claim == Claim::Ready);
}

void showCount(ProgressBar& bar, int count, int needed) {
    bar.setShare(count, needed);
    bar.setText(fmt::format("{}/{}", count, needed));
}

void claimGoods(Game& game, std::span<const p_goods> goods, std::function<void()> claim) {
    Player& player = *game.MyPlayer;
    // Copies the goods, since the popup may run this after the caller's span has ended.
    auto take = [&player, goods = std::vector(goods.begin(), goods.end()), claim = std::move(claim)] {
        claim();
        // Books the goods as on their way, so the next claim finds less room.
        takeIn(roomForClaims(player), goods);
    };
    // With room for 100 and 60 on their way, another 60 passes this test but not the next, which
    // sees 40.
    if (!fitInto(roomIn(player), goods))
        return game.dialogs->showPopup({popupText::overflowTitle, popupText::takeDespiteOverflow}, std::move(take));
    // What claims on their way bring may leave no room for this one.
    if (player.requests.changesOnTheirWay() && !fitInto(roomForClaims(player), goods))
        return game.tips->showTips(tipText::unanswered);
    take();
}

void claimActivityReward(Game& game, int activity, int key) {
    // A key that isn't among the rewards does nothing.
    for (const ActivityReward& reward : rewardsOf(*game.MyPlayer, activity))
        if (reward.key == key)
            claimGoods(game, reward.goods, [&game, activity, key] { claimReward(*game.MyPlayer, activity, key); });
}
