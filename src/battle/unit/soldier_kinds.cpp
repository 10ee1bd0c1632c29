/*
 * Picks the class that fights for a unit type and holds what these classes do differently from
 * SoldierBase. soldierCreateFun finds the row of figures and hands it to the constructor that
 * makerOf chooses; a type without a class of its own gets a plain SoldierBase. The kinds override
 * single steps of the base's cycle and leave the rest to it, so a change in the order of those
 * steps there reaches them too. Soldier16 also keeps a clock and a list of the units it has
 * called.
 */
#include "battle/unit/soldier_kinds.h"

#include <algorithm>

#include "battle/battle_field.h"
#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/healer.h"
#include "battle/unit/hero_kinds.h"
#include "common/constants_battle.h"
#include "common/level_row.h"
#include "core/log.h"

namespace {

// The kind is tested first, since a unit's number is no id in buildItemList.
bool isBuildingOf(const BattleField& field, const BattleTarget& target, int category) {
    const Fighter who = target.name();
    return who.kind == Fighter::Building && field.buildItemList.at(who.id)->isCategory(category);
}

// Gives the constructors one common signature, so that plain function pointers to them fit in the
// table and in makerOf.
template <class Kind>
std::unique_ptr<SoldierBase> make(BattleField& field, int number, int type, int level, int camp,
                                  const SoldierRow& row) {
    return std::make_unique<Kind>(field, number, type, level, camp, row);
}

struct SoldierKind {
    int type;
    decltype(&make<SoldierBase>) create;
};
constexpr SoldierKind kinds[]{{ROBBER, make<Soldier3>}, {WALL_BREAKER, make<Soldier5>}, {BOMBER, make<Soldier6>},
                              {HEALER, make<Soldier8>}, {WALL_JUMPER, make<Soldier12>}, {SUMMONER, make<Soldier16>}};

// Heroes are sorted out by their last digit before the table is searched: 61 gives Soldier21, 54
// falls through to BattleHero, and 105, a SUMMONER, is found in the table.
auto makerOf(int type) {
    switch (heroKindOf(type)) {
        case HeroKind::ChargedBlow: return make<Soldier27>;
        case HeroKind::Multishot: return make<Soldier21>;
        case HeroKind::FrostShot: return make<Soldier23>;
        default: break;
    }
    if (isHeroType(type)) return make<BattleHero>;
    const auto kind = std::ranges::find(kinds, type, &SoldierKind::type);
    return kind == std::end(kinds) ? make<SoldierBase> : kind->create;
}

// A hero has one row for all his levels.
constexpr int soldierRowOf(int type, int level) { return isHeroType(type) ? type * 1000 + 1 : levelRow(type, level); }

}  // namespace

std::unique_ptr<SoldierBase> soldierCreateFun(BattleField& field, int number, int type, int level, int camp) {
    const SoldierRow* row = g_CSVHashConfig.soldier.find(soldierRowOf(type, level));
    if (!row) {
        devLog("battle: no figures for unit {} of level {}", type, level);
        return nullptr;
    }
    return makerOf(type)(field, number, type, level, camp, *row);
}

void Soldier3::targetLoseLife(BattleTarget& target) {
    target.loseLife(attackValue * (isBuildingOf(field, target, RESOURCE_CATEGORY) ? 2 : 1));
}

// Its fuse burns while it stands at a wall. One whose wall falls to another's blast doesn't light it anew at the next:
// the whole crowd would wait there for one blast after the other.
void Soldier5::startAttack() {
    state = Attacking;
    stop();
}

// The blast comes before its own death, which takes all the life that is left, so it strikes once.
// A target must be set, as it is dereferenced unchecked.
void Soldier5::actTo(Offset point) {
    targetPos = point;
    field.say(Struck{name(), point});
    field.say(Landed{name(), position});
    attackRangeFun(*getAttackTarget(), point);
    loseLife(curLife, false);
}

void Soldier5::targetLoseLife(BattleTarget& target) {
    target.loseLife(attackValue * (isBuildingOf(field, target, WALL_CATEGORY) ? 40 : 1));
}

// Units are hit by their distance, buildings if they stand on the target's anchor cell or next to it.
void Soldier5::attackRangeFun(BattleTarget& target, Offset) {
    const Offset centre = target.getPosition();
    const std::vector<SoldierBase*> enemies = field.enemiesOf(campType);
    // Runs over a local copy of the list, which keeps its length while units lose life.
    for (SoldierBase* enemy : enemies)
        if (distance(centre, enemy->getPosition()) <= weaponRange * soldierRangeRate) targetLoseLife(*enemy);
    if (!isAttacker() || !targetBuild) return;

    const MapPoint middle = targetBuild->anchor;
    for (const auto& [id, building] : field.buildItemList) {
        const int side = building->buildData.CoverRect;
        // The anchor is the highest cell of a plot. With side 3 and anchor 10 the plot is 8 to 10,
        // and 7 to 11 touches it.
        const auto touches = [side](int anchor, int at) { return at + 1 > anchor - side && at - 1 <= anchor; };
        if (touches(building->anchor.x, middle.x) && touches(building->anchor.y, middle.y)) targetLoseLife(*building);
    }
}

void Soldier6::actAniEnd() {
    field.say(Landed{name(), position});
    strike(*getAttackTarget(), targetPos);
}

Soldier12::Soldier12(BattleField& battle, int itsNumber, int type, int level, int camp, const SoldierRow& row)
    : SoldierBase(battle, itsNumber, type, level, camp, row) {
    constexpr double wholeBattle = 9999;
    // Pushed straight into the list, because addBuff of this class turns jump buffs away.
    buffDataList.push_back({.kind = JumpBuff, .left = wholeBattle});
}

void Soldier12::addBuff(Buff buff) {
    if (buff.kind != JumpBuff) SoldierBase::addBuff(buff);
}

void Soldier16::tick(double dt) {
    constexpr double skillInterval = 6;
    // Time runs on during a jump, so a cast that falls due in the air starts on the first tick
    // after it.
    if (!isDying() && (skillTime_ += dt) >= skillInterval && !isJumping()) {
        skillTime_ = 0;
        // The fallen make room for new ones. The pointers are read here, so the field has to keep
        // fallen units in memory.
        std::erase_if(summoned_, [](const SoldierBase* unit) { return !unit->lives(); });
        if (summoned_.size() < jq_skill_soldier_count) {
            SoldierBase::actTo(position);
            // actAniEnd tells a summons from a blow by this state, and resetPather leaves the unit
            // alone while it lasts.
            state = Casting;
            stop();
        }
    }
    SoldierBase::tick(dt);
}

void Soldier16::actAniEnd() {
    if (state != Casting) return SoldierBase::actAniEnd();
    constexpr Offset beside{-20, 0};
    if (const SoldierBase* unit = field.addSoldier(position + beside, SUMMONED, campType, lev))
        summoned_.push_back(unit);
    // Must come before resetPather, which returns at once for a casting unit.
    state = Idle;
    resetPather();
}

void Soldier16::hash(StateHash& hash) const {
    SoldierBase::hash(hash);
    // Hashes the number of units called, not their pointers, which differ from run to run.
    hash(skillTime_, summoned_.size());
}
