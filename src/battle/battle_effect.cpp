/*
 * Finds who stands within a square of village cells and deals damage or frost to them. Units are
 * judged by the one cell under them, buildings by all the ground they cover.
 */
#include "battle/battle_effect.h"

#include <cmath>
#include <cstdlib>

#include "battle/battle_field.h"
#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "common/constants_map.h"

CellSquare::CellSquare(Offset point, int reach) : centre_(villageCellUnder(point)), reach_(reach) {}

bool CellSquare::has(const SoldierBase& unit) const {
    const MapPoint cell = villageCellUnder(unit.getPosition());
    // Reach 2 takes in distances 0 and 1, a square 3 cells wide.
    return std::abs(cell.x - centre_.x) < reach_ && std::abs(cell.y - centre_.y) < reach_;
}

bool CellSquare::touches(const Build_Class& building) const {
    const int side = building.buildData.CoverRect;
    const auto meets = [&](int anchor, int centre) {
        // A building covers `side` cells up to its anchor: side 3 at anchor 10 covers 8 to 10. A
        // square around 12 meets it with reach 3 (10 to 14), not with reach 2 (11 to 13).
        return anchor > centre - reach_ && anchor - side < centre + reach_ - 1;
    };
    return reach_ > 0 && meets(building.anchor.x, centre_.x) && meets(building.anchor.y, centre_.y);
}

Offset nearPoint(BattleField& field, Offset point, int tenthsOfCell) {
    const int width = tenthsOfCell * tilePngSize[0] / 20, bound = (width * 2 + 2) / 3;
    // Separate statements fix the order of the three draws; a replay has to repeat it.
    const int x = field.getRandom(1, bound), y = field.getRandom(1, bound), quarter = field.getRandom(1, 4);
    const int right = quarter == 1 || quarter == 3 ? x : -x, up = quarter == 1 || quarter == 4 ? y : -y;
    return point + Offset{double(right), double(up)};
}

void strikeAround(BattleField& field, int camp, const CellSquare& square, double damage, Walls walls) {
    for (const auto& [id, building] : field.buildItemList) {
        const bool isSpared = camp == DEFENDERS || (walls == Walls::Spared && building->isCategory(WALL_CATEGORY));
        if (!isSpared && square.touches(*building)) building->loseLife(damage);
    }
    // Works on a copy, in case a blow changes the list.
    for (SoldierBase* unit : std::vector(field.enemiesOf(camp)))
        if (square.has(*unit)) unit->loseLife(damage);
}

void freezeAround(BattleField& field, int camp, const CellSquare& square, double seconds) {
    for (const auto& [id, building] : field.buildItemList)
        if (camp == ATTACKERS && square.touches(*building)) building->freeze(seconds);
    for (SoldierBase* unit : field.enemiesOf(camp))
        if (!unit->isDying() && square.has(*unit)) unit->addBuff({.kind = FrozenBuff, .left = seconds});
}
