#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/game_types.h"
#include "ui/common/pieces/figure_bars.h"

struct LabMgr;

enum ENUM_SPELL_TYPE { LIGHTNING = firstSpell, RECOVERY, ACCELERATE, JUMP, FROZEN };

// What the army windows show of a troop or a spell alike, at the level that it has been researched to.
struct UnitFacts {
    int type = 0;
    int level = 0;  // 0: not activated yet
    std::string name, icon, portrait;
    Cost price;
};
std::optional<UnitFacts> unitFacts(const LabMgr& lab, int type);

// How a troop or a hero fights, in words; empty for a value that has none.
std::string preferenceName(int aiArea);
std::string damageKindName(int damageRange);
std::string targetName(int damageCount);

struct UnitProperty {
    std::string title, desc;
    bool operator==(const UnitProperty&) const = default;
};

// All that the information window tells of a troop, of the units that it summons, or of a spell.
struct UnitSheet {
    std::string title, portrait, desc;
    std::vector<FigureBar> bars;  // against the top level
    std::vector<UnitProperty> properties;
    bool summons = false;
};

struct SheetWanted {
    int type = 0;
    bool withNextLevel = false;
    bool summoned = false;  // the units that the troop summons, in its place
};
std::optional<UnitSheet> unitSheet(const LabMgr& lab, SheetWanted wanted);  // none: the tables lack a row
