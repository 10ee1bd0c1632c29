#include "battle/unit/soldier_kinds.h"

#include <algorithm>
#include <cstdlib>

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

bool isBuildingOf(const BattleField& field, const BattleTarget& target, int category) {
    const Fighter who = target.name();
    return who.kind == Fighter::Building && field.buildItemList.at(who.id)->isCategory(category);
}

template <class Kind>
std::unique_ptr<SoldierBase> make(BattleField& field, int number, int type, int level, int camp,
                                  const SoldierRow& row) {
    return std::make_unique<Kind>(field, number, type, level, camp, row);
}

struct SoldierKind {
    int type;
    decltype(&make<SoldierBase>) create;
};
constexpr SoldierKind kinds[]{{3, make<Soldier3>},   {5, make<Soldier5>},    {6, make<Soldier6>},
                              {8, make<Soldier8>},   {50, make<Soldier27>},  {51, make<Soldier21>},
                              {53, make<Soldier23>}, {101, make<Soldier12>}, {105, make<Soldier16>}};

}  // namespace

std::unique_ptr<SoldierBase> soldierCreateFun(BattleField& field, int number, int type, int level, int camp) {
    const bool isHeroType = type >= 50 && type < 90;
    const SoldierRow* row = g_CSVHashConfig.soldier.find(isHeroType ? type * 1000 + 1 : levelRow(type, level));
    if (!row) {
        devLog("battle: no figures for unit {} of level {}", type, level);
        return nullptr;
    }
    const auto kind = std::ranges::find(kinds, isHeroType ? 50 + type % 10 : type, &SoldierKind::type);
    const auto plain = isHeroType ? make<BattleHero> : make<SoldierBase>;
    return (kind == std::end(kinds) ? plain : kind->create)(field, number, type, level, camp, *row);
}

void Soldier3::targetLoseLife(BattleTarget& target) {
    target.loseLife(attackValue * (isBuildingOf(field, target, RESOURCE_CATEGORY) ? 2 : 1));
}

void Soldier5::actTo(Offset point) {
    targetPos = point;
    field.say(Struck{name(), point});
    attackRangeFun(*getAttackTarget());
    loseLife(curLife, false);
}

void Soldier5::targetLoseLife(BattleTarget& target) {
    target.loseLife(attackValue * (isBuildingOf(field, target, WALL_CATEGORY) ? 40 : 1));
}

// What stands beside the target building is hit by its plot, not by its distance.
void Soldier5::attackRangeFun(BattleTarget& target) {
    const Offset centre = target.getPosition();
    const std::vector<SoldierBase*> enemies = field.enemiesOf(campType);
    for (SoldierBase* enemy : enemies)
        if (distance(centre, enemy->getPosition()) <= weaponRange * soldierRangeRate) targetLoseLife(*enemy);
    if (!isAttacker() || !targetBuild) return;

    const MapPoint middle = targetBuild->anchor;
    for (const auto& [id, building] : field.buildItemList) {
        const int side = building->buildData.CoverRect;
        const auto touches = [side](int anchor, int at) { return at + 1 > anchor - side && at - 1 <= anchor; };
        if (touches(building->anchor.x, middle.x) && touches(building->anchor.y, middle.y)) targetLoseLife(*building);
    }
}

Soldier12::Soldier12(BattleField& battle, int itsNumber, int type, int level, int camp, const SoldierRow& row)
    : SoldierBase(battle, itsNumber, type, level, camp, row) {
    constexpr double wholeBattle = 9999;
    buffDataList.push_back({.kind = JumpBuff, .left = wholeBattle});
}

void Soldier12::addBuff(Buff buff) {
    if (buff.kind != JumpBuff) SoldierBase::addBuff(buff);
}

void Soldier16::tick(double dt) {
    constexpr double skillInterval = 6;
    if (!isDying() && (skillTime_ += dt) >= skillInterval) {
        skillTime_ = 0;
        std::erase_if(summoned_, [](const SoldierBase* unit) { return !unit->lives(); });
        if (summoned_.size() < jq_skill_soldier_count) {
            SoldierBase::actTo(position);
            state = Casting;
            stop();
        }
    }
    SoldierBase::tick(dt);
}

void Soldier16::actAniEnd() {
    if (state != Casting) return SoldierBase::actAniEnd();
    constexpr int summonedType = 107;
    constexpr Offset beside{-20, 0};
    if (const SoldierBase* unit = field.addSoldier(position + beside, summonedType, campType, lev))
        summoned_.push_back(unit);
    resetPather();
}

void Soldier16::hash(StateHash& hash) const {
    SoldierBase::hash(hash);
    hash(skillTime_, summoned_.size());
}
