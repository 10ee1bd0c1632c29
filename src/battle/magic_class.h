#pragma once

#include <memory>

#include "battle/battle_effect.h"
#include "config/tables.h"

// A spell: it drops onto its place, opens, and acts on the cells around in beats.
class Magic_Class : public BattleEffect {
public:
    Magic_Class(BattleField& field, const SpellRow& row, Offset centre);
    bool tick(double dt) override;
    void hash(StateHash& hash) const override;

protected:
    virtual void release() = 0;

    const SpellRow& magicData;
    const Offset centerPoint;
    const CellSquare validPosList;

private:
    double opensIn_;
    Beats beats_;
};

// Null for a spell without figures.
std::unique_ptr<BattleEffect> makeMagic(BattleField& field, int type, int level, Offset centre);
