/*
 * Plays a prize wheel in lots of 1, 10 or 50 turns. A lot is paid for as a whole, by the free
 * turn, tickets or gems, before anything is drawn, so a refused payment grants nothing. Wins are
 * granted one by one, and the reply lists their row ids in the order drawn.
 */
#include <algorithm>

#include "common/constants_rules.h"
#include "config/tables.h"
#include "messages/activity.h"
#include "player/attributes.h"
#include "player/reward/awards.h"
#include "player/reward/vip.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

constexpr const char* freeTurn = "cd_type_roulette_lottery";
constexpr int rareOf = 50;  // one win in so many is told to everybody

bool takeFreeTurn(Session& session) {
    Account& account = *session.account;
    const auto last = std::ranges::find(account.cooldowns, freeTurn, &p_cooldown::type);
    if (last != account.cooldowns.end()) {
        // More than the wait must have passed: at exactly that many seconds the turn isn't free
        // yet.
        if (session.now() - last->begtime <= freeWheelSeconds(account.vip_level)) return false;
        account.cooldowns.erase(last);
    }
    account.cooldowns.push_back({.type = freeTurn, .begtime = session.now()});
    session.push(s2c_cd_reset{account.cooldowns.back()});
    return true;
}

// An empty Missing means paid. Tickets pay for the whole lot or not at all: with 9 tickets, 10
// turns cost gems only.
Missing pay(Session& session, int times) {
    Village& village = session.account->village;
    if (times == 1 && takeFreeTurn(session)) return {};
    if (GetItemNum(village.items, wheelTicket) >= times) {
        takeItems(village.items, wheelTicket, times);
        return {};
    }
    return spend(village, {GEM, times * jq_dial_need_dem});
}

int weightOfAll() {
    int sum = 0;
    for (const auto& row : g_CSVConfig.roulette_lottery) sum += row.weight;
    return sum;
}

// Takes weights off a drawn number until it reaches 0 or less. With weights 5, 3, 2, a 6 becomes
// 1, then -2: the second row wins.
const RouletteLotteryRow& draw(Random& random, int sum) {
    int left = random.between(1, sum);
    for (const auto& row : g_CSVConfig.roulette_lottery)
        if ((left -= row.weight) <= 0) return row;
    return g_CSVConfig.roulette_lottery.back();
}

void turn(Session& session, const c2s_roulette_lottery& request) {
    const int sum = weightOfAll();
    if (sum <= 0 || (request.times != 1 && request.times != 10 && request.times != 50))
        return session.refuse(request, ERROR_NOT_FOUND);
    if (session.refuses(request, pay(session, request.times))) return;
    s2c_roulette_lottery reply;
    for (int i = 0; i < request.times; ++i) {
        const auto& win = draw(session.random, sum);
        reply.award_lst.push_back(win.id);
        grant(*session.account, {win.item_id, win.item_num});
        // With a sum of 1000, rows of weight 20 or less are announced.
        if (win.weight * rareOf <= sum) tellEverybody(session, WHEEL_WIN, win.item_id, win.item_num);
    }
    session.account->counts[ATTR_DIAL] += request.times;
    count(*session.account, MissionType::WheelTurn, 0, request.times);
    session.reply(reply);
}

}  // namespace

void serveWheel(Desk& desk) { desk.on<c2s_roulette_lottery>(turn); }

}  // namespace server
