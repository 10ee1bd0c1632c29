/*
 * Holds the ground of a fight and everything on it, and keeps several views of it in agreement:
 * the building on each fine cell, the pather's ground, and the map that counts units per cell.
 * Buildings are entered once, at construction, and their cells are written anew whenever one is
 * revealed or falls. Units are owned here for the whole fight, while the camp lists hold plain
 * pointers to those in play. Battle drives all this and empties the waiting lists and reports that
 * gather here.
 */
#include "battle/battle_field.h"

#include <algorithm>
#include <utility>

#include "battle/building/build_class.h"
#include "battle/building/hero_hall.h"
#include "battle/ground.h"
#include "battle/state_hash.h"
#include "battle/unit/soldier_base.h"
#include "core/log.h"
#include "core/random.h"

// The order matters: the heroes' attributes and the cell maps must be ready before the first
// building is added, and the buildings before the heroes look for their halls.
BattleField::BattleField(const BattleSetup& itsSetup)
    : setup(itsSetup),
      soldierAttrList_(soldierAttrListOf(itsSetup.attacker.heroes)),
      buildAttrList_(buildAttrListOf(itsSetup.defender.heroes)),
      tinyMapBuildList_(std::size_t{fineGridWidth} * fineGridWidth) {
    battlePatherData.init(fineGridWidth, fineGridWidth);
    for (const auto& [id, record] : setup.defender.buildings) addBuilding(record);
    stationHeroes();
}

BattleField::~BattleField() = default;

void BattleField::addBuilding(const BuildRecord& record) {
    // A building of unknown type or off the grid is logged and left out; the fight goes on without
    // it.
    const BuildRow* row = record.configData();
    if (!row || !onGrid(getMapPointByNum(record.pos)))
        return devLog("battle: no place for building {} of type {}", record.serverId, record.bId);
    auto building = buildCreateFun(*this, record, *row);
    if (const auto led = buildAttrList_.find(record.bId); led != buildAttrList_.end())
        building->addBuildAttr(*led->second);
    // These pointers stay good when the building moves into buildItemList, since only its
    // ownership moves.
    for (const MapPoint cell : building->rangePosList) tinyMapBuildList_[indexOf(cell, fineGridWidth)] = building.get();
    changeBattleMapData(*building);
    buildItemList[record.serverId] = std::move(building);
}

void BattleField::stationHeroes() {
    for (const auto& [id, hero] : setup.defender.heroes) {
        const auto home = buildItemList.find(hero.build_idx);
        auto* hall = home == buildItemList.end() ? nullptr : dynamic_cast<HeroHall*>(home->second.get());
        // A hero whose building is absent or no hall takes no part in the defence.
        if (!hall) continue;
        if (SoldierBase* unit = hall->station(hero)) defaneHeroList[id] = unit;
    }
    waitAddSoldier.clear();  // the defending heroes wait for nothing: their halls lead them
}

// Traps never stand in the way, and a hidden tower does only once it is seen.
void BattleField::changeBattleMapData(const Build_Class& building) {
    // Reads the building's present state, so this must be called after each change to it; until
    // then units plan their ways by the old ground.
    const bool stands = building.isInTheWay();
    const bool isWall = building.isCategory(WALL_CATEGORY);
    const auto ground = !stands ? Pather::Free : isWall ? Pather::Wall : Pather::Floor;
    const auto kind = !stands ? BattleMap::Free : isWall ? BattleMap::Wall : BattleMap::Building;
    // Only a standing wall has a weight; other ground gets 0.
    const int weight = stands && isWall ? jq_battle_block_value : 0;
    for (const MapPoint cell : building.rangePosList) {
        battlePatherData.setCellInfo(fromZero(cell), kind, building.buildId, building.buildData.Type, weight);
        pather_.setCell(fromZero(cell), ground);
    }
}

Build_Class* BattleField::checkFirstTargetBuild(MapPoint pathCell) const {
    if (!onGrid(pathCell, fineGridWidth)) return nullptr;
    Build_Class* building = tinyMapBuildList_[indexOf(pathCell, fineGridWidth)];
    // Fallen and hidden buildings keep their entries in the list, so this test is what makes their
    // cells count as empty.
    return building && building->isInTheWay() ? building : nullptr;
}

std::vector<MapPoint> BattleField::wayBetween(MapPoint from, MapPoint to) {
    std::vector<MapPoint> way;
    for (const MapPoint cell : pather_.getPoints(fromZero(from), fromZero(to))) way.push_back(fromOne(cell));
    // Leaves out the first cell of the pather's way. No way at all gives an empty list.
    if (!way.empty()) way.erase(way.begin());
    return way;
}

const std::vector<p_troop_info>& BattleField::garrisonOf(int buildType) const {
    // Lasts as long as the program because a reference to it is returned.
    static const std::vector<p_troop_info> nobody;
    // The clan castle has its troops in every type of fight, other buildings only in a conquest.
    if (buildType == CLAN_CASTLE) return setup.defender.clanTroops;
    return setup.battleType == BATTLE_TYPE::Conquest ? setup.defender.stationTroops : nobody;
}

bool BattleField::isWall(MapPoint pathCell) const {
    const Build_Class* building = checkFirstTargetBuild(pathCell);
    return building && building->isCategory(WALL_CATEGORY);
}

SoldierBase* BattleField::addSoldierByXY(MapPoint cell, int type, int camp, int level) {
    // A unit's number is its index in units_: the third one made gets 2, and unit(2) finds it. An
    // unknown type returns null and uses up no number.
    auto made = soldierCreateFun(*this, static_cast<int>(units_.size()), type, level, camp);
    if (!made) return nullptr;
    SoldierBase& unit = *units_.emplace_back(std::move(made));
    const auto led = soldierAttrList_.find(type);
    // Only attackers gain from the attacking heroes.
    if (camp == ATTACKERS && led != soldierAttrList_.end()) unit.addAttr(*led->second);
    unit.setSpritePos(getPositionByXY(cell));
    unit.mapPos = cell;
    changeViewSoldierData({}, cell, camp, unit.flies());
    (camp == ATTACKERS ? soldierList : campSoldierList).push_back(&unit);
    // It stands on the field at once, but starts only when Battle::startNew empties this list.
    waitAddSoldier.push_back(&unit);
    say(Placed{unit.name()});
    return &unit;
}

SoldierBase* BattleField::addSoldier(Offset point, int type, int camp, int level) {
    return addSoldierByXY(ownPlaces_.next(*this, pathCellAt(point)), type, camp, level);
}

SoldierBase* BattleField::unit(int number) const {
    // Finds fallen units as well: they leave the camp lists but not units_.
    return number >= 0 && number < static_cast<int>(units_.size()) ? units_[static_cast<std::size_t>(number)].get()
                                                                   : nullptr;
}

bool BattleField::lifeSoldierCount() const { return std::ranges::any_of(soldierList, &SoldierBase::lives); }

void BattleField::changeViewSoldierData(MapPoint from, MapPoint to, int camp, bool flying) {
    // An empty point means no cell: a new unit comes from nowhere and is only counted in, while a
    // move takes 1 from the old cell and adds 1 to the new.
    if (from != MapPoint{}) battlePatherData.addSoldier(fromZero(from), -1, camp == DEFENDERS, flying);
    if (to != MapPoint{}) battlePatherData.addSoldier(fromZero(to), 1, camp == DEFENDERS, flying);
}

void BattleField::resetPatherByTick(SoldierBase& unit) {
    // The flag keeps a unit from queueing twice; Battle::searchAgain clears it when the unit's
    // turn comes.
    if (std::exchange(unit.queued, true)) return;
    soldierPatherList.push_back(&unit);
}

// A draw depends on the seed and its running number, so one draw more or less shifts all later
// ones and a replay goes another way.
int BattleField::getRandom(int low, int high) { return drawOf(setup.seed, ++draws_, low, high); }

void BattleField::buildLoseLife(const Build_Class& building, const Loot& loot) {
    getResourseList += loot;
    say(Looted{building.name(), loot});
}

// A recording already holds the reports, and the server keeps no state of an expedition's village.
void BattleField::report(Deed deed) {
    if (!setup.isVedio && setup.battleType != BATTLE_TYPE::Expedition) reports.push_back(deed);
}

void BattleField::hash(StateHash& hash) const {
    hash(getResourseList.gold, getResourseList.water, getResourseList.oil, draws_, soldierPatherList.size(),
         waitAddSoldier.size());
    for (const auto& [id, building] : buildItemList) building->hash(hash);
    for (const auto* list : {&soldierList, &campSoldierList})
        for (const SoldierBase* unit : *list) unit->hash(hash);
    for (const auto& effect : effects) effect->hash(hash);
    // The shooter goes in by number, since its address differs from run to run.
    for (const SoldierShot& shot : shots) hash(shot.shooter->number, shot.to, shot.time);
}
