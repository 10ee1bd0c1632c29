// Formations, and the cards that other players lend for dungeons. A lender gives his strongest hero and loses nothing.
#include "server/card/teams.h"

#include <algorithm>
#include <cstdlib>
#include <set>

#include "hero/hero_store.h"
#include "player/card/arena_rules.h"
#include "player/card/card_dungeons.h"
#include "server/social/friendships.h"
#include "server/world.h"

namespace server {
namespace {

struct DungeonTeam {
    static constexpr const char* savedAs = "dungeonTeam";
    std::vector<p_stance> slots;        // empty until the player has changed it
    std::vector<std::int64_t> lenders;  // whose cards he was offered last
    static void each(auto& self, auto&& field) {
        field("slots", self.slots);
        field("lenders", self.lenders);
    }
};

// Until the player has chosen a formation, one slot stays free for a lent card.
CardFormation dungeonFormationOf(const Account& account) {
    const auto& chosen = account.of<DungeonTeam>().slots;
    if (chosen.empty()) return strongestOf(account.village, MAX_FORMATION_POS_NUM - 1);
    CardFormation team;
    for (const p_stance& slot : chosen)
        if (isLent(slot) || GetHeroData(account.village, slot.hero_id)) team.set(slot);
    return team;
}

const Hero* heroLentBy(const Account& lender) {
    return GetHeroData(lender.village, strongestOf(lender.village, 1).at(1)->hero_id);
}

// Friends first, then the strangers nearest in town hall. Whoever lends a card at present is always among them.
std::vector<const Account*> lendersFor(Session& session) {
    const Account& own = *session.account;
    const std::int64_t present = dungeonFormationOf(own).lender();
    std::vector<const Account*> lenders;
    for (const Account* other : session.accounts.all())
        if (other->id != own.id && other->guideStep >= pastTheTutorial && !other->village.heroes.empty())
            lenders.push_back(other);
    const auto closeness = [&](const Account* other) {
        const int apart = other->village.buildModel.townHallLevel() - own.village.buildModel.townHallLevel();
        return std::tuple(!listsAsFriend(own, other->id), std::abs(apart), other->id);
    };
    std::ranges::sort(lenders, {}, [&](const Account* one) { return std::pair(one->id != present, closeness(one)); });
    lenders.resize(std::min(lenders.size(), cardsOffered));
    std::ranges::sort(lenders, {}, closeness);
    return lenders;
}

// The formation is sent as well, as heroes may have joined since the login.
void offerCards(Session& session, const c2s_dungeon_card_pull&) {
    s2c_dungeon_card_pull offer;
    std::vector<std::int64_t> lenders;
    for (const Account* lender : lendersFor(session)) {
        const Hero& hero = *heroLentBy(*lender);
        const int relation = listsAsFriend(*session.account, lender->id) ? LENT_BY_FRIEND : LENT_BY_STRANGER;
        offer.list.push_back({lender->id, lender->name, relation, hero.type_id, hero.level, hero.color, hero.grade});
        lenders.push_back(lender->id);
    }
    session.account->of<DungeonTeam>().lenders = lenders;
    session.reply(offer);
    tellDungeonFormation(session);
}

void setFormation(Session& session, const c2s_dungeon_stance& request) {
    DungeonTeam& team = session.account->of<DungeonTeam>();
    const auto formation = formationFrom(session.account->village, request.pos);
    if (!formation) return session.refuse(request, ERROR_NOT_FOUND);
    if (std::ranges::count_if(formation->slots(), isLent) > 1) return session.refuse(request, ERROR_COUNT);
    if (formation->lender() && !std::ranges::count(team.lenders, formation->lender()))
        return session.refuse(request, ERROR_NO_PLAYER);
    team.slots = formation->slots();
    tellDungeonFormation(session);
}

// A client that has just started knows no lent card, and couldn't launch a formation that holds one.
void returnLentCard(Session& session) {
    for (p_stance& slot : session.account->of<DungeonTeam>().slots) slot.role_id = INVALID_FORMATION_ROLE_ID;
}

}  // namespace

CardFormation strongestOf(const Village& village, int heroes) {
    std::vector<std::int64_t> ids;
    for (const auto& [id, hero] : village.heroes) ids.push_back(id);
    std::ranges::sort(ids, {}, [&](std::int64_t id) { return std::pair(-fightPowerOf(village, {&id, 1}), id); });
    ids.resize(std::min<std::size_t>(ids.size(), heroes));
    CardFormation team;
    team.fill(ids);
    return team;
}

CardFormation strongestOf(const Account& account) {
    return strongestOf(account.village, isNeighbour(account.id) ? neighboursCards : MAX_FORMATION_POS_NUM);
}

CardTeam cardsOf(const Village& village, const CardFormation& team) {
    CardTeam cards;
    for (const p_stance& slot : team.slots())
        if (const Hero* hero = GetHeroData(village, slot.hero_id))
            cards.push_back(heroCard(village, *hero, slot.pos, team.ownHeroes()));
    return cards;
}

std::optional<CardFormation> formationFrom(const Village& village, const std::vector<p_stance>& slots) {
    CardFormation team;
    std::set<std::int64_t> taken;
    for (const p_stance& slot : slots) {
        if (isOwn(slot) && (!GetHeroData(village, slot.hero_id) || !taken.insert(slot.hero_id).second))
            return std::nullopt;
        if (!team.set(slot)) return std::nullopt;
    }
    return team;
}

CardTeam dungeonCards(Session& session) {
    const CardFormation team = dungeonFormationOf(*session.account);
    CardTeam cards = cardsOf(session.account->village, team);
    for (const p_stance& slot : team.slots())
        if (const Account* lender = isLent(slot) ? session.accounts.find(slot.role_id) : nullptr)
            if (const Hero* hero = heroLentBy(*lender)) cards.push_back(heroCard(lender->village, *hero, slot.pos));
    return cards;
}

std::vector<std::int64_t> dungeonHeroes(const Account& account) { return dungeonFormationOf(account).ownHeroes(); }

void tellDungeonFormation(Session& session) {
    session.push(s2c_dungeon_stance{dungeonFormationOf(*session.account).slots()});
}

void serveDungeonTeams(Desk& desk) {
    desk.on<c2s_dungeon_card_pull>(offerCards);
    desk.on<c2s_dungeon_stance>(setFormation);
    desk.beforeLogin(returnLentCard);
    desk.afterLogin(tellDungeonFormation);
}

}  // namespace server
