/*
 * Carries a unit through a fight, from its table values to its death. tick() moves it, finishes a
 * strike under way, wears down its buffs and then counts towards the next attack. attackTick()
 * begins a strike with actTo(), and endStrike() completes it through actAniEnd(): fighters hit at
 * once, shooters add a shot to the field, and land() brings that to the same strike(). When a
 * target is dead or has moved off, resetPather() takes over. Subclasses change single stages of
 * this chain.
 */
#include "battle/unit/soldier_base.h"

#include <algorithm>
#include <array>

#include "battle/battle_field.h"
#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "common/constants_battle.h"

namespace {

constexpr double pauseOfBlows = 0.1;

// A reach of up to one village cell means the path cell next to it.
int reachInPathCells(int type, int tenthsOfCell) {
    // A village cell is two path cells wide, and parts are rounded up: 25 tenths give 59 / 10 = 5.
    // A full cell gives 2, which becomes 1 below.
    const int reach = (tenthsOfCell * 2 + 9) / 10;
    return type == WALL_BREAKER || reach == 2 ? 1 : reach;
}

// A shooter's damage comes with its shot; all other units deal their damage when their strike ends.
bool isShooter(int type) {
    constexpr std::array troops{ARCHER, BOMBER, MAGE, DRAGON, SWOOPER, SUMMONER, TOWER_HUNTER, HUNTER_CUB};
    const HeroKind hero = heroKindOf(type);
    return std::ranges::find(troops, type) != troops.end() || hero == HeroKind::Multishot ||
           hero == HeroKind::FrostShot || hero == HeroKind::Storm;
}

}  // namespace

SoldierBase::SoldierBase(BattleField& battle, int itsNumber, int type, int level, int camp, const SoldierRow& row)
    : BattleTarget(battle),
      number(itsNumber),
      sId(type),
      lev(level),
      campType(camp),
      configData(row),
      attackType(isShooter(type) ? Shoots : Strikes) {
    initData();
}

void SoldierBase::initData() {
    speed = configData.move_speed * jq_config_soldier_move_speed;
    actDistance = reachInPathCells(sId, configData.attack_range);
    // Life is filled up here, so addAttr() and becomeHero(), which both end in this method, belong
    // before the fight.
    curLife = allLife = finalLife = configData.hp;
    attackValue = configData.damage;
    attackSpeed = configData.attack_speed / 1000.0 + pauseOfBlows;
    weaponRange = configData.damage_range / 10.0;
    // A row without a shot speed gets the common one, which also keeps the division in shoot()
    // from a zero in the row.
    weaponSpeed = configData.ballistic ? configData.ballistic : jq_build_soldier_speed;
    soldierType = configData.type;
}

void SoldierBase::addAttr(const HeroCommandRow& command) {
    led = &command;
    // configData is the unit's own copy, so the bonus doesn't reach others of its type.
    configData.move_speed += command.move_speed;
    configData.damage += command.damage;
    configData.attack_speed += command.attack_speed;
    configData.hp += command.hp;
    configData.attack_range += command.attack_range;
    configData.damage_range += command.damage_range;
    initData();
}

void SoldierBase::becomeHero(const p_battle_hero& record) {
    heroId = record.hero_id;
    isHero = true;
    // These three values replace what is there, including a bonus that addAttr() added before; the
    // other bonuses stay.
    configData.hp = record.hp;
    configData.damage = record.attack;
    configData.move_speed = record.move_speed;
    initData();
}

void SoldierBase::boost(double damage, double move, double pause) {
    // The factors apply to the plain values, not to the present ones, so boosts don't add up and
    // boost(1, 1, 1) takes one back.
    attackValue = configData.damage * damage;
    speed = configData.move_speed * jq_config_soldier_move_speed * move;
    attackSpeed = (configData.attack_speed / 1000.0 + pauseOfBlows) * pause;
}

void SoldierBase::tick(double dt) {
    move(dt);
    // Comes before the check for frost, so a strike that has begun is completed even if the unit
    // is frozen meanwhile.
    endStrike(dt);
    if (buff_thing(dt)) return;
    const bool countsUnderFigure = flies() || hall;  // others count on the cell they walk to
    if (countsUnderFigure && state != Jumping && !isDying()) enterCell(pathCellAt(position));
    if (state == Attacking) attackTick(dt);
    // A unit that died while shooting stays in DeadShooting until a later step of its own ends
    // here.
    if (state == DeadShooting || (state == Idle && !lives())) state = Gone;
}

void SoldierBase::attackTick(double dt) {
    attackingTime += dt;
    if (attackingTime < attackSpeed) return;
    // The place to attack from was chosen for the target's old cell, so a unit that has changed
    // cells calls for a new way.
    if (targetSoldier && !targetBuild && targetSoldier->mapPos != attackTarget) return resetPather();
    const BattleTarget* target = getAttackTarget();
    if (!target || !target->lives()) return resetPather();
    attackingTime = 0;
    // A building is struck at the point already chosen on it, a unit where it stands now.
    actTo(targetBuild ? targetPos : target->getPosition());
}

BattleTarget* SoldierBase::getAttackTarget() const {
    if (targetBuild) return targetBuild;
    return targetSoldier;
}

void SoldierBase::startAttack() {
    constexpr double atOnce = 10;
    state = Attacking;
    stop();
    // Counts as 10 seconds already waited, so with a shorter pause the first strike begins at the
    // next attackTick().
    attackingTime = atOnce;
}

void SoldierBase::actTo(Offset point) {
    state = Attacking;
    targetPos = point;
    // At least one millisecond, because endStrike() takes zero to mean that no strike is under
    // way.
    strikeIn = std::max(configData.strike_time, 1) / 1000.0;
    field.say(Struck{name(), point, strikesCharged()});
}

void SoldierBase::endStrike(double dt) {
    if (strikeIn <= 0 || (strikeIn -= dt) > 0) return;
    strikeIn = 0;
    // A cast needs no target, so it is finished before the target is looked at.
    if (state == Casting) return actAniEnd();
    if (state != Attacking) return;
    const BattleTarget* target = getAttackTarget();
    if (!target) return;
    // The target may have died during the swing; the strike is then dropped and a new target
    // sought.
    if (!target->lives()) return resetPather();
    actAniEnd();
}

void SoldierBase::actAniEnd() {
    // An attack gets here only through endStrike(), which has made sure that there is a target.
    BattleTarget& target = *getAttackTarget();
    if (attackType == Shoots) return shoot(target, targetPos);
    strike(target, targetPos);
}

void SoldierBase::strike(BattleTarget& target, Offset aim) {
    if (weaponRange > 0)
        attackRangeFun(target, aim);
    else
        targetLoseLife(target);
    // For a shot, the shooter may have died before it landed; a dead one must not look for a new
    // target.
    if (lives() && !target.lives()) resetPather();
}

void SoldierBase::shoot(BattleTarget& target, Offset at) {
    // The flight time is distance by speed: 300 at a speed of 600 takes 0.5 seconds. The shot
    // keeps pointers to both sides, so neither may be destroyed while it flies.
    field.shots.push_back({field.nextId(), this, &target, position, at, 0, distance(position, at) / weaponSpeed});
    field.say(Fired{name(), target.name(), field.shots.back().id});
}

void SoldierBase::land(const SoldierShot& shot) {
    field.say(Landed{name(), shot.to, shot.id});
    strike(*shot.target, shot.to);
}

void SoldierBase::targetLoseLife(BattleTarget& target) { target.loseLife(attackValue); }

// The splash is around the target, or around the aim point if the target has died. Defenders don't hurt their own
// village.
void SoldierBase::attackRangeFun(BattleTarget& target, Offset aim) {
    // A fallen building still marks the centre, since it doesn't move; only for a fallen unit does
    // the aim point count.
    const bool isThere = target.lives() || target.name().kind == Fighter::Building;
    const Offset centre = isThere ? target.getPosition() : aim;
    const double radius = weaponRange * soldierRangeRate;
    // A copy, because units may die in the loop and the list could change under it.
    const std::vector<SoldierBase*> enemies = field.enemiesOf(campType);
    for (SoldierBase* enemy : enemies)
        if (distance(centre, enemy->getPosition()) <= radius) targetLoseLife(*enemy);
    if (!isAttacker()) return;
    for (const auto& [id, building] : field.buildItemList)
        if (distance(centre, building->getPosition()) <= radius) targetLoseLife(*building);
}

void SoldierBase::loseLife(double damage, bool fling) {
    // Keeps a second hit from running the steps of death again.
    if (!lives()) return;
    curLife -= damage;
    field.say(Hit{name(), damage});
    if (lives()) return;
    // Overkill is cut off, so life never stays negative, while the Hit above carries the full
    // damage.
    curLife = 0;
    field.changeViewSoldierData(mapPos, {}, campType, flies());
    stop();
    // Before Died is told, so that the end of an open skill comes first.
    endSkill();
    field.say(Died{name(), fling});
    // Read before the state is overwritten below. A shooter caught in its attack gets DeadShooting
    // even if it is flung.
    const bool shoots = attackType == Shoots && state == Attacking;
    state = shoots ? DeadShooting : fling ? Dying : Gone;
    if (fling) flingAway();
}

void SoldierBase::flingAway() {
    constexpr double flightTime = 2;
    constexpr int width = 500;
    // Lands up to 500 to the left or right at the same height, after two seconds.
    const double landing = position.x + field.getRandom(-width, width);
    movement = Movement{position, {landing, position.y}, 0, flightTime, Movement::Thrown};
}

void SoldierBase::addLife(double life) {
    if (!lives() || curLife >= allLife) return;
    const double before = curLife;
    curLife = std::min(allLife, curLife + life);
    // finalLife adds up what was truly gained, without the damage: at 90 of 100, a heal of 25 adds
    // 10, and Healed reports 10 too.
    finalLife += curLife - before;
    field.say(Healed{name(), curLife - before});
}

bool SoldierBase::hasBuff(int kind) const {
    return std::ranges::find(buffDataList, kind, &Buff::kind) != buffDataList.end();
}

void SoldierBase::addBuff(Buff buff) {
    if (buff.kind == FrozenBuff) field.say(Frozen{name(), buff.left});
    const auto known = std::ranges::find(buffDataList, buff.kind, &Buff::kind);
    if (known == buffDataList.end())
        buffDataList.push_back(buff);
    else if (buff.kind == JumpBuff && !flies()) {
        // A ground unit that can already jump only gets its time renewed; its way stays valid, so
        // no new search is made.
        known->left = buff.left;
        return;
    } else
        *known = buff;
    // A fresh jump buff can open a shorter way, so units that walk or hack at a wall look again.
    // Other attackers stay at their target.
    if (buff.kind == JumpBuff && ((state == Attacking && isAtWall()) || state == Moving)) resetPather();
}

bool SoldierBase::isAtWall() const { return targetBuild && targetBuild->buildId == WALL; }

// Returns true while the unit is frozen: it does nothing else in this step.
bool SoldierBase::buff_thing(double dt) {
    for (Buff& buff : buffDataList) {
        buff.left -= dt;
        const bool rages = buff.kind == RageBuff && buff.left > 0;
        if (buff.kind == RageBuff) {
            // Worked out anew from the plain damage in each step: 100 with 20 percent gives 120.
            // In the step where the time runs out the plain value returns. This replaces what
            // boost() has set.
            attackValue = configData.damage * (1 + (rages ? buff.damagePercent / 100 : 0));
            speed = configData.move_speed * jq_config_soldier_move_speed + (rages ? buff.speedAdded : 0);
        }
        if (buff.kind == JumpBuff && buff.left <= 0 && !isDying()) {
            // A unit in the middle of a jump must come down first, so only others are halted
            // before the new search.
            if (!isJumping()) stop();
            resetPather();
        }
    }
    // Expired buffs go only after the loop, so that their last step above could undo them and the
    // iteration stays valid.
    std::erase_if(buffDataList, [](const Buff& buff) { return buff.left <= 0; });
    return hasBuff(FrozenBuff);
}

void SoldierBase::hash(StateHash& hash) const {
    // A missing target is hashed as -1, so that it differs from a target numbered 0. The order of
    // the values matters, as each is mixed into the result of those before it.
    hash(number, state, position, curLife, finalLife, mapPos, attackTarget, attackPath.size(), attackingTime, strikeIn,
         speed, attackValue, targetSoldier ? targetSoldier->number : -1, targetBuild ? targetBuild->serverId : -1);
    if (movement) hash(movement->to, movement->time, movement->length);
    for (const Buff& buff : buffDataList) hash(buff.kind, buff.left);
}
