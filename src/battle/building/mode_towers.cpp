/*
 * Fires limited ammunition in one of two modes and books the damage of a shot against the target's
 * finalLife at launch, before it lands. The mode picks the row of figures in the constructor. The
 * fire tower runs its own tick: searching picks a target, attacking counts the time to the next
 * shot, and a refused shot leads back to searching. Its volley mode skips the search and keeps a
 * list of targets instead.
 */
#include "battle/building/mode_towers.h"

#include <algorithm>

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"
#include "common/constants_battle.h"
#include "common/level_row.h"
#include "player/building/building.h"

namespace {

struct Flames {
    int volley;
    std::array<int, 3> single;  // in its three stages
};
constexpr std::array<Flames, 3> flamesByLevel{{{19, {15, 64, 640}}, {24, {19, 80, 800}}, {27, {23, 90, 896}}}};
constexpr double secondStage = 2, thirdStage = 5;  // seconds

}  // namespace

ModeTower::ModeTower(BattleField& battle, const BuildRecord& record, const BuildRow& row)
    : Build_Class(battle, record, row), weaponType(record.weaponType()) {
    const int band = attackBand(buildId, weaponType);
    bindAttackData(band);
    if (const SoldierRow* figures = g_CSVHashConfig.soldier.find(levelRow(band, std::max(1, lev))))
        greatestRange = figures->attack_range / 10.0 * buildRangeRate;
}

void ModeTower::reportAtEnd() { field.report(BulletsLeft{serverId, bulletCount}); }

bool ModeTower::shootAtTarget(double damage) {
    constexpr int bulletsBetweenReports = 100;
    // finalLife is the life that remains after the shots under way: with 30 left, a shot of 19
    // leaves 11, the next leaves -8, and a third is refused although the unit still lives.
    if (bulletCount <= 0 || !targetSoldier || !targetSoldier->lives() || targetSoldier->finalLife <= 0) return false;
    launch(damage);
    targetSoldier->cutFinalLife(damage);
    // Reports at round hundreds: the shot that takes the count from 301 to 300 does, and so does
    // the last one, at 0.
    if (--bulletCount % bulletsBetweenReports == 0) field.report(BulletsLeft{serverId, bulletCount});
    return true;
}

void Build_DYZT::tick(double dt) {
    if (bulletCount <= 0 || isFrozen()) return weaponMoved(dt);
    if (!fights()) return;
    weaponMoved(dt);
    if (battleState == Destroyed) return;
    if (weaponType == 1) battleState = Attacking;
    if (battleState == Searching) findTarget();
    if (battleState != Attacking) return;
    countTheTime(dt);
    ackLevTime_ += dt;
}

bool Build_DYZT::mayAttack(const SoldierBase& unit) const {
    return !unit.isDying() && unit.lives() && hits(unit) &&
           countDistance(distance(getBuildCenterPos(), unit.getPosition()));
}

void Build_DYZT::findTarget() {
    // Takes the first fit unit in the list's order, not the nearest.
    const auto found =
        std::ranges::find_if(field.soldierList, [this](const SoldierBase* unit) { return mayAttack(*unit); });
    if (found == field.soldierList.end()) return;
    targetSoldier = *found;
    battleState = Attacking;
    ackLevTime_ = 0;
}

// The fire tower keeps a target that walks out of its range.
void Build_DYZT::countTheTime(double dt) {
    attackingTime += dt;
    if (attackingTime < attack.attackSpeed) return;
    attackingTime = 0;
    if (weaponType == 1)
        attackType_1();
    else if (!shootAtTarget(damage()))
        battleState = Searching;
}

void Build_DYZT::attackType_1() {
    constexpr std::size_t flames = 5;
    std::erase_if(targetList_, [](const SoldierBase* unit) { return !unit->lives(); });
    for (SoldierBase* unit : field.soldierList) {
        if (targetList_.size() >= flames) break;
        const bool known = std::ranges::find(targetList_, unit) != targetList_.end();
        // finalLife counts for joining only: a listed unit whose life is all spoken for keeps its
        // place until it dies, and shootAtTarget passes it over.
        if (!known && unit->finalLife > 0 && mayAttack(*unit)) targetList_.push_back(unit);
    }
    for (SoldierBase* unit : targetList_) {
        targetSoldier = unit;
        shootAtTarget(damage());
    }
}

// 1.9 seconds on a target give stage 1, exactly 2 give stage 2, and 5 or more give stage 3.
int Build_DYZT::ackLev() const { return ackLevTime_ < secondStage ? 1 : ackLevTime_ < thirdStage ? 2 : 3; }

double Build_DYZT::damage() const {
    const Flames& flames = flamesByLevel[static_cast<std::size_t>(std::clamp(lev, 1, 3) - 1)];
    if (weaponType == 1) return flames.volley;
    return flames.single[static_cast<std::size_t>(ackLev() - 1)];
}

void Build_DYZT::attackEnd(const BuildShot& shot) {
    Build_Class::attackEnd(shot);
    // When the hit has cleared the target, the tower searches at once instead of waiting for the
    // next shot to fail. findTarget then starts the flame again from stage 1.
    if (weaponType == 2 && !targetSoldier && battleState == Attacking) battleState = Searching;
}

void Build_DYZT::hash(StateHash& hash) const {
    Build_Class::hash(hash);
    hash(ackLevTime_, targetList_.size());
}
