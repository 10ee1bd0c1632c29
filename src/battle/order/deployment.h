#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "battle/battle_setup.h"
#include "battle/order/drop_zone.h"
#include "battle/order/operation.h"

// Why an operation is not taken.
enum class Forbidden {
    No,
    BattleOver,      // or the player is leaving it
    NoneLeft,        // of that troop or spell, or of the clan troops; also a hero that the attacker hasn't brought
    Place,           // in the village, right beside it, or off the map
    HeroIsOut,       // he has been sent in before
    TooManyHeroes,   // as many are alive as there are halls
    TooFewGems,      // for a hero beyond the halls
    HeroIsNotThere,  // a skill of a hero who hasn't been sent in, or has fallen
    NoSkill,         // his skill takes no orders, or has been used
    NotAnOrder,      // traps and towers report for themselves
};

constexpr int extraHeroPrice = 20;  // gems

// What an attacker may still send into a fight, and where. This is the part of the rules that needs no running fight,
// so the server can ask it as operations arrive. Battle::check adds what depends on who is alive.
class Deployment {
public:
    explicit Deployment(const BattleSetup& setup);

    Forbidden check(const Deed& deed) const;
    // Books a deed that has passed the check. Levels and a hero's figures in it become those of the army.
    void take(Deed& deed);

    const Troops& troopsLeft() const { return troops_; }
    const Troops& spellsLeft() const { return spells_; }
    bool hasClanTroops() const { return hasClanTroops_; }
    bool hasHeroesLeft() const { return sentHeroes_.size() < heroes_.size(); }
    const std::set<std::int64_t>& sentHeroes() const { return sentHeroes_; }
    int nextHeroPrice() const;  // gems; 0 while a hall is unused
    int gemsSpent() const { return gemsSpent_; }
    // Of troops and spells: how many of each type have gone into the fight.
    const Troops& used() const { return used_; }
    bool isUntouched() const { return isUntouched_; }
    const DropZone& dropZone() const { return zone_; }
    bool isOpenGround(MapPoint pathCell) const;  // a tap there puts down a unit

private:
    Forbidden refusalOf(const PlaceTroop& troop) const;
    Forbidden refusalOf(const CastSpell& spell) const;
    Forbidden refusalOf(const PlaceClanTroops& flag) const;
    Forbidden refusalOf(const PlaceHero& hero) const;
    Forbidden refusalOf(const PlayHeroSkill& skill) const;
    Forbidden refusalOf(const TrapSprung&) const { return Forbidden::NotAnOrder; }
    Forbidden refusalOf(const BulletsLeft&) const { return Forbidden::NotAnOrder; }
    bool mayLandOn(MapPoint pathCell) const;
    int takeOne(Troops& from, int type);
    void takeHero(PlaceHero& hero);

    DropZone zone_;
    bool isRecording_;
    HeroAllowance allowance_;
    Troops troops_, spells_, used_;
    std::map<std::int64_t, p_battle_hero> heroes_;
    std::set<std::int64_t> sentHeroes_, usedSkills_;
    bool hasClanTroops_, isUntouched_ = true;
    int gemsSpent_ = 0;
};
