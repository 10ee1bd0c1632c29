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
constexpr int wallBreakerType = 5;

// Half a cell of reach covers no more than a whole one.
int reachInPathCells(int type, int tenthsOfCell) {
    const int reach = (tenthsOfCell * 2 + 9) / 10;
    return type == wallBreakerType || reach == 2 ? 1 : reach;
}

// The rest deal their blow when their strike ends. The healer's shot dies with it.
bool isShooter(int type) {
    constexpr std::array troops{2, 6, 7, 9, 100, 105, 106, 108};
    const int hero = type >= 50 && type < 90 ? type % 10 : 0;
    return std::ranges::find(troops, type) != troops.end() || hero == 1 || hero == 3;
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
    curLife = allLife = finalLife = configData.hp;
    attackValue = configData.damage;
    attackSpeed = configData.attack_speed / 1000.0 + pauseOfBlows;
    weaponRange = configData.damage_range / 10.0;
    weaponSpeed = configData.ballistic ? configData.ballistic : jq_build_soldier_speed;
    soldierType = configData.type;
}

void SoldierBase::addAttr(const HeroCommandRow& command) {
    configData.move_speed += command.move_speed;
    configData.damage += command.damage;
    configData.attack_speed += command.attack_speed;
    configData.hp += command.hp;
    configData.attack_range += command.attack_range;
    configData.damage_range += command.damage_range;
    initData();
}

void SoldierBase::becomeHero(double hp, int attack, int moveSpeed) {
    isHero = true;
    configData.hp = static_cast<int>(hp);
    configData.damage = attack;
    configData.move_speed = moveSpeed;
    initData();
}

void SoldierBase::boost(double damage, double move, double pause) {
    attackValue = configData.damage * damage;
    speed = configData.move_speed * jq_config_soldier_move_speed * move;
    attackSpeed = (configData.attack_speed / 1000.0 + pauseOfBlows) * pause;
}

void SoldierBase::tick(double dt) {
    move(dt);
    endStrike(dt);
    if (buff_thing(dt)) return;
    if (flies() && state != Jumping && !isDying()) enterCell(pathCellAt(position));
    if (state == Attacking) attackTick(dt);
    if (state == DeadShooting || (state == Idle && !lives())) state = Gone;
}

void SoldierBase::attackTick(double dt) {
    attackingTime += dt;
    if (attackingTime < attackSpeed) return;
    if (targetSoldier && !targetBuild && targetSoldier->mapPos != attackTarget) return resetPather();
    attackingTime = 0;
    const BattleTarget* target = getAttackTarget();
    if (!target || !target->lives()) return resetPather();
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
    attackingTime = sId == wallBreakerType ? 0 : atOnce;
}

void SoldierBase::actTo(Offset point) {
    state = Attacking;
    targetPos = point;
    strikeIn = std::max(configData.strike_time, 1) / 1000.0;
    field.say(Struck{name(), point});
}

void SoldierBase::endStrike(double dt) {
    if (strikeIn <= 0 || (strikeIn -= dt) > 0) return;
    strikeIn = 0;
    if (state == Casting) return actAniEnd();
    if (state != Attacking) return;
    const BattleTarget* target = getAttackTarget();
    if (!target) return;
    target->lives() ? actAniEnd() : resetPather();
}

void SoldierBase::actAniEnd() {
    BattleTarget& target = *getAttackTarget();
    attackType == Strikes ? strike(target) : shoot(target, targetPos);
}

void SoldierBase::strike(BattleTarget& target) {
    weaponRange > 0 ? attackRangeFun(target) : targetLoseLife(target);
    if (lives() && !target.lives()) resetPather();
}

void SoldierBase::shoot(BattleTarget& target, Offset at) {
    field.shots.push_back({this, &target, position, at, 0, distance(position, at) / weaponSpeed});
    field.say(Fired{name(), target.name()});
}

void SoldierBase::land(const SoldierShot& shot) {
    field.say(Landed{name(), shot.to});
    strike(*shot.target);
}

void SoldierBase::targetLoseLife(BattleTarget& target) { target.loseLife(attackValue); }

// Around the target, or where it was aimed at when that is gone. Defenders don't hurt their own village.
void SoldierBase::attackRangeFun(BattleTarget& target) {
    const bool isThere = target.lives() || target.name().kind == Fighter::Building;
    const Offset centre = isThere ? target.getPosition() : targetPos;
    const double radius = weaponRange * soldierRangeRate;
    const std::vector<SoldierBase*> enemies = field.enemiesOf(campType);
    for (SoldierBase* enemy : enemies)
        if (distance(centre, enemy->getPosition()) <= radius) targetLoseLife(*enemy);
    if (!isAttacker()) return;
    for (const auto& [id, building] : field.buildItemList)
        if (distance(centre, building->getPosition()) <= radius) targetLoseLife(*building);
}

void SoldierBase::loseLife(double damage, bool fling) {
    if (!lives()) return;
    curLife -= damage;
    field.say(Hit{name(), damage});
    if (lives()) return;
    curLife = 0;
    field.changeViewSoldierData(mapPos, {}, campType, flies());
    stop();
    field.say(Died{name()});
    const bool shoots = attackType == Shoots && state == Attacking;
    state = shoots ? DeadShooting : fling ? Dying : Gone;
    if (fling) flingAway();
}

void SoldierBase::flingAway() {
    constexpr double flightTime = 2;
    constexpr int width = 500;
    const double landing = field.getRandom(-width, width);
    movement = Movement{position, {landing, position.y}, 0, flightTime, Movement::Thrown};
}

void SoldierBase::addLife(double life) {
    if (lives()) curLife = std::min(allLife, curLife + life);
}

void SoldierBase::magicAddLife(double life) {
    if (!lives() || curLife >= allLife) return;
    curLife = std::min(allLife, curLife + life);
    finalLife += life;
}

bool SoldierBase::hasBuff(int kind) const {
    return std::ranges::find(buffDataList, kind, &Buff::kind) != buffDataList.end();
}

void SoldierBase::addBuff(Buff buff) {
    const auto known = std::ranges::find(buffDataList, buff.kind, &Buff::kind);
    if (known == buffDataList.end())
        buffDataList.push_back(buff);
    else if (buff.kind == JumpBuff && !flies()) {
        known->left = buff.left;
        return;
    } else
        *known = buff;
    if (buff.kind == JumpBuff && ((state == Attacking && isAtWall()) || state == Moving)) resetPather();
}

bool SoldierBase::isAtWall() const { return targetBuild && targetBuild->buildId == WALL; }

// True: it is frozen, the step is over for it.
bool SoldierBase::buff_thing(double dt) {
    for (Buff& buff : buffDataList) {
        buff.left -= dt;
        const bool rages = buff.kind == RageBuff && buff.left > 0;
        if (buff.kind == RageBuff) {
            attackValue = configData.damage * (1 + (rages ? buff.damagePercent / 100 : 0));
            speed = configData.move_speed * jq_config_soldier_move_speed + (rages ? buff.speedAdded : 0);
        }
        if (buff.kind == JumpBuff && buff.left <= 0 && !isDying()) {
            stop();
            resetPather();
        }
    }
    std::erase_if(buffDataList, [](const Buff& buff) { return buff.left <= 0; });
    return hasBuff(FrozenBuff);
}

void SoldierBase::hash(StateHash& hash) const {
    hash(number, state, position, curLife, finalLife, mapPos, attackTarget, attackPath.size(), attackingTime, strikeIn,
         speed, attackValue, targetSoldier ? targetSoldier->number : -1, targetBuild ? targetBuild->serverId : -1);
    if (movement) hash(movement->to, movement->time, movement->length);
    for (const Buff& buff : buffDataList) hash(buff.kind, buff.left);
}
