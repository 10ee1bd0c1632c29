/*
 * Asks the server for changes to equipment and carries its replies into the player's pieces and
 * bag. Loading, promoting and strengthening are checked locally first, and what is missing goes
 * back to the caller instead of a request. `player.equips` and `player.items` are written in the
 * receive functions, which then report the touched topics through `changed`. registerEquipHandlers
 * ties each reply type to its function and queues the two first fetches for the login.
 */
#include "hero/equip_requests.h"

#include "hero/equipment.h"
#include "hero/hero_store.h"
#include "hero/items.h"
#include "messages/equip.h"
#include "messages/goods.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"

Missing request_equip_load(Player& player, std::int64_t hero, std::int64_t piece) {
    const Missing missing = canWear(player, hero, piece);
    if (!missing) player.requests.request(c2s_equip_load{hero, piece});
    return missing;
}

void request_equip_unload(Player& player, std::int64_t hero, std::int64_t piece) {
    // Goes out without a check, so there is no Missing to return; receive_equip_unload empties the
    // slot once the reply is there.
    player.requests.request(c2s_equip_unload{hero, piece});
}

Missing request_equip_promote(Player& player, std::int64_t id, bool surely) {
    const p_equip* piece = GetEquip(player.equips, id);
    // This comes before the prices, so a waiting promotion is reported as Unanswered even if the
    // piece is unknown or too dear.
    if (player.requests.mustWait(c2s_equip_promote{})) return {Missing::Unanswered};
    // A null piece turns into Unknown, which also keeps the request below from dereferencing it.
    const Missing missing = piece ? canPay(player, evolutionPrices(*piece, surely)) : Missing{Missing::Unknown};
    if (!missing) player.requests.request(c2s_equip_promote{piece->hero_id, id, surely});
    return missing;
}

Missing request_equip_strengthen(Player& player, std::int64_t id) {
    const p_equip* piece = GetEquip(player.equips, id);
    if (player.requests.mustWait(c2s_equip_strengthen{})) return {Missing::Unanswered};
    // Same guard as for promotion: `piece` is read for the request only if nothing is missing,
    // which rules out null.
    const Missing missing = piece ? canPay(player, strengthenPrices(*piece)) : Missing{Missing::Unknown};
    if (!missing) player.requests.request(c2s_equip_strengthen{piece->hero_id, id});
    return missing;
}

namespace {

void receive_equip_fetch(Player& player, const s2c_equip_fetch& reply) {
    // Records are merged by id. A piece already held that the reply does not list stays, unlike
    // items in receive_goods_fetch.
    for (const p_equip& record : reply.equip_lst) AddEquip(player.equips, record);
    changed(player, Topic::Equips);
}

void receive_equip_load(Player& player, const s2c_equip_load& reply) {
    // A reply for a hero that the player does not hold changes nothing and reports nothing.
    if (!GetHeroData(player, reply.hero_id)) return;
    EquipItem(player.equips, reply.hero_id, reply.equip_id);
    changed(player, Topic::Equips);
}

void receive_equip_unload(Player& player, const s2c_equip_unload& reply) {
    if (!GetHeroData(player, reply.hero_id)) return;
    UnEquipItem(player.equips, reply.hero_id, reply.equip_id);
    changed(player, Topic::Equips);
}

void receive_equip_promote(Player& player, const s2c_equip_promote& reply) {
    // PromoteEquip does its work inside the condition. The wearer is taken over only if the piece
    // is held and had a next row to turn into.
    if (const auto piece = player.equips.find(reply.equip_id);
        piece != player.equips.end() && PromoteEquip(piece->second))
        piece->second.hero_id = reply.hero_id;
    // Runs even if the piece was not found. The counts are handed on as they stand, as new totals
    // and not as amounts spent.
    for (const auto& [item, count] : reply.materials) SetItemCountByID(player.items, item, count);
    changed(player, Topic::Equips, Topic::Items);
}

void receive_equip_strengthen(Player& player, const s2c_equip_strengthen& reply) {
    if (const auto found = player.equips.find(reply.equip_id); found != player.equips.end()) {
        p_equip& piece = found->second;
        // Grade and experience are the new values, not gains, so applying the same reply twice
        // does no harm.
        piece.grade = reply.grade;
        piece.exp = reply.exp;
        piece.hero_id = reply.hero_id;
    }
    changed(player, Topic::Equips);
}

// The reply lists every item, also those that a push has brought before it, so it replaces the bag.
void receive_goods_fetch(Player& player, const s2c_goods_fetch& reply) {
    // Without this, an item that the reply no longer lists would stay in the bag.
    player.items.clear();
    for (const auto& [item, count] : reply.goods_lst) AddItemByID(player.items, item, count);
    changed(player, Topic::Items);
}

// Unlike the fetch, a push touches only the pieces and items that it lists.
void receive_goods_update(Player& player, const s2c_goods_update& push) {
    for (const p_equip& record : push.equip_lst) AddEquip(player.equips, record);
    for (const auto& [item, count] : push.goods_lst) SetItemCountByID(player.items, item, count);
    changed(player, Topic::Items, Topic::Equips);
}

// `Reply` is deduced from the receiving function, so a registration can't pair a message with the
// wrong function. The stored lambda refers to the player, who must outlive the handlers' use of
// it.
template <class Reply>
void on(Handlers& handlers, Player& player, void (*receive)(Player&, const Reply&)) {
    handlers.on<Reply>([&player, receive](const Reply& reply) { receive(player, reply); });
}

}  // namespace

void registerEquipHandlers(Handlers& handlers, Player& player) {
    // The callback runs after this function has returned. That works because `player` is itself a
    // reference, so the capture reaches the player and not a local.
    player.atLogin.push_back([&] {
        player.requests.request(c2s_equip_fetch{});
        player.requests.request(c2s_goods_fetch{});
    });
    on(handlers, player, receive_equip_fetch);
    on(handlers, player, receive_equip_load);
    on(handlers, player, receive_equip_unload);
    on(handlers, player, receive_equip_promote);
    on(handlers, player, receive_equip_strengthen);
    on(handlers, player, receive_goods_fetch);
    on(handlers, player, receive_goods_update);
}
