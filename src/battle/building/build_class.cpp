/*
 * Runs a building through a fight, from looking for a target to its own fall. Each step counts
 * down the frost, moves the shots in flight, releases a prepared shot, searches every few steps
 * and then advances the attack clock. An attack passes from countTheTime to startAttack,
 * getAttackWeapon and launch, and ends in attackEnd once the shot lands. These are virtual, so a
 * kind of building can replace one stage and keep the others. Whatever the rest of the battle must
 * know goes to the field as events, reports and lists.
 */
#include "battle/building/build_class.h"

#include <algorithm>
#include <cmath>

#include "battle/battle_field.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"
#include "common/constants_battle.h"
#include "common/level_row.h"
#include "player/building/building.h"

namespace {

constexpr int stepsBetweenSearches = 5;

// Shots aim above the unit's position by a height that depends on its type, while ranges are
// measured to the position itself.
Offset aimPoint(const SoldierBase& unit) {
    return unit.getPosition() + Offset{0, double(jq_weapon_attck_soldier_y[unit.sId])};
}

int facingFor(int buildId, Offset direction) {
    switch (buildId) {
        case CANNON:
        case CROSSBOW_TOWER: return jq_get_type_by_angle3(direction);
        case MORTAR: return jq_get_type_by_angle2(direction);
        case ARROW_TOWER:
        case MAGE_TOWER: return facingOf8(direction);
        default: return 0;
    }
}

std::vector<MapPoint> blockedCells(MapPoint anchor, const BuildRow& row) {
    // Path cells are half as wide as map cells, hence the factor 2. With CoverRect 3 and FloorArea
    // 4 the margin is (6 - 4) / 2 = 1, so an anchor at x = 10 blocks path cells 19 down to 16 and
    // leaves a rim of one cell free on either side. Cells beyond the grid are dropped.
    const int margin = (2 * row.CoverRect - row.FloorArea) / 2;
    std::vector<MapPoint> cells;
    for (int i = 0; i < row.FloorArea; ++i)
        for (int j = 0; j < row.FloorArea; ++j) {
            const MapPoint cell{2 * anchor.x - margin - i, 2 * anchor.y - margin - j};
            if (onGrid(cell, fineGridWidth)) cells.push_back(cell);
        }
    return cells;
}

}  // namespace

// The table holds times in milliseconds and the splash range in tenths of a cell: 15 becomes 1.5 *
// 38 = 57 pixels. A row without a ballistic speed takes the common one, as launch divides by it.
AttackStats attackStatsOf(const SoldierRow& row) {
    return {.ack = double(row.damage),
            .attackSpeed = row.attack_speed / 1000.0,
            .strikeTime = row.strike_time / 1000.0,
            .effectTime = row.effect_time / 1000.0,
            .attackRange = row.damage_range / 10.0 * buildRangeRate,
            .moveSpeed = double(row.move_speed),
            .weaponSpeed = row.ballistic ? row.ballistic : jq_build_weapon_speed,
            .attackType = row.damage_count};
}

Build_Class::Build_Class(BattleField& battle, const BuildRecord& record, const BuildRow& row)
    : BattleTarget(battle),
      buildData(row),
      serverId(record.serverId),
      buildId(record.bId),
      lev(record.lev),
      anchor(getMapPointByNum(record.pos)),
      rangePosList(blockedCells(anchor, row)),
      bulletCount(record.bulletCount),
      lastResourse(lootOf(record)),
      leastRange(row.Range[0] * buildRangeRate),
      greatestRange(row.Range[1] * buildRangeRate),
      footOf_(footOf(anchor)),
      centre_(middleOf(anchor, row.CoverRect)),
      isBroke_(record.isBroke()) {
    curLife = allLife = row.HP;
    // Has to precede the next line: binding sets inVisibleValue, which decides whether the
    // building starts hidden.
    if (const int* band = BuildBandAttackData.find(buildId)) bindAttackData(*band);
    hidden = inVisibleValue > 0 && fights();
}

void Build_Class::bindAttackData(int band) {
    const SoldierRow* row = g_CSVHashConfig.soldier.find(levelRow(band, std::max(1, lev)));
    // Without a row the attack figures stay at 0 and so does inVisibleValue, so the building is
    // not hidden either.
    if (!row) return;
    attack = attackStatsOf(*row);
    inVisibleValue = buildData.isDisplay / 10.0 * buildRangeRate;
}

// A leading hero's row may raise several figures, but only the first of them counts.
void Build_Class::addBuildAttr(const HeroCommandRow& command) {
    // A damage bonus is lost on a building that has no attack, and the later figures of that row
    // are still skipped.
    const bool attacks = attack.attackType != 0;
    if (command.d_damage)
        attack.ack += attacks ? command.d_damage : 0;
    else if (command.d_attack_speed)
        attack.attackSpeed += command.d_attack_speed / 1000.0;
    else if (command.d_hp)
        curLife = allLife = allLife + command.d_hp;
    else if (command.d_attack_range)
        greatestRange += command.d_attack_range * buildRangeRate;
    else if (command.d_damage_range)
        attack.attackRange += command.d_damage_range / 10.0 * buildRangeRate;
}

bool Build_Class::fights() const { return isCategory(DEFENCE_CATEGORY) || isCategory(TRAP_CATEGORY); }

// Only traps and resource buildings stay out of the fight when they were broken beforehand. Others
// with that mark act as usual.
bool Build_Class::isSpent() const { return isBroke_ && (isCategory(TRAP_CATEGORY) || isCategory(RESOURCE_CATEGORY)); }

void Build_Class::freeze(double seconds) {
    if (!lives()) return;
    // A new frost replaces what is left of the old one and doesn't add to it. A hidden building
    // freezes without an event, which would give it away.
    frozenTime = seconds;
    if (!hidden) field.say(Frozen{name(), seconds});
}

void Build_Class::step(double dt) {
    frozenTime = std::max(0.0, frozenTime - dt);
    tick(dt);
}

void Build_Class::tick(double dt) {
    if (lev == 0 || isSpent()) return;
    // Shots already in the air fly on, but the search, the attack clock and a shot being prepared
    // all stand still until the frost is over.
    if (isFrozen()) return weaponMoved(dt);
    if (fights()) {
        weaponMoved(dt);
        // The countdown runs only while launchIn is above 0, so each prepared shot leaves once. A
        // building that has fallen meanwhile doesn't fire it, though its earlier shots still move.
        if (launchIn > 0 && (launchIn -= dt) <= 0 && battleState != Destroyed) getAttackWeapon();
        // The counter also runs during an attack. Once that ends, the next search usually need not
        // wait another five steps.
        if (++tickTimer >= stepsBetweenSearches && battleState == Searching) {
            tickTimer = 0;
            findTarget();
        }
    }
    if (battleState == Attacking) countTheTime(dt);
}

bool Build_Class::countDistance(double distance) const { return distance >= leastRange && distance <= greatestRange; }

bool Build_Class::hits(const SoldierBase& unit) const {
    return attack.attackType == 3 || attack.attackType == unit.soldierType;
}

// A defence takes the nearest unit in range, a trap the first one that comes close. A hidden building shows itself when
// a unit comes close or is taken.
void Build_Class::findTarget() {
    double nearest = HUGE_VAL;
    for (SoldierBase* unit : field.soldierList) {
        if (!hits(*unit) || unit->isDying() || unit->finalLife <= 0) continue;
        const double away = distance(centre_, unit->getPosition());
        // Showing itself clears hidden, so this happens for one unit at most. A trap keeps that
        // unit. A defence may still switch to the nearest one in range, because nearest is not
        // touched here.
        if (hidden && away <= inVisibleValue) {
            showBuildForInvisible();
            targetSoldier = unit;
            battleState = Attacking;
        }
        if (!isCategory(TRAP_CATEGORY) && countDistance(away) && unit->lives() && away < nearest) {
            nearest = away;
            targetSoldier = unit;
            battleState = Attacking;
        }
    }
    // Covers a unit that was in attack range but not close enough to uncover the building above.
    if (hidden && battleState == Attacking) showBuildForInvisible();
}

void Build_Class::showBuildForInvisible() {
    hidden = false;
    field.say(Revealed{name()});
    if (isCategory(TRAP_CATEGORY)) field.report(TrapSprung{serverId});
    if (buildId == HIDDEN_TOWER) field.buildShowList.push_back(this);
}

void Build_Class::countTheTime(double dt) {
    attackingTime += dt;
    // The clock starts at 0, so the first target is attacked only after a full interval.
    if (attackingTime < attack.attackSpeed) return;
    if (targetSoldier && targetSoldier->lives() && countDistance(distance(centre_, targetSoldier->getPosition()))) {
        startAttack();
        attackingTime = 0;
    } else {
        battleState = Searching;  // the time is kept: the next target is attacked as soon as it is found
    }
}

void Build_Class::startAttack() {
    const Offset aim = aimPoint(*targetSoldier);
    aniType = facingFor(buildId, aim - centre_);
    field.say(Struck{name(), aim});
    launchIn = attack.strikeTime;
    // The countdown in tick skips a value of 0, so an attack without preparation must fire here.
    if (launchIn <= 0) getAttackWeapon();
}

void Build_Class::getAttackWeapon() {
    // The target may have died while the shot was being prepared. Then the attack is lost.
    if (targetSoldier && targetSoldier->lives()) launch(attack.ack);
}

void Build_Class::launch(double damage) {
    // The muzzle depends on the facing, which startAttack has set before. The caller must have
    // made sure that there is a target.
    const Offset muzzle = footOf_ + WeaponOffset(buildId, aniType), aim = aimPoint(*targetSoldier);
    const double seconds = distance(muzzle, aim) / attack.weaponSpeed;
    attackDataList.push_back({.id = field.nextId(),
                              .target = targetSoldier,
                              .from = muzzle,
                              .pos = aim,
                              .at = muzzle,
                              .lastAt = muzzle,
                              .sPos = targetSoldier->getPosition(),
                              .damage = damage,
                              .left = seconds,
                              .flight = seconds});
    field.say(Fired{name(), targetSoldier->name(), attackDataList.back().id});
}

// Shots follow their target, or fly on to where it died. When one arrives at its target's place, the building's later
// shots don't move in this step.
void Build_Class::weaponMoved(double dt) {
    constexpr double touch = 2;
    const double step = attack.weaponSpeed * dt;
    // Done for all shots beforehand, since the loop below can return early and would leave old
    // places in the rest.
    for (BuildShot& shot : attackDataList) shot.lastAt = shot.at;
    for (std::size_t i = 0; i < attackDataList.size();) {
        BuildShot& shot = attackDataList[i];
        if (!shot.target->isDying()) shot.pos = aimPoint(*shot.target);
        const Offset way = shot.pos - shot.at;
        const double length = distance(shot.at, shot.pos);
        const bool arrives = step >= length, touches = std::abs(way.x) < touch && std::abs(way.y) < touch;
        if (!arrives && !touches) {
            // Moves by one step along the straight line. The length can't be 0 here, as such a
            // shot has already arrived.
            shot.at = shot.at + way * (step / length);
            ++i;
            continue;
        }
        // The copy outlives the erased entry. The shot is off the list before its effect runs, and
        // i stays, because the next shot has moved into its place.
        const BuildShot landed = shot;
        attackDataList.erase(attackDataList.begin() + static_cast<std::ptrdiff_t>(i));
        attackEnd(landed);
        if (arrives) return;
    }
}

// Moves shots that were aimed at a place and follow nobody.
void Build_Class::flyTimed(double dt) {
    std::vector<BuildShot> landed;
    for (BuildShot& shot : attackDataList)
        if ((shot.left -= dt) <= 0) landed.push_back(shot);
    // The landed shots are removed before any takes effect, so attackEnd finds only those still in
    // flight.
    std::erase_if(attackDataList, [](const BuildShot& shot) { return shot.left <= 0; });
    for (const BuildShot& shot : landed) attackEnd(shot);
}

void Build_Class::attackEnd(const BuildShot& shot) {
    field.say(Landed{name(), shot.pos, shot.id});
    targetLoseLife(*shot.target, shot.damage);
    // Dropping a dead target makes countTheTime go back to searching when the next attack is due.
    if (targetSoldier && !targetSoldier->lives()) targetSoldier = nullptr;
}

void Build_Class::targetLoseLife(SoldierBase& unit, double damage) { unit.loseLife(damage); }

void Build_Class::loseLifeByRange(Offset point) {
    // Works on a copy, so the loop stays valid even if a hit changes the field's list.
    const std::vector<SoldierBase*> near = field.soldierList;
    for (SoldierBase* unit : near)
        if (!unit->isDying() && hits(*unit) && distance(point, unit->getPosition()) <= attack.attackRange)
            targetLoseLife(*unit, attack.ack);
}

void Build_Class::loseLife(double damage) {
    // A fallen building takes no more hits, so it enters buildDeadList and reports its death only
    // once.
    if (!lives()) return;
    field.say(Hit{name(), damage});
    // Loot is taken before the life is lowered, as takeLoot is given the life from before the hit.
    if (const Loot taken = takeLoot(lastResourse, damage, curLife); taken.any()) field.buildLoseLife(*this, taken);
    curLife = std::max(0.0, curLife - damage);
    if (lives()) return;
    battleState = Destroyed;
    field.buildDeadList.push_back(this);
    field.say(Died{name()});
}

void Build_Class::hash(StateHash& hash) const {
    hash(serverId, curLife, battleState, hidden, aniType, bulletCount, attackingTime, frozenTime, launchIn, tickTimer,
         targetSoldier ? targetSoldier->number : -1);
    for (const BuildShot& shot : attackDataList) hash(shot.at, shot.left, shot.target->number);
}
