/*
 * Opens fights, ends them and settles what they bring. openFight stores a Fight under the
 * attacker's id, so he has at most one, and a Recording with both sides as they were. Each way of
 * ending takes the fight out with close, then rebuilds the setup from the recording. Expeditions
 * take the stars from the caller, while other fights are played through here from their
 * operations. Both end in settle, which hands the outcome to the fight's kind, or in cancel if
 * nothing was deployed.
 */
#include "server/fight/fight.h"

#include <algorithm>

#include "battle/battle_result.h"
#include "battle/fight_rules.h"
#include "battle/order/raider.h"
#include "messages/dungeon.h"
#include "server/fight/fight_ending.h"
#include "server/fight/hero_rest.h"
#include "server/fight/recordings.h"
#include "server/fight/sides.h"
#include "server/reward/tallies.h"
#include "server/village/army.h"

namespace server {
namespace {

// Used for the message to the client and again in recordedSetup, so both start from the same army.
s2c_dungeon_fight expeditionOf(const Fight& fight, const p_role_battle_info& army) {
    return {.dungeon_id = static_cast<int>(fight.subject),
            .troop = army.troop_lst,
            .clan_troop = army.clan_troop_lst,
            .hero_lst = army.hero_lst,
            .key = fight.recording};
}

// Takes the fight out of the store, and returns a copy for settling it.
Fight close(Session& attacker) {
    // The caller must know that a fight is open, as the pointer isn't tested. The copy is needed
    // because the erase destroys the record. From then on openFightOf finds nothing, so a fight
    // can't be settled twice.
    Fight fight = *openFightOf(attacker.world, attacker.account->id);
    attacker.world.records<Fight>().erase(fight.id);
    return fight;
}

// Ends a fight in which nothing was deployed: no hero has to rest, nothing is counted, and the
// kind's settle isn't called.
void cancel(Session& attacker, const Fight& fight) {
    if (const auto hook = fightKindOf(fight).cancel) hook(attacker, fight);
    releaseRecording(attacker.world, fight.recording);
}

// Counts what achievements ask for in fights of any kind, except those that cost no troops.
void countDeeds(Account& attacker, const FightOutcome& outcome) {
    if (outcome.setup.battleType == BATTLE_TYPE::SecondRevolt) return;
    for (const p_troop_info& used : outcome.deployed.used())
        if (isSpell(used.type)) count(attacker, MissionType::Spell, 0, used.num);
    // Expeditions settled by endExpedition have no battle, so spells count for them but destroyed
    // buildings don't.
    if (!outcome.battle) return;
    for (const auto& [type, fallen] : outcome.battle->tally.desList)
        count(attacker, MissionType::Destroy, type, fallen);
}

void settle(Session& attacker, const FightOutcome& outcome) {
    countDeeds(*attacker.account, outcome);
    restHeroes(*attacker.account, outcome.setup.attacker, outcome.heroes, attacker.now());
    // Must run before the recording is released: the kind may write battle logs, which take their
    // own hold on it. The army and totals are told last, when all changes are made.
    fightKindOf(outcome.fight).settle(attacker, outcome);
    releaseRecording(attacker.world, outcome.fight.recording);
    tellArmy(attacker);
    tellTotals(attacker);
}

void settleBattle(Session& attacker, const Fight& fight, const Battle& battle, int duration) {
    if (battle.deployed().isUntouched()) return cancel(attacker, fight);
    Recording& recording = *attacker.world.records<Recording>().change(fight.recording);
    recording.time = attacker.now();
    recording.rules = fightRules();
    // The operations, the seed and the two sides stored at the opening are what it takes to play
    // the battle again.
    recording.replay.op_data = textOf(battle.log());
    recording.replay.duration = duration;
    recording.replay.rand_seed = fight.seed;
    // `battle` is a local of the caller, so a kind's settle may read it through the outcome but
    // mustn't keep the pointer.
    settle(attacker, {.fight = fight,
                      .setup = battle.setup(),
                      .deployed = battle.deployed(),
                      .battle = &battle,
                      .stars = battle.battleStar(),
                      .heroes = attackingHeroes(battle),
                      .time = attacker.now()});
}

}  // namespace

const Fight* openFightOf(World& world, std::int64_t attacker) { return world.records<Fight>().find(attacker); }

// Without a key, whichever fight is open is meant. With one, it must be the recording's id, which
// the client got at the opening: key 7 doesn't fit a fight with recording 9.
bool isMeant(const Fight& fight, std::optional<std::int64_t> key) {
    return key.value_or(fight.recording) == fight.recording;
}

bool isUnderAttack(World& world, std::int64_t defender) {
    return std::ranges::any_of(world.records<Fight>().all(), [&](const Fight* fight) {
        return fight->defender == defender && fightKindOf(*fight).holdsDefender;
    });
}

void openFight(Session& attacker, const FightKind& kind, const Opening& opening) {
    // Has to come first: settling the old fight can change the army that is read below, and the
    // new record takes the old one's place under the same id.
    breakOffFight(attacker);
    const Village& home = attacker.account->village;
    const p_role_battle_info army = attackerSide(*attacker.account);
    const int type = static_cast<int>(kind.type);
    const Recording& recording = attacker.world.records<Recording>().add(
        {.replay = {.battle_type = type, .attacker = army, .defender = opening.defender}});
    // The hero halls and gems are stored as they are now, so recordedSetup gives the same
    // allowance even if the village changes during the fight.
    const Fight& fight =
        attacker.world.records<Fight>().put({.id = attacker.account->id,
                                             .kind = kind.name,
                                             .defender = opening.defender.role_id,
                                             .subject = opening.subject,
                                             .recording = recording.id,
                                             .openedAt = attacker.now(),
                                             .heroHalls = heroAllowance(home.buildModel.buildList, 0).halls,
                                             .gems = home.gem});
    fightKindOf(fight);  // throws for a kind that isn't listed
    if (kind.type == BATTLE_TYPE::Expedition) return attacker.push(expeditionOf(fight, army));
    s2c_fight_data opened{.key = recording.id, .battle_type = type, .attacker = army, .defender = opening.defender};
    if (kind.isTimed) opened.open_seconds = longestOpenFight;
    attacker.push(opened);
}

BattleSetup recordedSetup(World& world, const Fight& fight) {
    const s2c_replay_fight_vedio& sent = world.records<Recording>().at(fight.recording).replay;
    const HeroAllowance heroes{fight.heroHalls, fight.gems};
    BattleSetup setup =
        fightKindOf(fight).type == BATTLE_TYPE::Expedition
            ? battleSetupOf(expeditionOf(fight, sent.attacker), fight.seed, heroes)
            : battleSetupOf(
                  battleOf({.battle_type = sent.battle_type, .attacker = sent.attacker, .defender = sent.defender}),
                  fight.seed, heroes);
    // Set for battles that follow given operations. fightAsNeighbour, which makes its own moves,
    // turns it off again.
    setup.isVedio = true;
    return setup;
}

Deployment deploymentOf(const BattleSetup& setup, const std::vector<Operation>& operations) {
    Deployment army(setup);
    for (Operation operation : operations)
        if (army.check(operation.deed) == Forbidden::No) army.take(operation.deed);
    return army;
}

std::optional<Verdict> endAfter(Session& attacker, std::int64_t seconds) {
    const Fight fight = close(attacker);
    const std::vector<Operation> operations = readOperations(fight.operations);
    if (operations.empty()) {
        cancel(attacker, fight);
        return std::nullopt;
    }
    BattleSetup setup = recordedSetup(attacker.world, fight);
    // Operation times count hundredths of a second. If the last one is at 4250, the battle lasts
    // at least 43 seconds, even if `seconds` says 30, so that no operation falls after the end.
    // This relies on the operations being in order of time, and std::clamp needs this lower bound
    // to be no higher than fullBattleTime.
    const int afterTheLast = operations.back().time / 100 + 1;
    setup.battleTime = static_cast<int>(std::clamp<std::int64_t>(seconds, afterTheLast, fullBattleTime));
    Battle battle(setup);
    for (const Operation& operation : operations) battle.add(operation);
    battle.runToEnd();
    // The recorded duration is where the battle really ended, if that was before the time allowed.
    settleBattle(attacker, fight, battle, std::min(battle.duration(), setup.battleTime));
    return Verdict{battle.battleStar(), battle.battleBroke(), battle.field().getResourseList};
}

// The battle isn't played here. The operations tell what was deployed, while the stars and the
// heroes' health come from the caller, with the stars limited to 0 to 3.
void endExpedition(Session& attacker, int stars, const std::vector<p_hero_life>& reportedHeroes) {
    constexpr int mostStars = 3;
    const Fight fight = close(attacker);
    const BattleSetup setup = recordedSetup(attacker.world, fight);
    const Deployment deployed = deploymentOf(setup, readOperations(fight.operations));
    // Stars count for nothing if no troop or hero was sent.
    if (deployed.isUntouched()) return cancel(attacker, fight);
    FightOutcome outcome{.fight = fight,
                         .setup = setup,
                         .deployed = deployed,
                         .stars = std::clamp(stars, 0, mostStars),
                         .time = attacker.now()};
    // Goes by the heroes sent, not by those reported. If 11 and 12 were sent, and the report has
    // 12 with 50 and 13 with 80, the outcome holds 11 with 0 and 12 with 50.
    for (const std::int64_t id : deployed.sentHeroes()) {
        const auto reported = std::ranges::find(reportedHeroes, id, &p_hero_life::hero_id);
        outcome.heroes.push_back({id, reported == reportedHeroes.end() ? 0 : reported->hp});
    }
    settle(attacker, outcome);
}

void breakOffFight(Session& attacker) {
    const Fight* fight = openFightOf(attacker.world, attacker.account->id);
    if (!fight) return;
    if (fightKindOf(*fight).type == BATTLE_TYPE::Expedition) return endExpedition(attacker, 0, {});
    // A fight that hasn't begun counts as 0 seconds. endAfter then cancels it if it has no
    // operations, or else extends it past the last one.
    endAfter(attacker, attacker.now() - fight->begunAt.value_or(attacker.now()));
}

void leaveRunningFight(Session& session) {
    const Fight* open = openFightOf(session.world, session.account->id);
    // A fight without operations stays open.
    if (open && !open->operations.empty()) breakOffFight(session);
}

// He brings a part of his army. His account pays for nothing: the army is refilled anyway.
bool fightAsNeighbour(World& world, std::int64_t neighbour) {
    if (!openFightOf(world, neighbour)) return false;
    return world.workFor(neighbour, [](Session& attacker) {
        constexpr int largestSeed = 1'000'000'000;
        Fight fight = close(attacker);
        // Set in the copy before the setup is made from it; settleBattle then records the same
        // seed.
        fight.seed = attacker.random.between(1, largestSeed);
        // Cuts down the army in the recording itself, and before recordedSetup reads it, so that
        // the battle and its replay have the same smaller army.
        keepPart(attacker.world.records<Recording>().change(fight.recording)->replay.attacker,
                 attacker.random.between(leastBrought, mostBrought));
        BattleSetup setup = recordedSetup(attacker.world, fight);
        setup.isVedio = false;
        Battle battle(setup);
        raidFrom(battle, attacker.random.between(0, mapEdges - 1));
        settleBattle(attacker, fight, battle, battle.duration());
    });
}

}  // namespace server
