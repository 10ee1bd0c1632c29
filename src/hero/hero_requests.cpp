/*
 * Sends what the player asks of his heroes and applies the server's answers to them. The steps of
 * growth first pass through mayAsk, which looks for an awaited answer, then for the hero, then at
 * the rules of canDevelop; guarding and healing go out without that check. Heroes change here once
 * a message has come in, either in a receiver or in the reply callback of
 * request_hero_save_potential, and the change is then announced by topic. registerHeroHandlers
 * ties the receivers to their messages and queues the first fetch for login.
 */
#include "hero/hero_requests.h"

#include "hero/hero_store.h"
#include "messages/hero.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"

namespace {

// Whether the hero may take this step of growth. He may not while an earlier answer is awaited that decides its price.
Missing mayAsk(const Player& player, EnumHeroDevelopType step, const auto& request, int feed = FEED_NORMAL) {
    // This comes before the price check: while an answer is still awaited, the hero and the stock
    // that canDevelop would judge may be out of date.
    if (player.requests.mustWait(request)) return {Missing::Unanswered};
    const Hero* hero = GetHeroData(player, request.hero_id);
    return hero ? canDevelop(player, *hero, step, feed) : Missing{Missing::Unknown};
}

// An empty Missing counts as false and means that nothing stands in the way, so the request goes
// out and the same empty value is returned.
template <class Request>
Missing ask(Player& player, EnumHeroDevelopType step, Request request, int feed = FEED_NORMAL) {
    const Missing missing = mayAsk(player, step, request, feed);
    if (!missing) player.requests.request(std::move(request));
    return missing;
}

}  // namespace

Missing request_hero_promote(Player& player, std::int64_t hero) {
    return ask(player, EDT_Evolution, c2s_hero_promote{hero});
}

Missing request_hero_promote_star(Player& player, std::int64_t hero) {
    return ask(player, EDT_StarUp, c2s_hero_promote_star{hero});
}

Missing request_hero_promote_potential(Player& player, std::int64_t hero, int feed) {
    // The feed goes in twice: into the message for the server, and into the check, because the
    // price depends on it.
    return ask(player, EDT_AptitudeAdd, c2s_hero_promote_potential{hero, feed}, feed);
}

Missing request_hero_wash_potential(Player& player, std::int64_t hero) {
    return ask(player, EDT_AptitudeRnd, c2s_hero_wash_potential{hero});
}

// The reply doesn't name the new split, so the one that the player has accepted is kept for it.
Missing request_hero_save_potential(Player& player, std::int64_t id) {
    // Built once, so that the check for an awaited answer and the sending use the same request.
    const c2s_hero_save_potential accepted{id};
    if (const Missing missing = mayAsk(player, EDT_AptitudeSave, accepted)) return missing;
    // The split is copied into the callback when the request is sent, so a proposal that changes
    // meanwhile doesn't alter what is taken over. mayAsk has already returned for an unknown hero,
    // so the lookup here finds him.
    player.requests.request(accepted).then(player.life,
                                           [&player, id, split = *GetHeroData(player, id)->proposal](const auto&) {
                                               // Looked up again by id, since the hero may be gone
                                               // when the reply comes.
                                               if (Hero* developed = GetHeroData(player, id))
                                                   takeSplit(*developed, split);
                                               changed(player, Topic::Heroes);
                                           });
    return {};
}

void request_hero_guard(Player& player, std::int64_t hero, int hall) {
    player.requests.request(c2s_hero_guard{hero, hall});
}

void request_hero_heal(Player& player, std::int64_t hero) { player.requests.request(c2s_hero_heal{hero}); }

namespace {

void receive_fetch_heros(Player& player, const s2c_fetch_heros& reply) {
    // The hero is stored before the hall is told of him. A record without id is skipped, and a
    // build_idx of 0 means that he guards no hall.
    for (const p_hero& record : reply.hero_lst)
        if (AddHeroData(player, record) && record.build_idx > 0) setDefendHero(player, record.build_idx, record.id);
    // Equips are announced too, because AddHeroData also takes in the pieces that each record
    // carries.
    changed(player, Topic::Heroes, Topic::Equips);
}

void receive_hero_update(Player& player, const s2c_hero_update& push) {
    for (const p_hero& record : push.hero_lst) {
        // Must be read before AddHeroData, which inserts the hero; afterwards he would count as
        // known every time. A known hero is only brought up to date, without the mark for new
        // ones.
        const bool known = GetHeroData(player, record.id);
        if (!AddHeroData(player, record) || known) continue;
        player.heroes[record.id].isNew = true;
        if (record.build_idx > 0) setDefendHero(player, record.build_idx, record.id);
    }
    changed(player, Topic::Heroes, Topic::Equips);
}

// Only the id is used from the reply; evolve works out the new form here. The event is raised even
// if the hero isn't found.
void receive_hero_promote(Player& player, const s2c_hero_promote& reply) {
    if (Hero* hero = GetHeroData(player, reply.hero_id)) evolve(*hero);
    changed(player, Topic::Heroes);
    player.events(HeroEvolved{reply.hero_id});
}

// Grade and progress are overwritten with the server's values, not added to. The event also goes
// out for a try that failed, with succ telling which, and it precedes the announcement that onHero
// makes.
void receive_hero_promote_star(Player& player, Hero& hero, const s2c_hero_promote_star& reply) {
    hero.grade = reply.star;
    hero.star_exp = reply.exp;
    player.events(StarTried{hero.id, reply.succ});
}

void receive_hero_promote_potential(Player&, Hero& hero, const s2c_hero_promote_potential& reply) {
    hero.potentials.total = reply.potential_total;
}

// Only the proposal is filled, with the present total and the new shares; the split in force stays
// until takeSplit is called for an accepted one.
void receive_hero_wash_potential(Player&, Hero& hero, const s2c_hero_wash_potential& reply) {
    hero.proposal = {hero.potentials.total, reply.potential_damage, reply.potential_hp, reply.potential_speed};
}

// The hall's former guard moves into the hall that the new one leaves, if there is one.
void receive_hero_guard(Player& player, const s2c_hero_guard& reply) {
    // Example: hero 7 leaves hall 3 for hall 5, which hero 9 guards. The reply names 9 as
    // last_hero_id and 3 as last_build_idx, so 9 gets hall 3 and 7 gets hall 5. Without a former
    // guard, hall 3 is set to hero 0, which is nobody. For a hero who guards none any more,
    // build_idx is 0 and no new hall is set.
    Hero* last = GetHeroData(player, reply.last_hero_id);
    if (Hero* hero = GetHeroData(player, reply.hero_id)) hero->build_idx = reply.build_idx;
    if (last) last->build_idx = reply.last_build_idx;
    if (reply.last_build_idx > 0) setDefendHero(player, reply.last_build_idx, last ? last->id : 0);
    if (reply.build_idx > 0) setDefendHero(player, reply.build_idx, reply.hero_id);
    changed(player, Topic::Heroes);
}

void receive_hero_heal(Player&, Hero& hero, const s2c_hero_heal&) { hero.full_hp = true; }

// Registers `receive` for a reply about one hero. A reply about an unknown hero is ignored.
template <class Reply>
void onHero(Handlers& handlers, Player& player, void (*receive)(Player&, Hero&, const Reply&)) {
    // The handler keeps a reference to the player, who must outlive it. Announcing the change here
    // spares each receiver from doing so.
    handlers.on<Reply>([&player, receive](const Reply& reply) {
        Hero* hero = GetHeroData(player, reply.hero_id);
        if (!hero) return;
        receive(player, *hero, reply);
        changed(player, Topic::Heroes);
    });
}

}  // namespace

void registerHeroHandlers(Handlers& handlers, Player& player) {
    // Only queued here; the request is made when the login actions run.
    player.atLogin.push_back([&] { player.requests.request(c2s_fetch_heros{}); });
    handlers.on<s2c_fetch_heros>([&](const auto& reply) { receive_fetch_heros(player, reply); });
    handlers.on<s2c_hero_update>([&](const auto& push) { receive_hero_update(player, push); });
    handlers.on<s2c_hero_promote>([&](const auto& reply) { receive_hero_promote(player, reply); });
    handlers.on<s2c_hero_guard>([&](const auto& reply) { receive_hero_guard(player, reply); });
    // The message type is deduced from the receiver's last parameter, so a receiver with another
    // signature doesn't compile.
    onHero(handlers, player, receive_hero_promote_star);
    onHero(handlers, player, receive_hero_promote_potential);
    onHero(handlers, player, receive_hero_wash_potential);
    onHero(handlers, player, receive_hero_heal);
}
