/*
 * Runs a fight as a chain of fixed steps over a BattleField that holds the units, buildings, shots
 * and effects. Each step performs the orders that are due, settles what the step before left in
 * the field's lists (revealed and destroyed buildings, new units), then moves everything and looks
 * at the clocks. Those lists are swapped out before they are worked through, so whatever joins
 * them meanwhile waits for a later turn. A reason to end is noted by battleEnd at any point, but
 * the step runs through before finish closes the fight and sends the last event.
 */
#include "battle/battle.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"

namespace {

// Clocks count in whole milliseconds: no rounding decides when something is due.
std::int64_t millisecondsOf(int steps) {
    // The 33 below is battleStep in milliseconds; the assertion stops the build if one is changed
    // without the other.
    static_assert(battleStep == 0.033);
    return std::int64_t{steps} * 33;
}
// A second is over with the first step that reaches it: 30 steps make 990 ms, so one second is
// over at step 31, with 1023 ms.
bool isOver(int steps, int seconds) { return millisecondsOf(steps) >= std::int64_t{seconds} * 1000; }

}  // namespace

Battle::Battle(const BattleSetup& setup)
    : field_(setup), ordered_(setup), performed_(ordered_), clanTroopList_(setup.attacker.clanTroops) {
    std::erase_if(clanTroopList_, [](const p_troop_info& troop) { return troop.num <= 0; });
    // A replay has no scouting: it is Fighting from its construction on.
    if (setup.isVedio) startBattle();
}

void Battle::startBattle() {
    state_ = Fighting;
    field_.say(Began{});
    for (const auto& [id, building] : field_.buildItemList) building->startFighting();
}

void Battle::leave() {
    if (state_ == Over || leavesAt_) return;
    if (!army().isUntouched()) {
        // The next whole second, even when one has just been reached: after 100 steps, 3300 ms, it
        // is 4, and the fight ends with step 122, at 4026 ms.
        leavesAt_ = static_cast<int>(millisecondsOf(steps_) / 1000) + 1;
        return;
    }
    battleEnd(BattleEnd::Left);
    finish();
}

void Battle::battleEnd(BattleEnd reason) {
    // The first reason stays: a village destroyed in the step in which time runs out still counts
    // as Destroyed.
    if (!end_) end_ = reason;
}

// Orders that still wait are dropped. The reports are not: the server needs every one.
void Battle::finish() {
    state_ = Over;
    // If no order has been performed, nothing is recorded. Otherwise the buildings make their
    // final reports first, then the reports still queued go into the log ahead of those the field
    // has gathered.
    if (!performed_.isUntouched()) {
        for (const auto& [id, building] : field_.buildItemList) building->reportAtEnd();
        for (const Operation& waiting : operations_)
            if (isReport(waiting.deed)) record(waiting);
        for (const Deed& report : field_.reports) record({report});
    }
    operations_.clear();
    field_.reports.clear();
    // The dropped orders give back what they had taken from the army bar.
    ordered_ = performed_;
    // Needs a reason by now, so battleEnd must come before finish.
    field_.say(Ended{*end_});
}

int Battle::duration() const {
    // Rounds up, but not past the second of leaving: a fight left at second 4 stops at 4026 ms,
    // which alone would give 5.
    const int seconds = static_cast<int>((millisecondsOf(steps_) + 999) / 1000);
    return leavesAt_ ? std::min(seconds, *leavesAt_) : seconds;
}

// The order of a step's parts is a rule of the game: another order gives another fight.
void Battle::step() {
    // The step that ends the scouting goes on as the first step of the fight.
    if (state_ == Scouting && isOver(++scouted_, setup_.scoutingTime)) startBattle();
    if (state_ != Fighting) return;

    // Taken before the count goes up, so the first step performs what is due at 0 and the fifth,
    // after 132 ms, what is due up to 13.
    performNext(static_cast<int>(millisecondsOf(steps_) / 10));
    ++steps_;
    pushClanTroop();
    showRevealed();
    removeDestroyed();
    startNew();
    for (SoldierBase* hero : std::exchange(readyPlaySkillHero_, {})) hero->playHeroSkill();
    searchAgain();
    moveEffects();
    moveShots();
    moveBuildings();
    moveSoldiers();
    leaveSplitUnits();
    if (leavesAt_ && isOver(steps_, *leavesAt_)) battleEnd(BattleEnd::Left);
    if (isOver(steps_, setup_.battleTime)) battleEnd(BattleEnd::OutOfTime);
    if (end_) finish();
}

void Battle::runToEnd() {
    // Comes to an end without any order, since scouting and fight each have a time limit.
    while (state_ != Over) {
        step();
        field_.events.clear();
    }
}

void Battle::showRevealed() {
    for (const Build_Class* building : std::exchange(field_.buildShowList, {})) {
        field_.changeBattleMapData(*building);
        // The building now stands in the way, so units still walking need a new path, and so do
        // those hacking at a wall, for whom another way may now be better. Units that strike their
        // real target go on.
        for (SoldierBase* unit : field_.soldierList)
            if (unit->state < SoldierBase::Attacking || (unit->state == SoldierBase::Attacking && unit->isAtWall()))
                unit->resetPather();
    }
}

void Battle::removeDestroyed() {
    for (const Build_Class* building : std::exchange(field_.buildDeadList, {})) buildDeadMethod(*building);
}

void Battle::buildDeadMethod(const Build_Class& building) {
    field_.changeBattleMapData(building);
    for (SoldierBase* unit : field_.soldierList) {
        // A fallen building may open a shorter way, so whoever attacks any wall searches again,
        // not just those who struck this one.
        const bool struckIt = unit->targetBuild == &building || unit->isAtWall();
        if (unit->state < SoldierBase::Attacking || (unit->state == SoldierBase::Attacking && struckIt))
            unit->resetPather();
    }
    tally.countFallen(building);
    // Compared after both the town hall and the percentage are updated, so a town hall that also
    // brings the village to 50 percent gives one event with 2 stars, not two events.
    const int stars = battleStar();
    if (building.buildId == TOWN_HALL) campDead_ = true;
    checkLiveBuild();
    if (battleStar() != stars) field_.say(StarsWon{battleStar()});
}

// Walls, traps and what only decorates don't count.
void Battle::checkLiveBuild() {
    int all = 0, destroyed = 0;
    for (const auto& [id, building] : field_.buildItemList) {
        all += building->counts();
        destroyed += building->counts() && !building->lives();
    }
    // Avoids a division by zero; a village with nothing that counts can't be won by destruction.
    if (all == 0) return;
    // Rounds down, so 100 means that nothing is left: 199 of 200 give 99, and the third star has
    // to wait.
    battleBroke_ = destroyed * 100 / all;
    // The flag flips the first time half the village is down, so the hidden towers are shown once.
    if (battleBroke_ >= 50 && !std::exchange(showAllBuild_, true))
        for (const auto& [id, building] : field_.buildItemList)
            if (building->buildId == HIDDEN_TOWER && building->hidden && building->lives())
                building->showBuildForInvisible();
    if (destroyed == all) battleEnd(BattleEnd::Destroyed);
}

int Battle::battleStar() const {
    // Full destruction gives 3 stars whatever the type. At 60 percent with the town hall down, an
    // expedition has 1 star and other fights have 2.
    if (battleBroke_ == 100) return 3;
    if (setup_.battleType == BATTLE_TYPE::Expedition) return (battleBroke_ >= 50) + (battleBroke_ >= 75);
    return (battleBroke_ >= 50) + campDead_;
}

void Battle::startNew() {
    const auto added = std::exchange(field_.waitAddSoldier, {});
    for (SoldierBase* unit : added)
        if (unit->lives()) unit->start();
    if (added.empty()) return;
    // Idle defenders look again, as a newcomer may be within their reach; heroes are left out.
    for (SoldierBase* unit : field_.campSoldierList)
        if (unit->state == SoldierBase::Idle && !unit->isHero) unit->start();
}

// Units that wait for a new search take turns, so that no step has to do many searches.
void Battle::searchAgain() {
    if (++resetCount_ < jq_config_soldier_pather_time) return;
    resetCount_ = 0;
    auto& waiting = field_.soldierPatherList;
    const auto isBusy = [](const SoldierBase* unit) {
        return unit->isDying() || unit->state == SoldierBase::Jumping || unit->state == SoldierBase::Casting;
    };
    std::size_t served = 0;
    // Busy units leave the queue without using up a search. The loop goes by index because start()
    // may queue units at the end of this same list.
    for (int searches = 0; served < waiting.size() && searches < jq_config_soldier_pather_count; ++served) {
        SoldierBase* unit = waiting[served];
        unit->queued = false;
        if (isBusy(unit)) continue;
        unit->start();
        ++searches;
    }
    waiting.erase(waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(served));
}

void Battle::moveEffects() {
    // An effect may begin others while it ticks. They gather in the emptied list, join behind the
    // running ones and get their first tick in the next step.
    auto running = std::exchange(field_.effects, {});
    std::erase_if(running, [](const auto& effect) { return !effect->tick(battleStep); });
    std::ranges::move(field_.effects, std::back_inserter(running));  // effects that began meanwhile
    field_.effects = std::move(running);
}

void Battle::moveShots() {
    auto& shots = field_.shots;
    std::vector<SoldierShot> landed;
    for (SoldierShot& shot : shots)
        if ((shot.time += battleStep) >= shot.length) landed.push_back(shot);
    // Landed shots are copied and removed first, so that land() may fire new ones without
    // disturbing the loop.
    std::erase_if(shots, [](const SoldierShot& shot) { return shot.time >= shot.length; });
    for (const SoldierShot& shot : landed) shot.shooter->land(shot);
}

void Battle::moveBuildings() {
    for (const auto& [id, building] : field_.buildItemList) building->step(battleStep);
}

void Battle::moveSoldiers() {
    for (auto* list : {&field_.soldierList, &field_.campSoldierList}) {
        const std::vector<SoldierBase*> units = *list;  // units that join now have their first turn in the next step
        for (SoldierBase* unit : units) {
            if (unit->state != SoldierBase::Gone) {
                // A unit with a hall is not moved here, or it would move twice.
                if (!unit->hall) unit->tick(battleStep);
                continue;
            }
            // Has to come before the callback: hasAnythingLeft counts every listed unit that isn't
            // Dying, so one that is Gone but still listed would keep the fight alive.
            std::erase(*list, unit);
            soldierDeadCallBack(*unit);
        }
    }
}

void Battle::soldierDeadCallBack(const SoldierBase& unit) {
    constexpr double delay = 0.5;
    constexpr std::array<Offset, 4> places{{{-20, 0}, {20, 0}, {0, 20}, {0, -20}}};
    const int parts = unit.sId == SPLITTER ? 2 : unit.sId == TOWER_HUNTER ? jq_soldier_dead_count : 0;
    // The places are used in turn: two splinters land left and right of the fallen unit, and a
    // fifth cub would share the first one's place.
    for (int i = 0; i < parts; ++i)
        splitUnits_.push_back({unit.getPosition() + places[static_cast<std::size_t>(i) % places.size()],
                               unit.sId == SPLITTER ? SPLINTER : HUNTER_CUB, unit.campType, unit.lev, delay});
    tally.countLoss(field_, unit);
    if (unit.isAttacker() && !hasAnythingLeft()) battleEnd(BattleEnd::NothingLeft);
}

// Healers in reserve don't count, nor do clan troops or the parts of a unit that is about to split.
bool Battle::hasAnythingLeft() const {
    return std::ranges::any_of(performed_.troopsLeft(),
                               [](const auto& troop) { return troop.num > 0 && troop.type != HEALER; }) ||
           std::ranges::any_of(performed_.spellsLeft(), [](const auto& spell) { return spell.num > 0; }) ||
           performed_.hasHeroesLeft() || std::ranges::any_of(field_.soldierList, [](const SoldierBase* unit) {
               // Of two units Gone in the same step, the first one's callback still finds the
               // second; the second one's own then ends the fight.
               return unit->state != SoldierBase::Dying;
           });
}

void Battle::leaveSplitUnits() {
    for (SplitUnit& part : splitUnits_)
        if ((part.in -= battleStep) <= 0 && !end_) field_.addSoldier(part.at, part.type, part.camp, part.level);
    std::erase_if(splitUnits_, [](const SplitUnit& part) { return part.in <= 0; });
}

std::uint64_t Battle::hash() const {
    StateHash hash;
    // Parts about to appear go in by their number alone, not by place or type.
    hash(state_, steps_, resetCount_, battleBroke_, splitUnits_.size());
    field_.hash(hash);
    return hash.value();
}

std::vector<BattleEvent> Battle::takeEvents() { return std::exchange(field_.events, {}); }
