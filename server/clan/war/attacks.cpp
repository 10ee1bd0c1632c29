// The battle day's attacks, by players and by neighbours.
#include <algorithm>
#include <cstdlib>

#include "config/design_config.h"
#include "core/log.h"
#include "server/clan/war/war.h"
#include "server/fight/fight.h"
#include "server/fight/recordings.h"
#include "server/fight/sides.h"
#include "server/reward/tallies.h"

namespace server {

extern const FightKind warAttackKind;

namespace {

std::vector<Fight> openAttacks(World& world, std::int64_t warId) {
    std::vector<Fight> open;
    for (const Fight* fight : world.records<Fight>().all())
        if (fight->subject == warId && fight->kind == warAttackKind.name) open.push_back(*fight);
    return open;
}

// An attack that is still being fought counts too.
bool takesAnotherAttack(World& world, const War& war, std::int64_t base) {
    return std::ranges::count(war.events, base, &p_war_event::defender_id) +
               std::ranges::count(openAttacks(world, war.id), base, &Fight::defender) <
           g_DesignConfig.clan_war_attack_time;
}

template <class Push>
void tellOfAttack(World& world, const War& war, std::int64_t attacker, std::int64_t base) {
    const Push push{attacker, war.partyWith(attacker)->clan.clan_id, base, war.partyWith(base)->clan.clan_id};
    pushToParty(world, war.first, push);
    pushToParty(world, war.second, push);
}

// The war castle's troops defend in place of those at home, in every attack anew.
p_role_battle_info baseOf(const Account& owner, const p_war_castle& castle) {
    Account base = atWarBase(owner);
    base.clan_troop.clear();
    for (const p_donated_troop& troop : castle.castle_troops) putIntoCastle(base.clan_troop, troop);
    return defenderSide(base);
}

void openAttack(Session& attacker, const War& war, const Account& owner) {
    const p_war_castle& castle = war.partyWith(owner.id)->castles.at(owner.id);
    openFight(attacker, warAttackKind, {.defender = baseOf(owner, castle), .subject = war.id});
    tellOfAttack<s2c_clan_war_fight_start>(attacker.world, war, attacker.account->id, owner.id);
}

void attack(Session& session, const c2s_clan_war_attack& request) {
    World& world = session.world;
    const Account& attacker = *session.account;
    breakOffFight(session);  // first, as the open fight may be one of his two attacks
    const War* war = warFoughtBy(world, attacker);
    if (!war) return session.refuse(request, ERROR_NOT_IN_WAR);
    if (war->state != stateFighting || world.now() >= battleDayEnd(war->matchedAt))
        return session.refuse(request, ERROR_CLOSED);
    const std::int64_t clanId = attacker.clan->clan_id;
    const Account* owner =
        war->enemyOf(clanId).member(request.enemy_id) ? session.accounts.current(request.enemy_id) : nullptr;
    if (!owner) return session.refuse(request, ERROR_NO_PLAYER);
    if (!seenBy(*war, clanId).attacksLeft(attacker.id)) return session.refuse(request, ERROR_COUNT);
    if (!takesAnotherAttack(world, *war, owner->id)) return session.refuse(request, ERROR_BASE_TAKEN);
    if (!hasArmy(attacker)) return session.refuse(request, ERROR_NO_ARMY);
    openAttack(session, *war, *owner);
}

std::int64_t timeOf(const War& war, const PlannedAttack& planned) {
    return battleDayStart(war.matchedAt) + planned.second;
}

// Nobody wins or loses resources here: rewards come with the war's end.
void settle(Session& session, const FightOutcome& outcome) {
    World& world = session.world;
    auto wars = world.records<War>();
    War& war = *wars.change(wars.at(outcome.fight.subject).id);
    const std::int64_t id = session.account->id, base = outcome.fight.defender;
    const p_war_member &attacker = *war.partyWith(id)->member(id), &defender = *war.partyWith(base)->member(base);
    // A server that catches up gives each attack the time at which it would have ended.
    const std::int64_t time =
        std::min(outcome.time, isNeighbour(id) ? timeOf(war, war.plan.front()) : reckoningEnd(war.matchedAt));
    Recording& recording = *world.records<Recording>().change(outcome.fight.recording);
    recording.time = time;
    keepRecording(world, recording.id);
    count(*session.account, MissionType::WarStar, 0, outcome.stars);
    war.events.push_back({.id = recording.id,
                          .attacker_id = id,
                          .attacker_name = attacker.name,
                          .defender_id = base,
                          .defender_name = defender.name,
                          .star = outcome.stars,
                          .damage = outcome.battle->battleBroke(),
                          .end_time = time,
                          .duration = recording.replay.duration,
                          .fight_power_delta = attacker.fight_power - defender.fight_power,
                          .attack_power = attacker.fight_power,
                          .can_replay = true});
    pushToParty(world, war.first, s2c_clan_war_fight_event{war.events.back()});
    pushToParty(world, war.second, s2c_clan_war_fight_event{war.events.back()});
}

void cancel(Session& session, const Fight& fight) {
    if (const War* war = session.world.records<War>().find(fight.subject))
        tellOfAttack<s2c_clan_war_fight_cancel>(session.world, *war, fight.id, fight.defender);
}

// The base that the neighbour has planned to attack, or the nearest one that can still be attacked; 0 for none.
std::int64_t targetOf(World& world, const War& war, const PlannedAttack& planned) {
    std::vector<p_war_member> bases = war.enemyOf(war.partyWith(planned.attacker)->clan.clan_id).roster;
    std::erase_if(bases, [&](const p_war_member& base) { return !takesAnotherAttack(world, war, base.role_id); });
    const auto nearest = std::ranges::min_element(
        bases, {}, [&](const p_war_member& base) { return std::abs(base.idx - planned.place); });
    return nearest == bases.end() ? 0 : nearest->role_id;
}

bool hasPlayers(const WarParty& party) {
    return !std::ranges::all_of(party.roster, isNeighbour, &p_war_member::role_id);
}

// Where only one side has players, they decide the war: neighbours leave it at most five stars behind, which two
// attacks can make up. The players' own stars don't count here, or neighbours would make up for those that are won
// early.
bool holdsBack(const War& war, std::int64_t neighbour) {
    if (hasPlayers(war.first) == hasPlayers(war.second)) return false;
    const WarParty& players = hasPlayers(war.first) ? war.first : war.second;
    int behind = 0;
    for (const p_war_event& event : war.events)
        if (isNeighbour(event.attacker_id)) behind += players.member(event.attacker_id) ? -event.star : event.star;
    const bool needsHelp = behind >= mostStarsOfAnAttack;
    return players.member(neighbour) ? !needsHelp : needsHelp;
}

// This is no request of the neighbour's: it would be refused when a server that was stopped catches up after the battle
// day.
void carryOut(World& world, const War& war, const PlannedAttack planned) {
    if (holdsBack(war, planned.attacker)) return;
    const Account* owner = world.accounts.current(targetOf(world, war, planned));
    const auto open = [&](Session& attacker) { openAttack(attacker, war, *owner); };
    if (owner && world.workFor(planned.attacker, open)) fightAsNeighbour(world, planned.attacker);
}

}  // namespace

const FightKind warAttackKind{.name = "war attack", .type = BATTLE_TYPE::ClanWar, .settle = settle, .cancel = cancel};

// Neighbours attack the base opposite their own, and the next one. As each base takes two attacks, every player finds
// two that are left to him.
std::vector<PlannedAttack> planNeighboursAttacks(Random& random, const War& war) {
    std::vector<PlannedAttack> plan;
    const int size = static_cast<int>(war.first.roster.size());
    for (const WarParty* party : {&war.first, &war.second})
        for (const p_war_member& member : party->roster)
            for (int attack = 0; isNeighbour(member.role_id) && attack < g_DesignConfig.clan_war_attack_time; ++attack)
                plan.push_back({.attacker = member.role_id,
                                .place = (member.idx - 1 + attack) % size + 1,
                                .second = random.between(neighboursFirstAttack, neighboursLastAttack)});
    std::ranges::sort(plan, {}, &PlannedAttack::second);
    return plan;
}

void letNeighboursAttack(World& world, std::int64_t warId) {
    auto wars = world.records<War>();
    for (const War* war = wars.find(warId); !war->plan.empty(); war = wars.find(warId)) {
        if (timeOf(*war, war->plan.front()) > world.now()) return;
        if (!world.work([&] { carryOut(world, *war, war->plan.front()); }))
            devLog("an attack of war {} can't be fought and is dropped", warId);
        std::vector<PlannedAttack>& plan = wars.change(warId)->plan;
        plan.erase(plan.begin());
    }
}

void breakOffAttacks(World& world, std::int64_t warId) {
    for (const Fight& fight : openAttacks(world, warId)) world.workFor(fight.id, breakOffFight);
}

void serveWarAttacks(Desk& desk) { desk.on<c2s_clan_war_attack>(attack); }

}  // namespace server
