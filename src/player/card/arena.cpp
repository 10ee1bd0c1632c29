/*
 * Keeps the player's attack team in step with the server and counts honour and arena level.
 * Changes by the player go through sendTeam(), which raises the counter, announces the change and
 * sends the slots. If that is undone, requestArenaTeam() fetches the server's team again.
 */
#include "player/card/arena.h"

#include "common/constants_card.h"
#include "net/requests.h"
#include "player/player.h"

namespace {

constexpr int attackTeam = 1;  // `type` of a stored team

void recvPvPHeroArray(Player& player, const s2c_card_pvp_array& reply) {
    for (const p_stance& slot : reply.atk_array)
        player.of<Arena>().team.set({.pos = slot.pos, .hero_id = slot.hero_id});
    changed(player, Topic::Cards);
}

void sendTeam(Player& player) {
    Arena& arena = player.of<Arena>();
    ++arena.changes;
    changed(player, Topic::Cards);
    player.requests.request(c2s_card_pvp_setarray{attackTeam, arena.team.slots()}).undo(requestArenaTeam);
}

}  // namespace

void requestArenaTeam(Player& player) {
    // The counter is copied when the team is asked for. If it was 4 then and a swap has made it 5,
    // the reply is dropped, or it would overwrite the newer team.
    player.requests.request(c2s_card_pvp_array{})
        .then(player.life, [&player, changes = player.of<Arena>().changes](const s2c_card_pvp_array& reply) {
            if (changes == player.of<Arena>().changes) recvPvPHeroArray(player, reply);
        });
}

void callbackSelecteAttackHero(Player& player, std::span<const std::int64_t> heroes) {
    player.of<Arena>().team.fill(heroes);
    sendTeam(player);
}

bool swapArenaSlots(Player& player, int posA, int posB) {
    if (!player.of<Arena>().team.swap(posA, posB)) return false;
    sendTeam(player);
    return true;
}

void addHonour(Player& player, int amount) {
    player.of<Arena>().honourValue += amount;
    changed(player, Topic::Account);
}

void bookArenaFight(Player& player, const s2c_card_pvp_battle& battle) {
    // Fights that the player lost or didn't start himself change nothing.
    if (battle.victory != ownCamp || battle.atk.role_id != player.pId) return;
    // The level must change before addHonour(), which raises the topic for both.
    player.of<Arena>().pvpLevel += battle.pvplvl;
    addHonour(player, battle.honor);
}
