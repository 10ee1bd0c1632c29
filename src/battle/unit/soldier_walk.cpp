/*
 * Takes a unit from the choice of a target to the place it strikes from. start() searches and
 * stores the target and the path; startAttackMove() then sets off for the next cell, move() spends
 * the time, and arrived() picks the next stretch until the path is empty and startAttack() takes
 * over. resetPather() drops the target and asks the field for another search. goHome() uses the
 * same steps with isGohome set. For walkers and jumpers mapPos runs ahead of position, as a cell
 * is entered when the step towards it begins.
 */
#include <algorithm>

#include "battle/battle_field.h"
#include "battle/building/hero_hall.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"

// How a unit finds its target and gets there.

void SoldierBase::start() {
    if (mapPos == MapPoint{}) enterCell(pathCellAt(position));
    BattleMap& map = field.battlePatherData;
    if (attackTarget != MapPoint{}) map.addAttacker(fromZero(attackTarget), -1);
    Way way = findTarget();
    attackTarget = way.target;
    // A fruitless search leaves the walk home as it is: path, movement and flag are still
    // untouched here.
    if (isGohome && attackTarget == MapPoint{}) return;

    state = Idle;
    stop();
    // Calls off a blow under way, which was meant for the former target.
    strikeIn = 0;
    isGohome = false;
    targetSoldier = nullptr;
    attackPath = std::move(way.path);
    targetBuild = isAttacker() ? field.checkFirstTargetBuild(attackTarget) : nullptr;
    if (attackTarget == MapPoint{}) return;

    if (targetBuild) field.say(Chosen{targetBuild->name()});
    // Comes after the building has been announced, so Chosen names the building and not the wall
    // in front of it.
    if (!flies() && !jumpsWalls()) stopAtWall();
    if (targetBuild)
        map.addAttacker(fromZero(attackTarget), 1);
    else
        targetSoldier = enemyOn(attackTarget);
    if (flies()) return startFlyMove();
    startAttackMove();
}

int SoldierBase::targetCode() const {
    if (sId == TOWER_HUNTER) return buildTypeCode + AIR_DEFENSE;
    switch (configData.ai_area) {
        case 2: return categoryCode + RESOURCE_CATEGORY;
        case 3: return categoryCode + DEFENCE_CATEGORY;
        default: return 0;
    }
}

// Though const, it changes the field's cell map for the length of the search: enemies that a guard
// doesn't heed are taken off and then put back on the same cells. Both loops must run over the
// same list, with no way out between them.
SoldierBase::Way SoldierBase::findTarget() const {
    const TargetSearch search{.from = fromZero(mapPos),
                              .reach = actDistance,
                              .wallsBlock = !flies() && !jumpsWalls(),
                              .wallBreaker = configData.ai_area == 5,
                              .targetCode = targetCode(),
                              .hitsAir = configData.damage_count >= 2,
                              .flying = flies(),
                              .defender = !isAttacker()};
    std::vector<const SoldierBase*> overlooked;  // off the map while he looks
    for (const SoldierBase* enemy : field.enemiesOf(campType))
        if (enemy->lives() && !heeds(*enemy)) overlooked.push_back(enemy);
    for (const SoldierBase* enemy : overlooked)
        field.changeViewSoldierData(enemy->mapPos, {}, enemy->campType, enemy->flies());
    BattleMap& map = field.battlePatherData;
    map.floodFill(search);
    for (const SoldierBase* enemy : overlooked)
        field.changeViewSoldierData({}, enemy->mapPos, enemy->campType, enemy->flies());

    // The pather counts cells from 0 and the unit from 1, which leaves 0, 0 free to mean none.
    Way way{.target = fromOne(map.getAttackPoint())};
    for (const MapPoint cell : map.getPoints()) way.path.push_back(fromOne(cell));
    const bool isThere = pathCellAt(position) == mapPos;  // else it first goes where it counts, or it would cut corners
    // A unit that counts on cell 10, 10 but is still walking there from 9, 10 keeps 10, 10 as the
    // first cell of its path.
    if (!way.path.empty() && isThere) way.path.erase(way.path.begin());
    return way;
}

SoldierBase* SoldierBase::enemyOn(MapPoint cell) const {
    for (SoldierBase* enemy : field.enemiesOf(campType))
        if (enemy->mapPos == cell && enemy->lives() && canHit(*enemy) && heeds(*enemy)) return enemy;
    return nullptr;
}

bool SoldierBase::heeds(const SoldierBase& enemy) const { return !hall || hall->guards(enemy); }

// The first wall on the way becomes the target, from as far away as the unit reaches.
void SoldierBase::stopAtWall() {
    const auto wall = std::ranges::find_if(attackPath, [this](MapPoint cell) { return field.isWall(cell); });
    if (wall == attackPath.end()) return;
    field.battlePatherData.addAttacker(fromZero(attackTarget), -1);
    attackTarget = *wall;
    targetBuild = field.checkFirstTargetBuild(*wall);
    const auto toWall = wall - attackPath.begin() + 1;
    // With the wall as fifth cell of the path, a reach of 1 keeps four cells and a reach of 3
    // keeps two. A reach of 5 or more keeps none, and the unit strikes from where it is. The sum
    // is signed, so it can go below 0 before it is capped.
    attackPath.resize(static_cast<std::size_t>(std::max<std::ptrdiff_t>(0, toWall - actDistance)));
}

// A summoner finishes its cast first, and a jump ends behind the wall: they search then.
void SoldierBase::resetPather() {
    if (isDying() || state == Casting) return;
    targetBuild = nullptr;
    targetSoldier = nullptr;
    // With both targets cleared, arrived() finds none at the landing and calls this again.
    if (isJumping()) return;
    state = Idle;
    // The movement isn't stopped, so the unit goes on to the cell it has already entered.
    field.resetPatherByTick(*this);
}

void SoldierBase::startAttackMove() {
    if (targetSoldier && !keepsTargetSoldier()) return;
    if (!attackPath.empty()) return walkOn();
    targetPos = getPositionByXY(attackTarget);
    startAttack();
}

void SoldierBase::walkOn() {
    state = Moving;
    const MapPoint next = attackPath.front();
    // Checked before the cell is taken off the path, since jumpOver needs the wall at its front.
    // The path must not be empty here.
    if (jumpsWalls() && field.isWall(next)) return jumpOver();
    attackPath.erase(attackPath.begin());
    enterCell(next);
    moveTo(getPositionByXY(next));
}

// A target that has walked off or died means a new search; the unit goes on meanwhile. False: it stays where it is.
bool SoldierBase::keepsTargetSoldier() {
    if (targetSoldier->lives() && targetSoldier->mapPos == attackTarget) return true;
    // A target that has only changed its cell always means a new search. A defender rests when his
    // target is dead and he is a hero or no soldier is left alive.
    const bool rests = !targetSoldier->lives() && !isAttacker() && (isHero || !field.lifeSoldierCount());
    if (!rests) {
        resetPather();
        return true;
    }
    state = Idle;
    stop();
    targetSoldier = nullptr;
    attackPath.clear();
    return false;
}

void SoldierBase::startFlyMove() {
    if (attackPath.empty()) return startAttackMove();
    state = Moving;
    // Flies straight to the last cell. The path is emptied, so the arrival leads on to the attack.
    moveTo(getPositionByXY(attackPath.back()));
    attackPath.clear();
}

// A jump clears all walls that stand one behind the other.
void SoldierBase::jumpOver() {
    constexpr double hopTime = 0.5;
    auto landing =
        std::find_if(attackPath.begin() + 1, attackPath.end(), [this](MapPoint cell) { return !field.isWall(cell); });
    // A path that ends in walls has no free cell behind them, so the unit lands on its last cell.
    if (landing == attackPath.end()) --landing;
    enterCell(*landing);
    // For wall, wall, free, free this drops three cells and leaves one. The cell is entered first,
    // because erasing makes `landing` invalid.
    attackPath.erase(attackPath.begin(), landing + 1);
    state = Jumping;
    movement = Movement{position, getPositionByXY(mapPos), 0, hopTime, Movement::Hop};
}

void SoldierBase::enterCell(MapPoint cell) {
    if (cell == mapPos) return;
    field.changeViewSoldierData(mapPos, cell, campType, flies());
    mapPos = cell;
}

void SoldierBase::moveTo(Offset point) {
    targetPos = point;
    // A distance of 0 gives a length of 0, which move() treats as an arrival at once.
    movement = Movement{position, point, 0, distance(position, point) / speed, Movement::Walk};
}

// The part of a step that is left after an arrival is walked on the next stretch.
void SoldierBase::move(double dt) {
    lastPosition = position;
    while (movement && dt > 0) {
        Movement& way = *movement;
        const double rest = way.length - way.time;
        // With 0.1 s to spend and 0.04 s to go, the unit arrives and has 0.06 s for the next
        // stretch. The division below is sound, since a movement of length 0 has no rest and
        // doesn't get there.
        if (dt < rest) {
            way.time += dt;
            position = way.from + (way.to - way.from) * (way.time / way.length);
            return;
        }
        dt -= rest;
        position = way.to;
        // Read before stop(), which destroys the movement that `way` refers to.
        const bool thrown = way.kind == Movement::Thrown;
        stop();
        if (thrown)
            state = Gone;
        else
            arrived();
    }
}

void SoldierBase::arrived() {
    if (isGohome) return walkHome();
    if (state == Jumping && !getAttackTarget()) return resetPather();
    startAttackMove();
}

void SoldierBase::goHome(MapPoint home) {
    targetSoldier = nullptr;
    attackPath = field.wayBetween(mapPos, home);
    strikeIn = 0;
    // arrived() reads this to go on homewards; start() clears it as soon as a search finds a
    // target.
    isGohome = true;
    walkHome();
}

void SoldierBase::walkHome() {
    if (!attackPath.empty()) return walkOn();
    state = Idle;
    isGohome = false;
    stop();
}
