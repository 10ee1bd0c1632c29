/*
 * Sells chests, singly or as a set, and grants what is drawn from the equipment table. Payment
 * comes first, then the turn that brings a rare piece is fixed, and then each turn is drawn and
 * granted. A single chest may be free once its cooldown is over.
 */
#include "player/reward/lottery.h"

#include <algorithm>

#include "common/constants_rules.h"
#include "config/tables.h"
#include "player/attributes.h"
#include "server/reward/grants.h"
#include "server/world.h"

namespace server {
namespace {

constexpr const char* freeChest = "cd_type_lottery";
constexpr int lastCurrency = 9, rareColor = 4, materialsInAChest = 3;
constexpr int pieceKind = 1, itemKind = 2, materialType = 4;

// The pool holds either only rare colours, from rareColor up, or only the others, so the table
// needs at least one grantable row of both sorts. Materials come three at a time unless rare;
// pieces come singly.
p_lottery_good drawGood(Random& random, bool rare) {
    std::vector<const EquipRow*> pool;
    for (const EquipRow& row : g_CSVConfig.equip)
        if (row.id > lastCurrency && (row.color >= rareColor) == rare && canBeGranted(row.id)) pool.push_back(&row);
    const EquipRow& row = *random.pick(pool);
    const bool isMaterial = row.type >= materialType;
    return {isMaterial ? itemKind : pieceKind, row.id, isMaterial && !rare ? materialsInAChest : 1, row.color};
}

// Any single chest starts the wait for the free one anew.
Missing payForOne(Session& session, bool free) {
    Account& account = *session.account;
    const auto last = std::ranges::find(account.cooldowns, freeChest, &p_cooldown::type);
    if (free && last != account.cooldowns.end() && session.now() - last->begtime < jq_lottery_cd)
        return {Missing::Busy};
    // The old entry goes before the new one is added, so the account keeps one cooldown of this
    // type.
    if (last != account.cooldowns.end()) account.cooldowns.erase(last);
    account.cooldowns.push_back({.type = freeChest, .begtime = session.now()});
    return free ? Missing{} : spend(account.village, {GEM, chestPrice(Chests::One)});
}

void openChests(Session& session, const c2s_lottery& request) {
    Account& account = *session.account;
    const auto chests = static_cast<Chests>(request.type);
    const bool isSingle = chests == Chests::One;
    if (!isSingle && chests != Chests::Ten) return session.refuse(request, ERROR_NOT_FOUND);
    if (session.refuses(request, isSingle ? payForOne(session, request.is_free)
                                          : spend(account.village, {GEM, chestPrice(chests)})))
        return;

    s2c_lottery reply;
    // A set has exactly one rare turn, picked at random, and leaves the counter of single chests
    // alone. That counter is read before it is raised, so the very first single chest is rare: if
    // drawsToRare were 10, so would be the 11th and the 21st.
    if (!isSingle)
        reply.lucky_turn = session.random.between(1, drawsToRare);
    else if (account.counts[ATTR_LOTTERY]++ % drawsToRare == 0)
        reply.lucky_turn = 1;
    for (int turn = 1; turn <= (isSingle ? 1 : drawsToRare); ++turn) {
        const p_lottery_good& good = reply.goods_lst.emplace_back(drawGood(session.random, turn == reply.lucky_turn));
        grant(account, {good.type_id, good.num});
    }
    session.reply(reply);
}

}  // namespace

void serveLottery(Desk& desk) { desk.on<c2s_lottery>(openChests); }

}  // namespace server
