#pragma once

#include <map>
#include <memory>

#include "battle/battle_event.h"

class FightEffects;
class Figure;

// Spells from their drop to their last beat, and the bolts of storms.
class SpellViews {
public:
    explicit SpellViews(FightEffects& effects) : effects_(effects) {}

    void show(const SpellTurned& turn);
    void show(const Bolted& bolt);
    void clear();

private:
    void preAnimation(const SpellTurned& spell);
    void open(const SpellTurned& spell);
    void end(int spell);

    FightEffects& effects_;
    std::map<int, std::shared_ptr<Figure>> areas_;  // by the spell's id
};
