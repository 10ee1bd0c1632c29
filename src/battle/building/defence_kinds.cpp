/*
 * Picks the class for a building by its type and defines how some of these classes fire and land
 * their shots. The field gets its buildings through buildCreateFun, which looks the type up in a
 * table of constructors. The overrides below replace single stages of the attack in Build_Class:
 * where a shot goes, how long it flies and whom it hurts.
 */
#include "battle/building/defence_kinds.h"

#include <algorithm>

#include "battle/battle_field.h"
#include "battle/building/garrison.h"
#include "battle/building/hero_hall.h"
#include "battle/building/mode_towers.h"
#include "battle/building/traps.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "player/building/building.h"

namespace {

// Gives each constructor the same plain function signature, so that pointers to them fit into one
// constant table.
template <class Kind>
std::unique_ptr<Build_Class> make(BattleField& field, const BuildRecord& record, const BuildRow& row) {
    return std::make_unique<Kind>(field, record, row);
}

struct BuildKind {
    int type;
    decltype(&make<Build_Class>) create;
};
constexpr BuildKind kinds[]{{TOWN_HALL, make<Garrison>},
                            {CLAN_CASTLE, make<Garrison>},
                            {HERO_HALL, make<HeroHall>},
                            {MORTAR, make<Build_Cancon2>},
                            {AIR_DEFENSE, make<Build_FKHJ>},
                            {MAGE_TOWER, make<Build_FST>},
                            {HIDDEN_TOWER, make<Build_DCT>},
                            {CROSSBOW_TOWER, make<Build_XLN>},
                            {FIRE_TOWER, make<Build_DYZT>},
                            {BOMB, make<Build_Bomb>},
                            {LARGE_BOMB, make<Build_Bomb>},
                            {AIR_BOMB, make<Build_Bomb_KZZD>},
                            {HOMING_AIR_MINE, make<Build_Bomb_SKDL>},
                            {FLING_TRAP, make<Build_Bomb_TH>}};

}  // namespace

std::unique_ptr<Build_Class> buildCreateFun(BattleField& field, const BuildRecord& record, const BuildRow& row) {
    const auto kind = std::ranges::find(kinds, record.bId, &BuildKind::type);
    // A type that isn't in the table becomes a plain Build_Class, whose attack depends on its
    // figures alone.
    return (kind == std::end(kinds) ? make<Build_Class> : kind->create)(field, record, row);
}

void Build_Cancon2::getAttackWeapon() {
    Build_Class::getAttackWeapon();
    // The goal becomes the spot on which the target stood at launch, without the height that
    // launch adds for aiming. The list may be empty, as the base fires nothing at a dead target.
    if (!attackDataList.empty()) attackDataList.back().pos = attackDataList.back().sPos;
}

void Build_Cancon2::attackEnd(const BuildShot& shot) {
    field.say(Landed{name(), shot.pos, shot.id});
    // Everyone in splash range whom this building can hit suffers, whether or not the original
    // target is still there. The damage is the building's current figure, not the one stored in
    // the shot.
    loseLifeByRange(shot.pos);
    if (targetSoldier && !targetSoldier->lives()) targetSoldier = nullptr;
}

void Build_FST::attackEnd(const BuildShot& shot) {
    field.say(Landed{name(), shot.pos, shot.id});
    const std::vector<SoldierBase*> near = field.soldierList;
    // The splash is centred on where the target stood at launch, so a unit that has run on may
    // escape it. Ground and air units are hurt alike, with the damage stored in the shot.
    for (SoldierBase* unit : near)
        if (!unit->isDying() && distance(shot.sPos, unit->getPosition()) <= attack.attackRange)
            unit->loseLife(shot.damage);
}

void Build_DCT::getAttackWeapon() {
    // Checked before launch, which needs a target, and so that back() below is sure to find the
    // new shot.
    if (!targetSoldier || !targetSoldier->lives()) return;
    launch(attack.ack);
    // The flight takes a fixed time, whatever the distance: launch's own value from distance and
    // speed is overwritten.
    attackDataList.back().left = attackDataList.back().flight = attack.effectTime;
}

void Build_DCT::attackEnd(const BuildShot& shot) {
    // The blow falls on the building's present target, not on the one stored in the shot. If there
    // is none, the shot ends without an event.
    if (!targetSoldier) return;
    field.say(Landed{name(), targetSoldier->getPosition(), shot.id});
    targetLoseLife(*targetSoldier, shot.damage);
    if (!targetSoldier->lives()) targetSoldier = nullptr;
}

void Build_DCT::targetLoseLife(SoldierBase& unit, double damage) {
    // An iron knight suffers double: a blow of 50 costs him 100.
    unit.loseLife(damage * (unit.sId == IRON_KNIGHT ? 2 : 1));
}
