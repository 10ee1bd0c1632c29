#include "battle/battle.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <utility>

#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/magic_class.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"

namespace {

// Clocks count in whole milliseconds: no rounding decides when something is due.
std::int64_t millisecondsOf(int steps) {
    static_assert(battleStep == 0.033);
    return std::int64_t{steps} * 33;
}
bool isOver(int steps, int seconds) { return millisecondsOf(steps) >= std::int64_t{seconds} * 1000; }

// Nothing depends on when these are told.
bool isReport(const Deed& deed) {
    return std::holds_alternative<TrapSprung>(deed) || std::holds_alternative<BulletsLeft>(deed);
}

}  // namespace

Battle::Battle(const BattleSetup& setup)
    : field_(setup),
      troops_(setup.attacker.troops),
      spells_(setup.attacker.spells),
      clanTroopList_(setup.attacker.clanTroops) {
    std::erase_if(clanTroopList_, [](const p_troop_info& troop) { return troop.num <= 0; });
    if (setup.isVedio) startBattle();
}

void Battle::add(Operation operation) {
    if (state_ == Over) return;
    if (!setup_.isVedio) operation.time = 0;
    operations_.push_back(operation);
    if (state_ == Scouting) startBattle();
}

void Battle::startBattle() {
    state_ = Fighting;
    for (const auto& [id, building] : field_.buildItemList) building->startFighting();
}

void Battle::battleEnd(BattleEnd reason) {
    if (std::exchange(state_, Over) != Over) field_.say(Ended{reason});
}

// The order is a rule of the game: another one gives another fight.
void Battle::step() {
    if (state_ == Scouting && isOver(++scouted_, setup_.scoutingTime)) startBattle();
    if (state_ != Fighting) return;

    performNext();
    ++steps_;
    if (isOver(steps_, setup_.battleTime)) battleEnd(BattleEnd::OutOfTime);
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
}

// One a step, reports of the fight included: so a recording, which holds them all, takes the same steps.
void Battle::performNext() {
    for (const Deed& report : std::exchange(field_.reports, {})) operations_.push_back({report});
    const int now = static_cast<int>(millisecondsOf(steps_) / 10);
    if (operations_.empty() || operations_.front().time > now) return;
    Operation operation = operations_.front();
    operations_.pop_front();
    operation.time = isReport(operation.deed) ? 0 : now;
    if (std::visit([this](auto& deed) { return perform(deed); }, operation.deed)) log_.push_back(operation);
}

// The cell that a finger meant becomes the one where the troop has found room; that one is recorded.
bool Battle::perform(PlaceTroop& troop) {
    if (takeTroops(troops_, troop.type, 1) == 0) return false;
    if (!setup_.isVedio) troop.cell = places_.next(field_, troop.cell);
    return field_.addSoldierByXY(troop.cell, troop.type, 1, troop.level);
}

bool Battle::perform(CastSpell& spell) {
    if (takeTroops(spells_, spell.type, 1) == 0) return false;
    const auto recorded = [](double value) { return std::floor(value * 100 + 0.5) / 100; };
    spell.point = {recorded(spell.point.x), recorded(spell.point.y)};
    auto magic = makeMagic(field_, spell.type, spell.level, spell.point);
    if (magic) field_.effects.push_back(std::move(magic));
    return true;
}

const SoldierBase* Battle::heroOnField(std::int64_t hero) const {
    const auto known = attackHeroList_.find(hero);
    return known == attackHeroList_.end() ? nullptr : known->second;
}

// A recording has his figures of that day.
bool Battle::perform(PlaceHero& hero) {
    if (heroOnField(hero.hero)) return false;
    if (!setup_.isVedio) {
        const auto record = setup_.attacker.heroes.find(hero.hero);
        if (record == setup_.attacker.heroes.end()) return false;
        const p_battle_hero& his = record->second;
        hero = {hero.hero,     places_.next(field_, hero.cell), his.hp, his.attack, his.level, his.hero_typeid,
                his.move_speed};
    }
    SoldierBase* unit = field_.addSoldierByXY(hero.cell, hero.type, 1, hero.level);
    if (!unit) return false;
    unit->becomeHero(hero.hp, hero.attack, hero.moveSpeed);
    unit->initSkill();
    attackHeroList_[hero.hero] = unit;
    return true;
}

bool Battle::perform(const PlayHeroSkill& skill) {
    const auto hero = attackHeroList_.find(skill.hero);
    if (hero == attackHeroList_.end() || !hero->second->lives()) return false;
    readyPlaySkillHero_.push_back(hero->second);
    return true;
}

bool Battle::perform(const PlaceClanTroops& flag) {
    if (!hasClanTroops()) return false;
    clanTroopPos_ = flag.cell;
    pushClanTimer_ = jq_clan_troop_push_time;
    return true;
}

void Battle::pushClanTroop() {
    if (clanTroopPos_ == MapPoint{} || clanTroopList_.empty() || (pushClanTimer_ -= battleStep) > 0) return;
    pushClanTimer_ = jq_clan_troop_push_time;
    p_troop_info& next = clanTroopList_.front();
    field_.addSoldierByXY(clanTroopPos_, next.type, 1, next.level);
    if (--next.num <= 0) clanTroopList_.erase(clanTroopList_.begin());
}

void Battle::showRevealed() {
    for (const Build_Class* building : std::exchange(field_.buildShowList, {})) {
        field_.changeBattleMapData(*building);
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
        const bool struckIt = unit->targetBuild == &building || unit->isAtWall();
        if (unit->state < SoldierBase::Attacking || (unit->state == SoldierBase::Attacking && struckIt))
            unit->resetPather();
    }
    tally.countFallen(building);
    if (building.buildId == TOWN_HALL) campDead_ = true;
    checkLiveBuild();
}

// Walls, traps and what only decorates don't count.
void Battle::checkLiveBuild() {
    int all = 0, destroyed = 0;
    for (const auto& [id, building] : field_.buildItemList) {
        all += building->counts();
        destroyed += building->counts() && !building->lives();
    }
    if (all == 0) return;
    battleBroke_ = destroyed * 100 / all;
    if (battleBroke_ >= 50 && !std::exchange(showAllBuild_, true))
        for (const auto& [id, building] : field_.buildItemList)
            if (building->buildId == HIDDEN_TOWER && building->hidden && building->lives())
                building->showBuildForInvisible();
    if (destroyed == all) battleEnd(BattleEnd::Destroyed);
}

int Battle::battleStar() const {
    if (battleBroke_ == 100) return 3;
    if (setup_.battleType == BATTLE_TYPE::Expedition) return (battleBroke_ >= 50) + (battleBroke_ >= 75);
    return (battleBroke_ >= 50) + campDead_;
}

void Battle::startNew() {
    const auto added = std::exchange(field_.waitAddSoldier, {});
    for (SoldierBase* unit : added) unit->start();
    if (added.empty()) return;
    for (SoldierBase* unit : field_.campSoldierList)
        if (unit->state == SoldierBase::Idle && !unit->isHero) unit->start();
}

// Searches take turns, so that no step has to wait for many of them.
void Battle::searchAgain() {
    if (++resetCount_ < jq_config_soldier_pather_time) return;
    resetCount_ = 0;
    auto& waiting = field_.soldierPatherList;
    const auto isBusy = [](const SoldierBase* unit) { return unit->isDying() || unit->state == SoldierBase::Jumping; };
    std::size_t served = 0;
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
    auto running = std::exchange(field_.effects, {});
    std::erase_if(running, [](const auto& effect) { return !effect->tick(battleStep); });
    std::ranges::move(field_.effects, std::back_inserter(running));  // those that began meanwhile
    field_.effects = std::move(running);
}

void Battle::moveShots() {
    auto& shots = field_.shots;
    std::vector<SoldierShot> landed;
    for (SoldierShot& shot : shots)
        if ((shot.time += battleStep) >= shot.length) landed.push_back(shot);
    std::erase_if(shots, [](const SoldierShot& shot) { return shot.time >= shot.length; });
    for (const SoldierShot& shot : landed) shot.shooter->land(shot);
}

void Battle::moveBuildings() {
    for (const auto& [id, building] : field_.buildItemList) building->tick(battleStep);
}

void Battle::moveSoldiers() {
    for (auto* list : {&field_.soldierList, &field_.campSoldierList}) {
        const std::vector<SoldierBase*> units = *list;  // who joins now has its first turn in the next step
        for (SoldierBase* unit : units) {
            const bool isLed = unit->isHero && !unit->isAttacker();  // by his hall
            if (unit->state != SoldierBase::Gone) {
                if (!isLed) unit->tick(battleStep);
                continue;
            }
            std::erase(*list, unit);
            soldierDeadCallBack(*unit);
        }
    }
}

void Battle::soldierDeadCallBack(const SoldierBase& unit) {
    constexpr double delay = 0.5;
    constexpr std::array<Offset, 4> places{{{-20, 0}, {20, 0}, {0, 20}, {0, -20}}};
    const int parts = unit.sId == 103 ? 2 : unit.sId == 106 ? jq_soldier_dead_count : 0;
    for (int i = 0; i < parts; ++i)
        splitUnits_.push_back({unit.getPosition() + places[static_cast<std::size_t>(i) % places.size()],
                               unit.sId == 103 ? 104 : 108, unit.campType, unit.lev, delay});
    tally.countLoss(field_, unit);
    if (unit.isAttacker() && !hasAnythingLeft()) battleEnd(BattleEnd::NothingLeft);
}

// A healer alone wins nothing. Units that are still to come out of a fallen one don't count.
bool Battle::hasAnythingLeft() const {
    constexpr int healer = 8;
    return std::ranges::any_of(troops_, [](const auto& troop) { return troop.num > 0 && troop.type != healer; }) ||
           std::ranges::any_of(spells_, [](const auto& spell) { return spell.num > 0; }) ||
           setup_.attacker.heroes.size() > attackHeroList_.size() ||
           std::ranges::any_of(field_.soldierList,
                               [](const SoldierBase* unit) { return unit->state != SoldierBase::Dying; });
}

void Battle::leaveSplitUnits() {
    for (SplitUnit& part : splitUnits_)
        if ((part.in -= battleStep) <= 0 && state_ == Fighting)
            field_.addSoldier(part.at, part.type, part.camp, part.level);
    std::erase_if(splitUnits_, [](const SplitUnit& part) { return part.in <= 0; });
}

std::uint64_t Battle::hash() const {
    StateHash hash;
    hash(state_, steps_, resetCount_, battleBroke_, splitUnits_.size());
    field_.hash(hash);
    return hash.value();
}

std::vector<BattleEvent> Battle::takeEvents() { return std::exchange(field_.events, {}); }
