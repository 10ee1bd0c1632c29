/*
 * Takes an order from its check to its effect. A live order is checked in add(), booked in
 * ordered_ and queued; performNext() takes the front of the queue, checks it again, books it in
 * performed_, carries it out and logs it. A recording skips the first check and booking, and its
 * operations keep their own times. The deed is completed on the way, so the log holds the levels,
 * figures and cells that were really used.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/battle.h"
#include "battle/magic_class.h"
#include "battle/unit/soldier_base.h"
#include "core/log.h"

// How a battle takes the attacker's orders: the check, the queue, the log, and what each order does.

namespace {

std::optional<MapPoint> landingOf(const Deed& deed) {
    if (const auto* troop = std::get_if<PlaceTroop>(&deed)) return troop->cell;
    if (const auto* hero = std::get_if<PlaceHero>(&deed)) return hero->cell;
    return std::nullopt;
}

}  // namespace

Forbidden Battle::check(const Deed& deed) const {
    return state_ == Over || leavesAt_ ? Forbidden::BattleOver : check(deed, army());
}

Forbidden Battle::check(const Deed& deed, const Deployment& army) const {
    // A spent troop or a hero already out is reported first, then full halls, and only then the
    // ground, the price or a used skill.
    const Forbidden forbidden = army.check(deed);
    if (forbidden == Forbidden::NoneLeft || forbidden == Forbidden::HeroIsOut) return forbidden;
    if (std::holds_alternative<PlaceHero>(deed) && hallsAreFull(army)) return Forbidden::TooManyHeroes;
    if (forbidden != Forbidden::No) return forbidden;
    if (const auto* skill = std::get_if<PlayHeroSkill>(&deed)) {
        const SoldierBase* hero = heroOnField(skill->hero);
        // A hero who isn't on the field yet passes, since his own order may still be waiting in
        // the queue ahead of this one.
        if (hero && !hero->lives()) return Forbidden::HeroIsNotThere;
    }
    // A recorded unit may have stepped aside from open ground, but never onto a wall or a building.
    const auto cell = landingOf(deed);
    return cell && !army.isOpenGround(*cell) && field_.checkFirstTargetBuild(*cell) ? Forbidden::Place : Forbidden::No;
}

bool Battle::hallsAreFull(const Deployment& army) const {
    // A hero who was sent but isn't on the field yet counts as fighting. With two halls and two
    // heroes sent, one of them fallen, the count is 1 and a third may go.
    const auto fights = [this](std::int64_t id) { return !heroOnField(id) || heroOnField(id)->lives(); };
    return std::ranges::count_if(army.sentHeroes(), fights) >= setup_.heroes.halls;
}

Forbidden Battle::add(Operation operation) {
    if (state_ == Over) return Forbidden::BattleOver;
    if (!setup_.isVedio) {
        if (const Forbidden forbidden = check(operation.deed); forbidden != Forbidden::No) return forbidden;
        ordered_.take(operation.deed);
        // Zero means due at once; the real step is stamped when the order is performed.
        operation.time = 0;
    }
    operations_.push_back(operation);
    if (state_ == Scouting) startBattle();
    return Forbidden::No;
}

void Battle::addRecording(std::string_view log) {
    for (const Operation& operation : readOperations(log)) add(operation);
}

// One operation a step, reports included. An order is stamped with the step that performs it, so a recording performs
// it in the same step.
void Battle::performNext(int now) {
    for (const Deed& report : std::exchange(field_.reports, {})) operations_.push_back({report});
    // Strictly first in, first out: an operation whose time hasn't come holds back those behind
    // it, reports included.
    if (operations_.empty() || operations_.front().time > now) return;
    Deed deed = operations_.front().deed;
    operations_.pop_front();
    // Reports go round the check, which would refuse them as NotAnOrder, and are logged with time
    // 0.
    if (isReport(deed)) return record({deed});
    // This asks performed_, because ordered_ has a live order booked already and would refuse its
    // hero as being out. The fight may also have changed while the order waited.
    if (const Forbidden forbidden = check(deed, performed_); forbidden != Forbidden::No)
        return devLog("battle: {} is forbidden, reason {}", textOf({deed, now}), static_cast<int>(forbidden));
    // Booking comes before performing, as it fills in the level and the hero's type that perform()
    // uses.
    performed_.take(deed);
    std::visit([this](auto& it) { perform(it); }, deed);
    record({deed, now});
}

void Battle::record(const Operation& operation) {
    log_.push_back(operation);
    field_.say(Performed{operation});
}

// The tapped cell becomes the one where the troop has found room; that one is recorded.
void Battle::perform(PlaceTroop& troop) {
    if (!setup_.isVedio) troop.cell = places_.next(field_, troop.cell);
    field_.addSoldierByXY(troop.cell, troop.type, ATTACKERS, troop.level);
}

void Battle::perform(CastSpell& spell) {
    // Rounded before the spell is made, so that it acts on the very point that is logged: 12.347
    // gives floor(1235.2) / 100 = 12.35.
    const auto recorded = [](double value) { return std::floor(value * 100 + 0.5) / 100; };
    spell.point = {recorded(spell.point.x), recorded(spell.point.y)};
    if (auto magic = makeMagic(field_, spell.type, spell.level, spell.point))
        field_.effects.push_back(std::move(magic));
}

const SoldierBase* Battle::heroOnField(std::int64_t hero) const {
    const auto known = attackHeroList_.find(hero);
    return known == attackHeroList_.end() ? nullptr : known->second;
}

void Battle::perform(PlaceHero& hero) {
    if (!setup_.isVedio) hero.cell = places_.next(field_, hero.cell);
    SoldierBase* unit = field_.addSoldierByXY(hero.cell, hero.type, ATTACKERS, hero.level);
    if (!unit) return;
    unit->becomeHero(setup_.attacker.heroes.at(hero.hero));
    unit->initSkill();
    attackHeroList_[hero.hero] = unit;
}

void Battle::perform(const PlayHeroSkill& skill) {
    if (const auto hero = attackHeroList_.find(skill.hero); hero != attackHeroList_.end())
        readyPlaySkillHero_.push_back(hero->second);
}

void Battle::perform(const PlaceClanTroops& flag) {
    clanTroopPos_ = flag.cell;
    pushClanTimer_ = jq_clan_troop_push_time;
}

void Battle::pushClanTroop() {
    // The timer runs down only while a flag is set and troops remain, so the first troop also
    // comes a full interval after the flag.
    if (clanTroopPos_ == MapPoint{} || clanTroopList_.empty() || (pushClanTimer_ -= battleStep) > 0) return;
    pushClanTimer_ = jq_clan_troop_push_time;
    p_troop_info& next = clanTroopList_.front();
    field_.addSoldierByXY(clanTroopPos_, next.type, ATTACKERS, next.level);
    if (--next.num <= 0) clanTroopList_.erase(clanTroopList_.begin());
}
