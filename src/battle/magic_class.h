#pragma once

#include <memory>

#include "battle/battle_effect.h"
#include "battle/battle_event.h"
#include "config/tables.h"

// A spell: it drops onto its place, opens, and acts on the cells around in beats.
class Magic_Class : public BattleEffect {
public:
    Magic_Class(BattleField& field, const SpellRow& row, Offset centre);
    bool tick(double dt) override;
    void hash(StateHash& hash) const override;

protected:
    virtual void release() = 0;
    virtual bool tickAftermath(double) { return false; }  // true while something it has released is under way

    const SpellRow& magicData;
    const Offset centerPoint;
    const CellSquare validPosList;

private:
    void tell(SpellTurned::Phase phase);

    const int id_, level_;
    SpellTurned::Phase phase_ = SpellTurned::Drops;
    double age_ = 0;  // seconds, until it acts
    Beats beats_;
};

// Null for a spell without figures.
std::unique_ptr<BattleEffect> makeMagic(BattleField& field, int type, int level, Offset centre);
