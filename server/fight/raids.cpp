// Fights for loot and trophies: raids, revenge, and the neighbour who has come by while a player was away.
#include <array>

#include "battle/rewards.h"
#include "common/constants_rules.h"
#include "messages/slave.h"
#include "player/social/conquest.h"
#include "server/fight/battle_logs.h"
#include "server/fight/opponents.h"
#include "server/fight/sides.h"
#include "server/neighbour/neighbours.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"

namespace server {
namespace {

void gain(Account& account, const Loot& loot) {
    grant(account, std::array{p_goods{GOLD, loot.gold}, p_goods{WATER, loot.water}, p_goods{OIL, loot.oil}});
}

void countLoot(Account& attacker, const Loot& loot) {
    count(attacker, MissionType::Loot, GOLD, loot.gold);
    count(attacker, MissionType::Loot, WATER, loot.water);
    count(attacker, MissionType::Loot, OIL, loot.oil);
}

// Neighbours get no shield, or a player alone would soon have nobody of his level left to raid.
void settleDefender(Account& defender, const FightOutcome& outcome, int trophies) {
    // `battle` is null only for an expedition, and no kind that settles here is one.
    ravage(defender, *outcome.battle);
    // `trophies` is the attacker's change, so the sign turns: when he loses 5, the defender is
    // credited with 5. `trophyChange` is applied again because the defender has a total of his own
    // to respect.
    defender.trophy += trophyChange(-trophies, defender.trophy);
    if (outcome.stars == 0)
        count(defender, MissionType::Defence);
    else if (!isNeighbour(defender.id))
        defender.shield_time = outcome.time + shieldAfterDefeat;
}

void settleRaid(Session& session, const FightOutcome& outcome) {
    Account& attacker = *session.account;
    const BATTLE_TYPE type = outcome.setup.battleType;
    // Who holds his village wins what the attacker can lose.
    const int trophies = trophyChange(trophiesWon(outcome.setup.stakes, outcome.stars), attacker.trophy);
    const Loot& loot = outcome.battle->field().getResourseList;
    // A star or any loot ends the tutorial's first raid. From then on `whyNotAttack` no longer
    // treats this player as a beginner, and `search` gives him the repeat kind for tutorial
    // targets.
    if (outcome.stars > 0 || loot.any()) attacker.of<FirstRaid>().isOver = true;
    attacker.trophy += trophies;
    gain(attacker, loot);
    // The bonus goes by the trophies after this fight, so it has to follow the line that changes
    // them. It is granted but not counted as loot for the missions.
    gain(attacker, leagueBonus(type, attacker.trophy, outcome.stars));
    countLoot(attacker, loot);
    if (outcome.stars > 0) count(attacker, MissionType::Raid);
    if (outcome.stars > 0 && type == BATTLE_TYPE::Revenge) count(attacker, MissionType::Revenge);
    // Without an account to change, the attacker's side and the logs are settled all the same.
    if (Account* defender = session.accounts.change(outcome.fight.defender))
        settleDefender(*defender, outcome, trophies);
    // The subject is the avenged log for a revenge and 0 for a raid.
    writeBattleLogs(session, outcome, trophies, outcome.fight.subject);
}

}  // namespace

// The `extern` is needed: a const at namespace scope is otherwise private to its file, and the
// table in fight_kinds.cpp couldn't refer to it.
extern const FightKind raidKind{.name = "raid", .holdsDefender = true, .settle = settleRaid};
// Doesn't hold its defender, so several pupils can fight the same target at once.
extern const FightKind tutorialRaidKind{.name = "tutorial raid", .isTimed = false, .settle = settleRaid};
// The tutorial asks for three stars, so its raid may take several attempts. As its targets never run dry, only the
// first one that wins a star or loot brings anything.
extern const FightKind tutorialRepeatKind{.name = "tutorial repeat",
                                          .type = BATTLE_TYPE::SecondRevolt,
                                          .isTimed = false,
                                          .settle = [](Session&, const FightOutcome&) {}};
extern const FightKind revengeKind{
    .name = "revenge", .type = BATTLE_TYPE::Revenge, .holdsDefender = true, .settle = settleRaid};

namespace {

// The common last step of search and revenge. `defender` may be null here; `whyNotAttack` refuses
// that first, so it has to stay ahead of `openFight`, which reads the account.
template <class Request>
void attack(Session& session, const Request& request, const FightKind& kind, std::int64_t id,
            std::int64_t avengedLog = 0) {
    if (!hasArmy(*session.account)) return session.refuse(request, ERROR_NO_ARMY);
    const Account* defender = session.accounts.current(id);
    if (const auto error = whyNotAttack(session.world, *session.account, defender))
        return session.refuse(request, *error);
    // The tutorial's repeat is a SecondRevolt and shows a village with nothing to take, in line
    // with its empty settling.
    const Offers offers = kind.type == BATTLE_TYPE::SecondRevolt ? Offers::Nothing : Offers::Loot;
    openFight(session, kind, {.defender = defenderSide(*defender, offers), .subject = avengedLog});
}

// A search ends the player's shield, even if he then attacks nobody.
void search(Session& session, const c2s_role_find_match& request) {
    // Has to come first: settling the running fight changes gold and trophies, and both are used
    // below, for the price and for the choice of an opponent.
    leaveRunningFight(session);
    session.account->shield_time = 0;
    Village& village = session.account->village;
    // The price is looked up by town hall level, so the table needs an entry for each level that a
    // village can reach.
    if (session.refuses(request, spend(village, {GOLD, jq_config_search_cast[village.buildModel.townHallLevel()]})))
        return;
    if (isTutorialTarget(request.search_id)) {
        const bool isPupil = session.account->guideStep <= raidLesson || session.world.developer;
        if (!isPupil) return session.refuse(request, ERROR_NO_PLAYER);
        const bool repeats = session.account->of<FirstRaid>().isOver;
        return attack(session, request, repeats ? tutorialRepeatKind : tutorialRaidKind, request.search_id);
    }
    // An id of 0 asks for any opponent and skips the gems; only a search for a named player pays
    // for the wait.
    if (request.search_id && session.refuses(request, payDirectSearch(session, "cd_type_search_enemy_direct"))) return;
    const std::int64_t id = request.search_id ? request.search_id : pickOpponent(session);
    if (!id) return session.refuse(request, ERROR_NO_OPPONENT);
    attack(session, request, raidKind, id);
}

void takeRevenge(Session& session, const c2s_role_revenge& request) {
    // A running fight writes battle logs when it is settled, so it is closed before the log is
    // looked up.
    leaveRunningFight(session);
    const p_battle_log* log = findBattleLog(session.world, session.account->id, LogKind::Defence, request.log_id);
    // The log must be one of the player's own defences and name the same enemy, so revenge can't
    // be aimed at somebody who never attacked him.
    if (!log || log->enemy_id != request.id || !log->can_revenge) return session.refuse(request, ERROR_NOT_FOUND);
    attack(session, request, revengeKind, request.id, request.log_id);
}

struct NeighboursVisits {
    static constexpr const char* savedAs = "neighboursVisits";
    int count = 0;  // counted once the player can be conquered
    static void each(auto& self, auto&& field) { field("count", self.count); }
};

// One of his level who may attack him; 0: none.
std::int64_t pickVisitor(World& world, const Account& player) {
    std::vector<std::int64_t> visitors;
    for (int which = 0; which < neighboursEachLevel; ++which) {
        const Account* visitor = world.accounts.find(neighbourOf(player.village.buildModel.townHallLevel(), which));
        // The neighbour is the attacker in this question, so the player's shield, his clan and his
        // tutorial protect him as they do against other players.
        if (visitor && !whyNotAttack(world, *visitor, &player)) visitors.push_back(visitor->id);
    }
    if (visitors.empty()) return 0;
    return visitors[static_cast<std::size_t>(world.random.between(0, static_cast<int>(visitors.size()) - 1))];
}

// Now and then the neighbour comes to conquer. A conquest that the rules refuse becomes a raid.
void letNeighbourCome(Session& session) {
    World& world = session.world;
    Account& player = *session.account;
    const bool wasAway = player.last_logout_time > 0 && world.now() - player.last_logout_time >= awayBeforeRaid;
    const bool isFirstDay = player.daysBegun.size() < 2;
    if (!wasAway || isFirstDay) return;
    const std::int64_t neighbour = pickVisitor(world, player);
    if (!neighbour) return;

    const std::int64_t id = player.id;
    const int townHall = player.village.buildModel.townHallLevel();
    // The count rises only from the required town hall on, because `&&` stops before it. It is
    // raised before the division: if `visitsAConquest` were 3, visits 3, 6 and 9 would be
    // conquests.
    const bool conquers =
        townHall >= townHallForConquest && ++player.of<NeighboursVisits>().count % visitsAConquest == 0;
    // The neighbour sends the same messages as a client. The raid goes through `search` above,
    // with its price and its checks, and is tried only when no conquest was opened.
    const bool opened = (conquers && world.act(neighbour, c2s_slave_search{.cnt = 1, .role_id = id})) ||
                        world.act(neighbour, c2s_role_find_match{.is_start = true, .search_id = id});
    if (opened) fightAsNeighbour(world, neighbour);
}

}  // namespace

void serveRaids(Desk& desk) {
    desk.on<c2s_role_find_match>(search);
    desk.on<c2s_role_revenge>(takeRevenge);
    desk.beforeLogin(letNeighbourCome);
}

}  // namespace server
