/*
 * Runs the lucky wheel from payment to the news of a win. goLottery picks the price, takes tickets
 * or the free turn at once and sends the request, whose undo step can give them back. The reply
 * raises WheelStopped with the win, or SpinFailed if the wheel has nothing to show. While the
 * wheel turns, news of the player's own win is held in `ownNews`; wheelRests must be called to let
 * it out. A `dialFreeTimer` of 0 means that a free turn is ready.
 */
#include "player/reward/wheel.h"

#include <algorithm>
#include <charconv>

#include "common/constants_rules.h"
#include "config/tables.h"
#include "messages/activity.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/awards.h"
#include "player/reward/vip.h"

namespace {

int ticketsOf(const Player& player) { return GetItemNum(player.items, wheelTicket); }

// Text that doesn't start with a number gives 0, since from_chars then leaves `number` untouched;
// "12x" gives 12.
int numberIn(const std::string& text) {
    int number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::vector<p_goods> goodsOf(const std::vector<int>& wins) {
    std::vector<p_goods> goods;
    for (const int win : wins)
        if (const auto* row = g_CSVHashConfig.roulette_lottery.find(win))
            goods.push_back({row->item_id, row->item_num});
    return goods;
}

// Gems aren't taken here, only tickets and the free turn.
void pay(Player& player, SpinPrice price) {
    if (price.kind == SpinPrice::Tickets) takeItems(player.items, wheelTicket, price.amount);
    if (price.kind == SpinPrice::Free) player.of<Wheel>().dialFreeTimer = player.serverTick;
    changed(player, Topic::Wheel, Topic::Items);
}

// Gives back only what the server hasn't set anew since the payment. If it did charge, its totals will say so.
void giveBack(Player& player, SpinPrice price, int ticketsLeft, std::int64_t paidAt) {
    // Of 5 tickets one was spent and 4 were left: if there are still 4, one comes back. Any other
    // number means that the count has changed since and stands.
    if (price.kind == SpinPrice::Tickets && ticketsOf(player) == ticketsLeft)
        AddItemByID(player.items, wheelTicket, price.amount);
    std::int64_t& lastFreeTurn = player.of<Wheel>().dialFreeTimer;
    // The same test for the free turn: a time other than that of the payment was set later and is
    // kept.
    if (price.kind == SpinPrice::Free && lastFreeTurn == paidAt) lastFreeTurn = 0;
    changed(player, Topic::Wheel, Topic::Items);
}

}  // namespace

SpinPrice spinPrice(const Player& player, int times) {
    if (times == 1 && !player.of<Wheel>().dialFreeTimer) return {SpinPrice::Free};
    // Tickets pay for all turns or none: 7 tickets for 10 turns means gems for all ten.
    if (ticketsOf(player) >= times) return {SpinPrice::Tickets, times};
    return {SpinPrice::Gems, times * jq_dial_need_dem};
}

int spinsWithoutGems(const Player& player) { return ticketsOf(player) + (player.of<Wheel>().dialFreeTimer ? 0 : 1); }

std::int64_t secondsToFreeSpin(const Player& player) {
    const std::int64_t lastFreeTurn = player.of<Wheel>().dialFreeTimer;
    if (!lastFreeTurn) return 0;
    return std::max<std::int64_t>(lastFreeTurn + freeWheelSeconds(player.of<Vip>().vipLevel) - player.serverTick, 0);
}

const RouletteLotteryRow* shownWin(const std::vector<int>& wins) {
    // Of several wins the one with the highest row id is shown.
    const auto* best = wins.empty() ? nullptr : g_CSVHashConfig.roulette_lottery.find(std::ranges::max(wins));
    // A slot outside 1 to wheelSlots can't be pointed at, so it counts as no win to show.
    return best && best->view_type >= 1 && best->view_type <= wheelSlots ? best : nullptr;
}

Missing goLottery(Player& player, int times) {
    if (player.requests.mustWait(c2s_roulette_lottery{times})) return {Missing::Unanswered};
    // Settled before pay, which uses up the very tickets or free turn that the choice depends on.
    const SpinPrice price = spinPrice(player, times);
    if (price.kind == SpinPrice::Gems && player.gem < price.amount)
        return {Missing::Gems, GEM, price.amount - player.gem};
    pay(player, price);
    // From here on hearBroadcast holds back the player's own win, so that the news doesn't come
    // before the wheel stops.
    player.of<Wheel>().turns = true;
    const auto fail = [&player](auto...) { player.events(SpinFailed{}); };
    // `ticketsLeft` is read after the payment, as giveBack compares it with the tickets held
    // later.
    player.requests.request(c2s_roulette_lottery{times})
        .undo([price, ticketsLeft = ticketsOf(player), paidAt = player.serverTick](Player& later) {
            giveBack(later, price, ticketsLeft, paidAt);
        })
        .then(player.life,
              [fail](const auto& reply) {
                  if (!shownWin(reply.award_lst)) fail();
              })
        .refused(player.life, fail)
        .overdue(player.life, fail);
    return {};
}

void setFreeTurnUsed(Player& player, std::int64_t when) {
    player.of<Wheel>().dialFreeTimer = when;
    // Clears the time again at once if its wait is already over.
    coolWheel(player);
    changed(player, Topic::Wheel);
}

void coolWheel(Player& player) {
    std::int64_t& lastFreeTurn = player.of<Wheel>().dialFreeTimer;
    // The wait must be exceeded, not just reached: with 600 seconds, the turn becomes free at 601.
    if (!lastFreeTurn || player.serverTick - lastFreeTurn <= freeWheelSeconds(player.of<Vip>().vipLevel)) return;
    lastFreeTurn = 0;
    changed(player, Topic::Wheel);
}

void dial_pushNewItem(Player& player, int item, int count, std::string winner) {
    if (!GetItem(item)) return;
    auto& wins = player.of<Wheel>().dial_all_list;
    // The newest win stands in front with the highest number, so numbers go on rising after old
    // ones drop off the back.
    wins.push_front({wins.empty() ? 1 : wins.front().number + 1, item, count, std::move(winner)});
    if (wins.size() > dial_max_msg) wins.pop_back();
    changed(player, Topic::Wheel);
}

void noteOwnWins(Player& player, const Arrival& arrival) {
    for (const auto [item, count] : arrival.came) dial_pushNewItem(player, item, count, "你");
    tellLoss(player, arrival.lost);
}

void wheelRests(Player& player) {
    Wheel& wheel = player.of<Wheel>();
    wheel.turns = false;
    // The list is emptied before the events go out, so a listener that adds news can't disturb the
    // loop.
    for (const Broadcast& news : std::exchange(wheel.ownNews, {})) player.events(news);
}

void hearBroadcast(Player& player, const Broadcast& news) {
    constexpr int wheelWin = 2;  // its parameters: winner, item, count
    // The size is tested before `isOwn` reads the first parameter.
    const bool isWin = news.type == wheelWin && news.params.size() >= 3;
    const bool isOwn = isWin && news.params[0] == player.name;
    // Own wins are left out here, because noteOwnWins enters them.
    if (isWin && !isOwn) dial_pushNewItem(player, numberIn(news.params[1]), numberIn(news.params[2]), news.params[0]);
    if (Wheel& wheel = player.of<Wheel>(); isOwn && wheel.turns)
        wheel.ownNews.push_back(news);
    else
        player.events(news);
}

void registerWheelHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_roulette_lottery>([&](const auto& reply) {
        // Without a win to show, no room is used and the `then` step in goLottery reports the
        // failure.
        if (shownWin(reply.award_lst))
            player.events(WheelStopped{reply.award_lst, takeIn(roomWhenAsked(player), goodsOf(reply.award_lst))});
    });
}

// Moves the pointer one slot per tick for 31 steps, then one every third tick. It stops at
// dial_end once more than 47 steps are done, so dial_end must lie within 1 to wheelSlots or the
// run never ends.
void WheelRun::tick() {
    constexpr int quickSteps = 31, slowSteps = 16, ticksASlowStep = 3;
    over_ = steps_ > quickSteps + slowSteps && slot_ == dial_end;
    if (over_ || ++ticksSinceStep_ < (steps_ < quickSteps ? 1 : ticksASlowStep)) return;
    ticksSinceStep_ = 0;
    // Slots count from 1: with ten of them, step 12 lands on 12 % 10 + 1 = 3.
    slot_ = steps_++ % wheelSlots + 1;
}
