// What a client says while it fights, and what becomes of a fight whose client has gone.
#include <algorithm>

#include "core/log.h"
#include "messages/dungeon.h"
#include "server/fight/fight_ending.h"
#include "server/fight/recordings.h"
#include "server/fight/sides.h"
#include "server/village/army.h"

namespace server {
namespace {

enum class Channel { Fight, Expedition };  // each has messages of its own

// Null also when the message names a fight that isn't open any more.
template <class Request>
const Fight* fightOn(Channel channel, Session& session, const Request& request) {
    const Fight* fight = openFightOf(session.world, session.account->id);
    if (!fight || !isMeant(*fight, request.key)) return nullptr;
    // An expedition answers only to its own messages and every other fight only to the fight
    // messages. The two must not mix, because an expedition ends with the stars that the client
    // names, and a raid ended that way would skip the replay.
    const bool isExpedition = fightKindOf(*fight).type == BATTLE_TYPE::Expedition;
    return isExpedition == (channel == Channel::Expedition) ? fight : nullptr;
}

// The client has booked what it did, so the truth follows at once.
template <class Request>
void refuse(Session& session, const Request& request, ErrorCode code) {
    session.refuse(request, code);
    tellArmy(session);
    tellTotals(session);
}

// The latest second that the battle's clock can show. Counting from the opening leaves room for a slow line.
std::int64_t secondsPossible(const Session& session, const Fight& fight) {
    return session.now() - fight.openedAt + fightClockSlack;
}

// A fight begins once. `begunAt` is also the flag for this: `isInTime` refuses operations until it
// is set, and a second begin finds it set and is refused, so the seed can't change under
// operations that were already accepted.
void begin(Session& session, const c2s_fight_begin& request) {
    const Fight* open = fightOn(Channel::Fight, session, request);
    if (!open || open->begunAt) return refuse(session, request, ERROR_NOT_FOUND);
    Fight& fight = *session.world.records<Fight>().change(open->id);
    fight.begunAt = session.now();
    fight.seed = request.rand_seed;
}

// Operations are timed in hundredths of a second, hence the factor 100. The log has to stay in
// order of time: after an operation at 1250 another at 1250 is accepted, but one at 1249 is not.
// The upper limit itself is already too late.
bool isInTime(const Session& session, const Fight& fight, const std::vector<Operation>& earlier, int time) {
    const std::int64_t latest = std::min<std::int64_t>(secondsPossible(session, fight), fullBattleTime) * 100;
    return fight.begunAt && time < latest && (earlier.empty() || time >= earlier.back().time);
}

// False when the account can't pay: troops may have been given away since the opening.
bool payFor(const Deed& deed, int heroPrice, const BattleSetup& setup, Account& account) {
    // Takes the price of one deed from the account at once. A SecondRevolt leaves the troops
    // alone, but its spells and heroes are still paid for. `spend` returns what is missing, so an
    // empty answer means that the hero is paid. Clan troops leave together, and a deed not named
    // here costs nothing.
    Village& village = account.village;
    if (const auto* troop = std::get_if<PlaceTroop>(&deed))
        return setup.battleType == BATTLE_TYPE::SecondRevolt ||
               takeTroops(village.armyCampMgr.troopList, troop->type, 1) == 1;
    if (const auto* spell = std::get_if<CastSpell>(&deed))
        return takeTroops(village.spellFactory.spellCompletedList, spell->type, 1) == 1;
    if (std::holds_alternative<PlaceHero>(deed)) return heroPrice == 0 || !spend(village, {GEM, heroPrice});
    if (std::holds_alternative<PlaceClanTroops>(deed)) takeClanTroops(account, setup.attacker.clanTroops);
    return true;
}

// Reports of traps and ammunition are dropped: the server's own replay knows both.
template <class Request>
void operate(Channel channel, Session& session, const Request& request) {
    // The order matters: clock and army are asked first and `payFor` last, so an operation that
    // they refuse has cost nothing. Only a paid one reaches the log, from which the fight is later
    // replayed.
    const std::vector<Operation> read = readOperations(request.op);
    if (read.size() != 1) return session.refuse(request, ERROR_OTHER);
    Operation operation = read.front();
    if (isReport(operation.deed)) return;
    const Fight* open = fightOn(channel, session, request);
    if (!open) return refuse(session, request, ERROR_NOT_FOUND);

    // The remaining army is not saved anywhere. It is worked out anew for each message from the
    // recorded setup and the accepted operations, so the log is the one thing to keep right.
    const BattleSetup setup = recordedSetup(session.world, *open);
    std::vector<Operation> log = readOperations(open->operations);
    Deployment army = deploymentOf(setup, log);
    // An expedition has no begin message, so its `begunAt` stays empty and `isInTime` would refuse
    // all its operations.
    if (channel == Channel::Fight && !isInTime(session, *open, log, operation.time))
        return refuse(session, request, ERROR_OTHER);
    if (const Forbidden forbidden = army.check(operation.deed); forbidden != Forbidden::No)
        return refuse(session, request, forbidden == Forbidden::Place ? ERROR_PLACE : ERROR_COUNT);
    if (!payFor(operation.deed, army.nextHeroPrice(), setup, *session.account))
        return refuse(session, request, ERROR_COUNT);
    army.take(operation.deed);
    log.push_back(operation);
    session.world.records<Fight>().change(open->id)->operations = textOf(log);
}

// The client's duration only says how far to replay. It is capped by the clock, and `endAfter`
// goes at least to the last operation, so a small number can't cut off accepted deeds. The
// client's stars and loot go into the log line and nowhere else.
void takeResult(Session& session, const c2s_fight_result& result) {
    const Fight* fight = fightOn(Channel::Fight, session, result);
    if (!fight) return refuse(session, result, ERROR_NOT_FOUND);
    const Verdict reported{result.star, result.damage, {result.loot_gold, result.loot_water, result.loot_oil}};
    const auto verdict = endAfter(session, std::min<std::int64_t>(result.duration, secondsPossible(session, *fight)));
    // Nothing was deployed, so there was no settling to correct what the client has booked. Below,
    // such a fight counts as a verdict of zeros.
    if (!verdict) {
        tellArmy(session);
        tellTotals(session);
    }
    // The fight is closed by now, so `fight` must not be read any more; the line takes the key
    // from the message instead.
    if (const Verdict own = verdict.value_or(Verdict{}); own != reported)
        devLog("fight {} of {}: the client reports {} stars, {} %, loot {}/{}/{}; the replay gives {}, {} %, {}/{}/{}",
               result.key, session.account->id, reported.stars, reported.damage, reported.loot.gold,
               reported.loot.water, reported.loot.oil, own.stars, own.damage, own.loot.gold, own.loot.water,
               own.loot.oil);
}

void takeExpeditionResult(Session& session, const c2s_dungeon_fight_result& result) {
    if (!fightOn(Channel::Expedition, session, result)) return refuse(session, result, ERROR_NOT_FOUND);
    endExpedition(session, result.star, result.hero_lst);
}

// A fight that can't be settled is dropped, or it would hold its defender for ever.
void breakOffWhere(World& world, auto&& isDue) {
    // Breaking off a fight removes its record, so the ids are collected before the first one is
    // touched.
    std::vector<std::int64_t> attackers;
    for (const Fight* fight : world.records<Fight>().all())
        if (isDue(*fight)) attackers.push_back(fight->id);
    for (const std::int64_t id : attackers)
        if (!world.workFor(id, breakOffFight)) {
            devLog("the fight of {} can't be settled and is dropped", id);
            // The recording's id stands in the fight, so it is released before the fight is
            // erased.
            releaseRecording(world, openFightOf(world, id)->recording);
            world.records<Fight>().erase(id);
        }
}

}  // namespace

void serveFights(Desk& desk) {
    desk.on<c2s_fight_begin>(begin);
    desk.on<c2s_fight_op>([](Session& session, const auto& request) { operate(Channel::Fight, session, request); });
    desk.on<c2s_sync_fight_scence>([](Session&, const auto&) {});  // the server's own replay tells it all
    desk.on<c2s_fight_result>(takeResult);
    // Carries no figures that are used: the fight ends as if the line were lost. It doesn't go
    // through `fightOn`, so it ends an expedition as well.
    desk.on<c2s_fight_result2>([](Session& session, const auto& request) {
        const Fight* fight = openFightOf(session.world, session.account->id);
        if (fight && isMeant(*fight, request.key)) breakOffFight(session);
    });
    desk.on<c2s_dungeon_fight_op>(
        [](Session& session, const auto& request) { operate(Channel::Expedition, session, request); });
    desk.on<c2s_dungeon_fight_result>(takeExpeditionResult);

    desk.holdLoginWhile([](World& world, const Account& account) { return isUnderAttack(world, account.id); });
    desk.atLogout(breakOffFight);
    desk.atStart([](World& world) { breakOffWhere(world, [](const Fight&) { return true; }); });
    desk.asWorldTimePasses([](World& world, Span span) {
        breakOffWhere(world, [&](const Fight& fight) {
            // Fights that aren't timed are passed over here, and end by a result, a logout, a new
            // fight or the next start.
            return span.now - fight.openedAt >= longestOpenFight && fightKindOf(fight).isTimed;
        });
    });
}

}  // namespace server
