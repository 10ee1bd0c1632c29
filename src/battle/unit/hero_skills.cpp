#include "battle/unit/hero_skills.h"

#include <algorithm>
#include <vector>

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"

namespace {

constexpr double auraTime = 1;  // seconds that a beat lasts

class HeroSkill : public BattleEffect {
public:
    HeroSkill(BattleField& battle, SoldierBase& itsHero, const HeroSkillRow& its, int beats)
        : BattleEffect(battle), hero(itsHero), row(its), beats_{its.beat_time / 1000.0, beats} {}

    bool tick(double dt) override {
        if (!hero.lives()) return false;
        if (beats_.due(dt)) skilling();
        return beats_.left > 0;
    }
    void hash(StateHash& hash) const override { hash(hero.number, beats_.left, beats_.time); }

protected:
    virtual void skilling() = 0;
    CellSquare around() const { return {hero.getPosition(), reachOfSkill(row.range)}; }

    // Himself and those of his men that are near and of these two kinds.
    void inspire(int type, int otherType, Buff buff) const {
        const CellSquare square = around();
        for (SoldierBase* unit : std::vector(field.friendsOf(hero.campType)))
            if (unit == &hero || ((unit->sId == type || unit->sId == otherType) && square.has(*unit)))
                unit->addBuff(buff);
    }

    SoldierBase& hero;
    const HeroSkillRow& row;

private:
    Beats beats_;
};

// The last beat of these only ends them.
class Pulse : public HeroSkill {
public:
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
    void skilling() override { inspire(3, 10, {RageBuff, row.effect1 / 100.0, 0, auraTime}); }
};

class HasteAura : public HeroSkill {
public:
    HasteAura(BattleField& battle, SoldierBase& its, const HeroSkillRow& data)
        : HeroSkill(battle, its, data, data.beat_num - 1) {}

protected:
    void skilling() override { inspire(1, 2, {RageBuff, 0, double(row.effect1), auraTime}); }
};

class SelfHeal : public HeroSkill {
public:
    SelfHeal(BattleField& battle, SoldierBase& its, const HeroSkillRow& data)
        : HeroSkill(battle, its, data, data.beat_time > 0 ? (data.effect3 - 1) / data.beat_time : 0) {}

protected:
    void skilling() override { hero.magicAddLife(row.effect1); }
};

class BattleCry : public BattleEffect {
public:
    BattleCry(BattleField& battle, SoldierBase& hero, const HeroSkillRow&) : BattleEffect(battle), hero_(hero) {
        hero_.boost(1.1, 1.15, 1);
    }
    bool tick(double dt) override {
        if ((left_ -= dt) > 0) return true;
        hero_.boost(1, 1, 1);
        return false;
    }
    void hash(StateHash& hash) const override { hash(hero_.number, left_); }

private:
    SoldierBase& hero_;
    double left_ = 8;
};

// Bolts fall near where the hero strikes, and go on when he has fallen.
class Storm : public BattleEffect {
public:
    Storm(BattleField& battle, SoldierBase& hero, const HeroSkillRow& row)
        : BattleEffect(battle),
          hero_(hero),
          row_(row),
          beats_{row.beat_time / 1000.0, row.beat_num, row.beat_time / 1000.0} {}

    bool tick(double dt) override {
        constexpr double strikeTime = 0.3;
        for (Bolt& bolt : bolts_)
            if ((bolt.in -= dt) <= 0)
                strikeAround(field, hero_.campType, CellSquare(bolt.at, reachOfSkill(row_.effect2)), row_.effect1);
        std::erase_if(bolts_, [](const Bolt& bolt) { return bolt.in <= 0; });
        if (beats_.due(dt)) {
            bolts_.push_back({nearPoint(field, hero_.targetPos, row_.range), strikeTime});
            field.say(Bolted{bolts_.back().at});
        }
        return beats_.left > 0 || !bolts_.empty();
    }
    void hash(StateHash& hash) const override {
        hash(hero_.number, beats_.left, beats_.time);
        for (const Bolt& bolt : bolts_) hash(bolt.at, bolt.in);
    }

private:
    SoldierBase& hero_;
    const HeroSkillRow& row_;
    Beats beats_;
    std::vector<Bolt> bolts_;
};

template <class Kind>
std::unique_ptr<BattleEffect> make(BattleField& field, SoldierBase& hero, const HeroSkillRow& row) {
    return std::make_unique<Kind>(field, hero, row);
}

}  // namespace

std::unique_ptr<BattleEffect> makeHeroSkill(BattleField& field, SoldierBase& hero, const HeroSkillRow& row) {
    switch (hero.sId % 10) {  // the tens are his colour
        case 2: return make<BattleCry>(field, hero, row);
        case 4: return make<Pulse>(field, hero, row);
        case 5: return make<RageAura>(field, hero, row);
        case 6: return make<HasteAura>(field, hero, row);
        case 7: return make<SelfHeal>(field, hero, row);
        case 8: return make<Storm>(field, hero, row);
        default: return nullptr;
    }
}
