/*
 * Runs a spell from its drop to its end as an effect whose tick returns false once it is over.
 * makeMagic picks the class by type; Magic_Class keeps the time and announces the phases, while
 * the subclasses say in release what a beat does. Drop and opening are timed by age_, and from
 * Acts on beats_ takes over. Lightning can outlast its beats, as bolts already queued still have
 * to strike in tickAftermath.
 */
#include "battle/magic_class.h"

#include <utility>

#include "battle/battle_field.h"
#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"
#include "common/constants_map.h"
#include "common/level_row.h"
#include "core/log.h"

namespace {

// Numbered on from firstSpell, so the order has to stay that of the types in the spell table.
enum MagicType { Lightning = firstSpell, Recovery, Accelerate, Jump, Frost };

// A spell acts on an area a little wider than its picture.
int reachOf(const SpellRow& row) { return row.area * 12 / 100; }

// Frost acts once, while the spell is still opening.
Beats beatsOf(const SpellRow& row) {
    // open_time serves as the time of the beat here, which is why openingOf gives 0 for Frost:
    // otherwise it would be waited for twice.
    if (row.type == Frost) return {row.open_time / 1000.0, 1};
    return {row.beat_time / 1000.0, row.beat_num};
}

double openingOf(const SpellRow& row) { return row.type == Frost ? 0 : row.open_time / 1000.0; }

// A buff outlasts the pause to the next beat.
constexpr double buffTime = 1;

class OwnMagic : public Magic_Class {  // helps the attacker's units in its area
public:
    using Magic_Class::Magic_Class;

protected:
    void release() override {
        for (SoldierBase* unit : std::vector(field.soldierList))
            if (validPosList.has(*unit)) help(*unit);
    }

private:
    void help(SoldierBase& unit) const {
        const double effect1 = magicData.effect1, effect2 = magicData.effect2;
        if (magicData.type == Recovery) unit.addLife(effect1);
        if (magicData.type == Accelerate) unit.addBuff({RageBuff, effect1, effect2, buffTime});
        if (magicData.type == Jump) unit.addBuff({.kind = JumpBuff, .left = buffTime});
    }
};

class FrozenMagic : public Magic_Class {
public:
    using Magic_Class::Magic_Class;

protected:
    void release() override { freezeAround(field, ATTACKERS, validPosList, magicData.effect1); }
};

class LightningMagic : public Magic_Class {
public:
    using Magic_Class::Magic_Class;

    bool tickAftermath(double dt) override {
        constexpr int reach = 2;
        for (Bolt& bolt : bolts_)
            if ((bolt.in -= dt) <= 0) strikeAround(field, ATTACKERS, CellSquare(bolt.at, reach), magicData.effect1);
        // Tests the same condition as the strike above, so a bolt strikes once and is gone.
        std::erase_if(bolts_, [](const Bolt& bolt) { return bolt.in <= 0; });
        return !bolts_.empty();
    }
    void hash(StateHash& hash) const override {
        Magic_Class::hash(hash);
        for (const Bolt& bolt : bolts_) hash(bolt.at, bolt.in);
    }

protected:
    void release() override {  // only the first bolt strikes where the player aimed
        // exchange hands back the old value and clears the flag, so the aimed branch is taken
        // once.
        const Offset at = std::exchange(isAimed_, false) ? centerPoint : nearPoint(field, centerPoint, magicData.area);
        bolts_.push_back({at, magicData.strike_time / 1000.0});
        field.say(Bolted{at, bolts_.back().in});
    }

private:
    bool isAimed_ = true;
    std::vector<Bolt> bolts_;
};

template <class Kind>
std::unique_ptr<BattleEffect> make(BattleField& field, const SpellRow& row, Offset centre) {
    return std::make_unique<Kind>(field, row, centre);
}

}  // namespace

Magic_Class::Magic_Class(BattleField& battle, const SpellRow& row, Offset centre)
    : BattleEffect(battle),
      magicData(row),
      centerPoint(centre),
      validPosList(centre, reachOf(row)),
      id_(battle.nextId()),
      level_(levelOfRow(row.id)),
      beats_(beatsOf(row)) {
    tell(SpellTurned::Drops);
}

void Magic_Class::tell(SpellTurned::Phase phase) {
    phase_ = phase;
    field.say(SpellTurned{phase, id_, magicData.type, level_, centerPoint, reachOf(magicData)});
}

bool Magic_Class::tick(double dt) {
    // Compares phases by their order: Drops and Opens have to stand before Acts in the enum, and
    // Beats after it, or the spell would fall back into its opening.
    if (phase_ < SpellTurned::Acts) {
        age_ += dt;
        if (phase_ == SpellTurned::Drops && age_ >= jq_magic_drop_time) tell(SpellTurned::Opens);
        // Both phases can be told in one step: Frost, with no opening, opens and acts together.
        // The beats begin with the next step either way.
        if (age_ >= jq_magic_drop_time + openingOf(magicData)) tell(SpellTurned::Acts);
        return true;
    }
    if (beats_.due(dt)) {
        tell(SpellTurned::Beats);
        release();
    }
    // tickAftermath stands first so that it isn't skipped while beats are left: bolts have to
    // count down in those steps too. A bolt queued by release just above already loses this step's
    // dt.
    if (tickAftermath(dt) || beats_.left > 0) return true;
    tell(SpellTurned::Ends);
    return false;
}

void Magic_Class::hash(StateHash& hash) const { hash(magicData.id, age_, beats_.left, beats_.time); }

std::unique_ptr<BattleEffect> makeMagic(BattleField& field, int type, int level, Offset centre) {
    const SpellRow* row = g_CSVHashConfig.spell.find(levelRow(type, level));
    // Callers must be ready for null: a type and level without a row make no spell.
    if (!row) {
        devLog("battle: no figures for spell {} of level {}", type, level);
        return nullptr;
    }
    if (type == Lightning) return make<LightningMagic>(field, *row, centre);
    if (type == Frost) return make<FrozenMagic>(field, *row, centre);
    // Takes any other type that has a row; one that help doesn't know would beat without effect.
    return make<OwnMagic>(field, *row, centre);
}
