/*
 * Keeps the books of an attacking army: check() gives the reason against a deed without changing
 * anything, and take() then removes what the deed uses up. take() relies on a passed check,
 * because it looks up troops and heroes without testing that they exist. Ground is judged by the
 * DropZone, with more tolerance for recordings.
 */
#include "battle/order/deployment.h"

#include <algorithm>
#include <cmath>

#include "battle/ground.h"
#include "battle/unit/hero_skills.h"

Deployment::Deployment(const BattleSetup& setup)
    : zone_(setup.defender.buildings),
      isRecording_(setup.isVedio),
      allowance_(setup.heroes),
      troops_(setup.attacker.troops),
      spells_(setup.attacker.spells),
      heroes_(setup.attacker.heroes),
      hasClanTroops_(
          std::ranges::any_of(setup.attacker.clanTroops, [](const p_troop_info& troop) { return troop.num > 0; })) {}

Forbidden Deployment::check(const Deed& deed) const {
    return std::visit([this](const auto& it) { return refusalOf(it); }, deed);
}

Forbidden Deployment::refusalOf(const PlaceTroop& troop) const {
    if (numOf(troops_, troop.type) <= 0) return Forbidden::NoneLeft;
    return mayLandOn(troop.cell) ? Forbidden::No : Forbidden::Place;
}

Forbidden Deployment::refusalOf(const CastSpell& spell) const {
    if (numOf(spells_, spell.type) <= 0) return Forbidden::NoneLeft;
    // The bounds are exclusive, and a coordinate that is not a number fails the comparison, so it
    // is refused as well.
    const bool canBeRecorded = std::abs(spell.point.x) < farthestSpell && std::abs(spell.point.y) < farthestSpell;
    return canBeRecorded ? Forbidden::No : Forbidden::Place;
}

Forbidden Deployment::refusalOf(const PlaceClanTroops& flag) const {
    if (!hasClanTroops_) return Forbidden::NoneLeft;
    // The flag's cell is logged as it was given, not moved to a free one, so recordings get no
    // tolerance here.
    return isOpenGround(flag.cell) ? Forbidden::No : Forbidden::Place;
}

Forbidden Deployment::refusalOf(const PlaceHero& hero) const {
    if (!heroes_.contains(hero.hero)) return Forbidden::NoneLeft;
    if (sentHeroes_.contains(hero.hero)) return Forbidden::HeroIsOut;
    if (allowance_.halls <= 0) return Forbidden::TooManyHeroes;
    if (!mayLandOn(hero.cell)) return Forbidden::Place;
    // With one hall and 30 gems, the first hero is free, the second costs 20, and a third is
    // refused because only 10 are left.
    return nextHeroPrice() > allowance_.gems - gemsSpent_ ? Forbidden::TooFewGems : Forbidden::No;
}

Forbidden Deployment::refusalOf(const PlayHeroSkill& skill) const {
    if (!sentHeroes_.contains(skill.hero)) return Forbidden::HeroIsNotThere;
    const bool isReady = takesSkillOrder(heroes_.at(skill.hero).hero_typeid) && !usedSkills_.contains(skill.hero);
    return isReady ? Forbidden::No : Forbidden::NoSkill;
}

bool Deployment::isOpenGround(MapPoint pathCell) const {
    // The grid test has to come first: DropZone counts cells off the grid as free.
    return onGrid(pathCell, fineGridWidth) && zone_.takesTap(villageCellOf(pathCell));
}

// A recording names the cell where the unit found room, which may be one beside the tapped cell.
bool Deployment::mayLandOn(MapPoint pathCell) const {
    if (!isRecording_ || !onGrid(pathCell, fineGridWidth)) return isOpenGround(pathCell);
    // For (10, 10) this tries 9 to 11 on both axes, the cell itself included. Battle::check() then
    // rules out a cell that is taken by a building.
    for (int y = pathCell.y - 1; y <= pathCell.y + 1; ++y)
        for (int x = pathCell.x - 1; x <= pathCell.x + 1; ++x)
            if (isOpenGround({x, y})) return true;
    return false;
}

// Counts heroes sent, not heroes alive, so a fallen hero doesn't make the next one free.
int Deployment::nextHeroPrice() const { return std::ssize(sentHeroes_) < allowance_.halls ? 0 : extraHeroPrice; }

void Deployment::take(Deed& deed) {
    isUntouched_ = false;
    if (auto* troop = std::get_if<PlaceTroop>(&deed)) troop->level = takeOne(troops_, troop->type);
    if (auto* spell = std::get_if<CastSpell>(&deed)) spell->level = takeOne(spells_, spell->type);
    if (std::holds_alternative<PlaceClanTroops>(deed)) hasClanTroops_ = false;
    if (auto* hero = std::get_if<PlaceHero>(&deed)) takeHero(*hero);
    if (const auto* skill = std::get_if<PlayHeroSkill>(&deed)) usedSkills_.insert(skill->hero);
}

// Returns the level of what was taken.
int Deployment::takeOne(Troops& from, int type) {
    // The type must be in the list, or this would dereference its end. The level is read before
    // the troop is taken out.
    const int level = std::ranges::find(from, type, &p_troop_info::type)->level;
    takeTroops(from, type, 1);
    addTroops(used_, type, 1, level);
    return level;
}

void Deployment::takeHero(PlaceHero& hero) {
    // The price depends on how many have been sent, so it is booked before the insert; afterwards,
    // the last free hero would cost gems.
    gemsSpent_ += nextHeroPrice();
    sentHeroes_.insert(hero.hero);
    const p_battle_hero& record = heroes_.at(hero.hero);
    // Only the id and the cell survive from the order; figures that came with it, as in a
    // recording, are replaced.
    hero = {hero.hero, hero.cell, record.hp, record.attack, record.level, record.hero_typeid, record.move_speed};
}
