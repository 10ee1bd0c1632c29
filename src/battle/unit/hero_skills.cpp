/*
 * Runs the hero skills that act beside his blows, as effects in the field. makeHeroSkill() picks
 * the class by the hero's kind, and the common tick() asks goesOn() until it says no, then tells
 * the view. Most kinds act through skilling() whenever a beat is due; the battle cry just holds a
 * boost for a time, and the storm keeps bolts in the air. The effects hold references to the hero
 * and his table row, so both must outlive them.
 */
#include "battle/unit/hero_skills.h"

#include <vector>

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"

namespace {

constexpr double auraTime = 1;  // seconds that the buff of one beat lasts

// Tells the view when a skill begins and ends.
class RunningSkill : public BattleEffect {
public:
    RunningSkill(BattleField& battle, SoldierBase& itsHero, const HeroSkillRow& its)
        : BattleEffect(battle), hero(itsHero), row(its) {
        // Reads the hero for his name and place, so it has to wait until the members are set.
        tell(SkillTurned::Begins);
    }
    // Final, so that a kind can't skip the closing message; kinds put their own course into
    // goesOn().
    bool tick(double dt) final {
        if (goesOn(dt)) return true;
        tell(SkillTurned::Ends);
        return false;
    }

protected:
    virtual bool goesOn(double dt) = 0;
    void tell(SkillTurned::Phase phase) { field.say(SkillTurned{phase, hero.name(), hero.getPosition()}); }

    SoldierBase& hero;
    const HeroSkillRow& row;
};

// Acts in beats while its hero lives.
class HeroSkill : public RunningSkill {
public:
    HeroSkill(BattleField& battle, SoldierBase& itsHero, const HeroSkillRow& its, int beats)
        : RunningSkill(battle, itsHero, its), beats_{its.beat_time / 1000.0, beats} {}

    bool goesOn(double dt) override {
        // A dead hero ends the skill before the next beat, even if one is due in this step.
        if (!hero.lives()) return false;
        if (beats_.due(dt)) {
            tell(SkillTurned::Beats);
            skilling();
        }
        // Checked after the beat, so the skill ends in the same step as its last one.
        return beats_.left > 0;
    }
    void hash(StateHash& hash) const override { hash(hero.number, beats_.left, beats_.time); }

protected:
    virtual void skilling() = 0;
    // Taken afresh for each beat, so the square moves with the hero. The range is rounded up to
    // whole cells: 25 tenths reach 3.
    CellSquare around() const { return {hero.getPosition(), reachOfSkill(row.range)}; }

    // Gives the buff to the hero, and to the units of these two types around him.
    void inspire(int type, int otherType, Buff buff) const {
        const CellSquare square = around();
        // Goes over a copy, so that a change to the side's list during addBuff() can't break the
        // loop. The hero gets the buff whatever his own type is.
        for (SoldierBase* unit : std::vector(field.friendsOf(hero.campType)))
            if (unit == &hero || ((unit->sId == type || unit->sId == otherType) && square.has(*unit)))
                unit->addBuff(buff);
    }

private:
    Beats beats_;
};

// Pulse and auras act once less than `beat_num` says: their last beat only ends them.
class Pulse : public HeroSkill {
public:
    // A beat_num of 5 gives 4 beats that act.
    Pulse(BattleField& battle, SoldierBase& its, const HeroSkillRow& data)
        : HeroSkill(battle, its, data, data.beat_num - 1) {}

protected:
    void skilling() override { strikeAround(field, hero.campType, around(), row.effect1, Walls::Spared); }
};

class RageAura : public HeroSkill {
public:
    RageAura(BattleField& battle, SoldierBase& its, const HeroSkillRow& data)
        : HeroSkill(battle, its, data, data.beat_num - 1) {}

protected:
    // effect1 counts hundredths of a percent: 2000 becomes 20 percent, which buff_thing() turns
    // into 1.2 times the damage.
    void skilling() override { inspire(ROBBER, IRON_KNIGHT, {RageBuff, row.effect1 / 100.0, 0, auraTime}); }
};

class HasteAura : public HeroSkill {
public:
    HasteAura(BattleField& battle, SoldierBase& its, const HeroSkillRow& data)
        : HeroSkill(battle, its, data, data.beat_num - 1) {}

protected:
    // Shares the buff kind with the rage aura, and addBuff() keeps one buff of a kind, so on a
    // unit that gets both, the later one replaces the earlier.
    void skilling() override { inspire(FOOT_SOLDIER, ARCHER, {RageBuff, 0, double(row.effect1), auraTime}); }
};

class SelfHeal : public HeroSkill {
public:
    // The number of beats follows from the length in effect3. One is taken off first so that no
    // beat falls on the very end: 10000 with beats of 1000 gives 9999 / 1000 = 9. Without a beat
    // time there are no beats, and no division by zero.
    SelfHeal(BattleField& battle, SoldierBase& its, const HeroSkillRow& data)
        : HeroSkill(battle, its, data, data.beat_time > 0 ? (data.effect3 - 1) / data.beat_time : 0) {}

protected:
    void skilling() override { hero.addLife(row.effect1); }
};

class BattleCry : public RunningSkill {
public:
    BattleCry(BattleField& battle, SoldierBase& its, const HeroSkillRow& data) : RunningSkill(battle, its, data) {
        // Damage rises by 10 percent and speed by 15; the pause between blows stays.
        hero.boost(1.1, 1.15, 1);
    }
    bool goesOn(double dt) override {
        left_ -= dt;
        if (left_ > 0 && hero.lives()) return true;
        // Back to the plain values of the hero's row, both when the time is up and when he has
        // died.
        hero.boost(1, 1, 1);
        return false;
    }
    void hash(StateHash& hash) const override { hash(hero.number, left_); }

private:
    // Seconds.
    double left_ = 8;
};

// Bolts fall near where the hero strikes, and go on when he has fallen.
class Storm : public RunningSkill {
public:
    Storm(BattleField& battle, SoldierBase& its, const HeroSkillRow& data)
        : RunningSkill(battle, its, data), beats_{data.beat_time / 1000.0, data.beat_num, data.beat_time / 1000.0} {}

    bool goesOn(double dt) override {
        constexpr double strikeTime = 0.3;
        // Bolts in the air are counted down before a new one is added, so a new bolt keeps its
        // full 0.3 seconds until the next step.
        for (Bolt& bolt : bolts_)
            if ((bolt.in -= dt) <= 0)
                strikeAround(field, hero.campType, CellSquare(bolt.at, reachOfSkill(row.effect2)), row.effect1);
        // Removed after the loop, under the same condition that made them strike, so each bolt
        // hits once.
        std::erase_if(bolts_, [](const Bolt& bolt) { return bolt.in <= 0; });
        if (beats_.due(dt)) {
            // Uses the point of the hero's last strike. `range` is for the scatter of the bolts,
            // effect2 above for the reach of each hit.
            bolts_.push_back({nearPoint(field, hero.targetPos, row.range), strikeTime});
            field.say(Bolted{bolts_.back().at, strikeTime});
        }
        // After the last beat the storm waits for the bolts still falling.
        return beats_.left > 0 || !bolts_.empty();
    }
    void hash(StateHash& hash) const override {
        hash(hero.number, beats_.left, beats_.time);
        for (const Bolt& bolt : bolts_) hash(bolt.at, bolt.in);
    }

private:
    Beats beats_;
    std::vector<Bolt> bolts_;
};

template <class Kind>
std::unique_ptr<BattleEffect> make(BattleField& field, SoldierBase& hero, const HeroSkillRow& row) {
    return std::make_unique<Kind>(field, hero, row);
}

}  // namespace

const HeroSkillRow* skillOfHero(int heroType) {
    const HeroRow* row = g_CSVHashConfig.hero.find(heroType);
    // Null for an unknown hero as well as for one whose skill isn't in the table.
    return row ? g_CSVHashConfig.heroSkill.find(row->skill) : nullptr;
}

// The charged blow is left out because it takes no order from the player.
bool takesSkillOrder(int heroType) { return skillOfHero(heroType) && heroKindOf(heroType) != HeroKind::ChargedBlow; }

std::unique_ptr<BattleEffect> makeHeroSkill(BattleField& field, SoldierBase& hero, const HeroSkillRow& row) {
    switch (heroKindOf(hero.sId)) {
        case HeroKind::BattleCry: return make<BattleCry>(field, hero, row);
        case HeroKind::Pulse: return make<Pulse>(field, hero, row);
        case HeroKind::RageAura: return make<RageAura>(field, hero, row);
        case HeroKind::HasteAura: return make<HasteAura>(field, hero, row);
        case HeroKind::SelfHeal: return make<SelfHeal>(field, hero, row);
        case HeroKind::Storm: return make<Storm>(field, hero, row);
        default: return nullptr;
    }
}
