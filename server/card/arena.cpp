// The card arena: teams, opponents and fights. The defender's cards are only looked at; he loses nothing.
#include "server/card/arena.h"

#include <algorithm>
#include <cstdlib>

#include "common/constants_card.h"
#include "hero/hero_store.h"
#include "messages/cardpvp.h"
#include "player/attributes.h"
#include "player/card/arena_rules.h"
#include "player/card/card_formation.h"
#include "server/card/teams.h"
#include "server/world.h"

namespace server {
namespace {

struct ArenaRecord {
    static constexpr const char* savedAs = "arena";
    std::vector<p_stance> team;  // empty until the player has chosen one
    std::int64_t opponent = 0;   // whom the panel shows
    int level = 0;
    static void each(auto& self, auto&& field) {
        field("team", self.team);
        field("opponent", self.opponent);
        field("level", self.level);
    }
};

// The chosen team less the slots whose heroes he no longer owns. If none is left the team has no
// heroes, and fight refuses with ERROR_NO_ARMY; the strongest step in only where nothing was
// chosen.
CardFormation teamOf(const Account& account) {
    const auto& chosen = account.of<ArenaRecord>().team;
    if (chosen.empty()) return strongestOf(account);
    CardFormation team;
    for (const p_stance& slot : chosen)
        if (GetHeroData(account.village, slot.hero_id)) team.set(slot);
    return team;
}

// A player who has emptied his team is defended by his strongest heroes, so that nobody makes himself easy prey.
CardFormation defenceOf(const Account& account) {
    const CardFormation team = teamOf(account);
    return team.ownHeroes().empty() ? strongestOf(account) : team;
}

// Power is that of the defending team, for the player as for the others, so pickOpponent compares
// like with like.
int powerOf(const Account& account) { return fightPowerOf(account.village, defenceOf(account).ownHeroes()); }

void tellTeam(Session& session, const c2s_card_pvp_array&) {
    session.reply(s2c_card_pvp_array{teamOf(*session.account).slots()});
}

void setTeam(Session& session, const c2s_card_pvp_setarray& request) {
    const auto team = formationFrom(session.account->village, request.array);
    // The record is written after both checks, so a refused team leaves the old one in force.
    if (!team || team->lender()) return session.refuse(request, ERROR_NOT_FOUND);
    session.account->of<ArenaRecord>().team = team->slots();
}

// One of the players nearest in power, but not the present opponent again. 0 when there is nobody.
std::int64_t pickOpponent(Session& session) {
    const Account& own = *session.account;
    const int power = powerOf(own);
    std::vector<std::pair<int, std::int64_t>> others;
    for (const Account* other : session.accounts.all()) {
        const bool isListed = other->guideStep >= pastTheTutorial;
        const bool isAnother = other->id != own.id && other->id != own.of<ArenaRecord>().opponent;
        if (isListed && isAnother && !other->village.heroes.empty())
            others.emplace_back(std::abs(powerOf(*other) - power), other->id);
    }
    // Pairs sort by distance in power, then by id. With a power of 100 and others at 90, 130 and
    // 105, the distances 10, 30 and 5 put 105 and 90 in front.
    std::ranges::sort(others);
    // The smaller of both sizes, as resize would otherwise fill a short list with players of id 0.
    others.resize(std::min(others.size(), opponentsToPickFrom));
    return others.empty() ? 0 : session.random.pick(others).second;
}

s2c_card_pvp_match offerOf(const Account& opponent) {
    s2c_card_pvp_match offer{.role_level = opponent.level,
                             .role_name = opponent.name,
                             .card_power = powerOf(opponent),
                             .role_pvplvl = arenaLevelOf(opponent)};
    for (const std::int64_t id : defenceOf(opponent).ownHeroes()) {
        const Hero& hero = *GetHeroData(opponent.village, id);
        offer.card_lst.push_back({hero.type_id, hero.level, hero.color, hero.grade});
    }
    return offer;
}

void match(Session& session, const c2s_card_pvp_match& request) {
    Account& account = *session.account;
    ArenaRecord& arena = account.of<ArenaRecord>();
    const bool wantsAnother = request.is_refresh.value_or(false);
    if (wantsAnother && session.refuses(request, spend(account.village, priceOfOpponent(arena.level)))) return;
    // A first visit, or an opponent who can't be found any more, brings a new one without a
    // charge; the price above is for asking for another.
    if (wantsAnother || !session.accounts.find(arena.opponent)) arena.opponent = pickOpponent(session);
    const Account* opponent = session.accounts.find(arena.opponent);
    if (!opponent) return session.refuse(request, ERROR_NO_OPPONENT);
    session.reply(offerOf(*opponent));
}

p_card_side sideOf(const Account& account, const CardTeam& cards) {
    return {account.id, account.name, arenaLevelOf(account), unitsOf(cards)};
}

void fight(Session& session, const c2s_card_pvp_battle& request) {
    Account& account = *session.account;
    ArenaRecord& arena = account.of<ArenaRecord>();
    const Account* opponent = session.accounts.find(arena.opponent);
    const CardTeam attackers = cardsOf(account.village, teamOf(account));
    if (!opponent) return session.refuse(request, ERROR_NO_OPPONENT);
    if (attackers.empty()) return session.refuse(request, ERROR_NO_ARMY);
    // The count comes last, so that a request refused above costs no fight. With one left it drops
    // to 0 and the fight goes on; with none it drops to -1 and is refused.
    if (--account.counts[ATTR_PVP_TIMES] < 0) return session.refuse(request, ERROR_COUNT);

    const CardTeam defenders = cardsOf(opponent->village, defenceOf(*opponent));
    CardFight outcome = fightCards(attackers, defenders, session.random());
    const int gain = outcome.isWon ? expectedHonour(arena.level, arenaLevelOf(*opponent)) : 0;
    // Sent before the gain is booked, so the reply shows the attacker's old level beside the
    // points won. fightCards took copies of the teams, so both sides appear with the life they
    // began with.
    session.reply(s2c_card_pvp_battle{.pvplvl = gain,
                                      .honor = gain,
                                      .victory = outcome.isWon ? ownCamp : opposingCamp,
                                      .atk = sideOf(account, attackers),
                                      .def = sideOf(*opponent, defenders),
                                      .list = std::move(outcome.rounds)});
    account.honor += gain;
    arena.level += gain;
    // The present opponent is left out of the draw. With no other player around this gives 0, and
    // the next match, finding nobody under 0, draws again and may bring him back.
    arena.opponent = pickOpponent(session);
}

}  // namespace

int arenaLevelOf(const Account& account) {
    // Town hall 1 gives 0 points, and town hall 5 gives four times arenaLevelsATownHall.
    if (isNeighbour(account.id)) return (account.village.buildModel.townHallLevel() - 1) * arenaLevelsATownHall;
    return account.of<ArenaRecord>().level;
}

void serveArena(Desk& desk) {
    desk.on<c2s_card_pvp_array>(tellTeam);
    desk.on<c2s_card_pvp_setarray>(setTeam);
    desk.on<c2s_card_pvp_match>(match);
    desk.on<c2s_card_pvp_battle>(fight);
    // try_emplace leaves an existing count alone, so logging in again doesn't refill the day's
    // fights; the start of a day overwrites the count, with whatever was left of it.
    desk.beforeLogin([](Session& session) { session.account->counts.try_emplace(ATTR_PVP_TIMES, arenaFightsADay); });
    desk.whenDayBegins([](Session& session, NewDay) { session.account->counts[ATTR_PVP_TIMES] = arenaFightsADay; });
    desk.addToRoleInfo([](Session& session, s2c_role_info& info) { info.pvplvl = arenaLevelOf(*session.account); });
}

}  // namespace server
