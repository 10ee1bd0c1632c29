/*
 * Builds the kind of defence that a table row asks for, and settles where the shots of mortar and
 * mage tower do their harm. The mortar fixes its point at launch and bursts there. The mage tower
 * measures the distances itself when its shot ends.
 */
#include "battle/defence_kinds.h"

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/soldier_base.h"

namespace {

template <class Kind>
std::unique_ptr<Build_Class> make(BattleField& field, const BuildRecord& record, const BuildRow& row) {
    return std::make_unique<Kind>(field, record, row);
}

}  // namespace

std::unique_ptr<Build_Class> buildCreateFun(BattleField& field, const BuildRecord& record, const BuildRow& row) {
    const auto create = [&] {
        // The kind is the row id without its last two digits: 1203 gives 12.
        switch (row.id / 100) {
            case MORTAR: return &make<Build_Cancon2>;
            case AIR_DEFENSE: return &make<Build_FKHJ>;
            case MAGE_TOWER: return &make<Build_FST>;
            default: return &make<Build_Class>;
        }
    }();
    return create(field, record, row);
}

void Build_Cancon2::getAttackWeapon() {
    Build_Class::getAttackWeapon();
    // The list can be empty if the base class launched nothing, and back() would then be
    // undefined.
    if (!attackDataList.empty()) attackDataList.back().pos = attackDataList.back().sPos;
}

void Build_Cancon2::attackEnd(const BuildShot& shot) {
    field.say(Landed{name(), shot.pos});
    loseLifeByRange(shot.pos);
    if (targetSoldier && !targetSoldier->lives()) targetSoldier = nullptr;
}

void Build_FST::attackEnd(const BuildShot& shot) {
    field.say(Landed{name(), shot.pos});
    // Walks over a copy, so that the loop stays valid should a hit change the field's list.
    const std::vector<SoldierBase*> near = field.soldierList;
    for (SoldierBase* unit : near)
        if (!unit->isDying() && distance(shot.sPos, unit->getPosition()) <= attack.attackRange)
            unit->loseLife(shot.damage);
}
