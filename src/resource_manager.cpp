#include "resource_manager.h"

#include <algorithm>
#include <utility>

#include "build/build_movements.h"
#include "common/constants_files.h"
#include "common/level_row.h"
#include "config/tables.h"
#include "engine/figure/figure.h"
#include "hero/hero_store.h"
#include "host.h"
#include "messages/dungeon.h"
#include "player/battle_record.h"
#include "player/player.h"
#include "scene/map/map_view.h"

namespace {

constexpr const char* kAlwaysShown[] = {"army_31", "army_32"};  // builder and villager
constexpr const char* kBattleSheets[] = {"res/build/scene_animation/battle", "res/build/scene_animation/fights",
                                         "res/soldier/attack_end/army", "res/magic/spells", "res/magic/es_dp"};
constexpr int kFallBackVillage = 1;

std::string unitFile(const std::string& figure) { return jq_solder_animation_path + figure; }

}  // namespace

void ResourceManager::addFigure(Sheets& sheets, const std::string& file) {
    if (sheets.contains(file)) return;
    const auto loaded = host_.figures.preload(file + ".ExportJson");
    sheets[file].assign(loaded.begin(), loaded.end());
}

// Loads the building at its own level only: all levels of all buildings would fill the memory.
void ResourceManager::addBuilding(Sheets& sheets, int type, int level) {
    const std::string file = figureFileOf(type);
    const std::string movement = movementOf({.type = type, .level = level}).name;
    const std::string key = file + "/" + movement;
    if (file.empty() || movement.empty() || sheets.contains(key)) return;
    const auto figure = host_.figures.makeFrom(file);
    figure->play(movement);
    sheets[key] = {figure};
}

void ResourceManager::addUnit(Sheets& sheets, int type, int level) {
    const auto* look = g_CSVHashConfig.soldierAction.find(levelRow(type, std::max(level, 1)));
    if (look) addFigure(sheets, unitFile(look->ExportJson));
}

void ResourceManager::addHero(Sheets& sheets, int heroType) {
    const auto* look = g_CSVHashConfig.hero.find(heroType);
    if (look) addFigure(sheets, unitFile(look->ExportJson));
}

void ResourceManager::holdVillage(const Player& player) {
    Sheets shown;
    if (const auto land = host_.pictures.texture(MapPlan{}.background)) {
        land->decodeAhead();
        shown["land"] = {land};
    }
    for (const char* figure : kAlwaysShown) addFigure(shown, unitFile(figure));
    for (const auto& [index, building] : player.buildModel.buildList) addBuilding(shown, building.bId, building.lev);
    for (const auto& troop : player.armyCampMgr.troopList) addUnit(shown, troop.type, troop.level);
    for (const auto& [hall, hero] : player.defendHero)
        if (const auto* guard = GetHeroData(player, hero)) addHero(shown, guard->type_id);
    village_ = std::move(shown);
}

void ResourceManager::addBattleSheets() {
    for (const char* name : kBattleSheets) battle_["always"].push_back(host_.pictures.sheet(name, true));
}

void ResourceManager::addSide(const BattleRecord& side) {
    for (const auto* troops : {&side.troops, &side.clanTroops, &side.stationTroops})
        for (const auto& troop : *troops) addUnit(battle_, troop.type, troop.level);
    for (const auto& [id, hero] : side.heroes) addHero(battle_, hero.hero_typeid);
}

void ResourceManager::resStartBattle(const BattleRecord* attacker, const BattleRecord& defender) {
    // Held until the end: sheets that the last fight and this one share aren't decoded again.
    const Sheets before = std::exchange(battle_, {});
    addBattleSheets();
    for (const auto& [index, building] : defender.buildings) addBuilding(battle_, building.bId, building.lev);
    if (attacker) addSide(*attacker);
    addSide(defender);
}

void ResourceManager::resStartBattle(const s2c_dungeon_fight& expedition) {
    const Sheets before = std::exchange(battle_, {});
    addBattleSheets();
    const auto* stored = g_CSVHashConfig.jq_fb_map.find(expedition.dungeon_id);
    if (!stored) stored = g_CSVHashConfig.jq_fb_map.find(kFallBackVillage);
    if (stored)
        for (const auto& building : stored->buildInfo) addBuilding(battle_, building[0] / 100, building[0] % 100);
    for (const auto* troops : {&expedition.troop, &expedition.clan_troop})
        for (const auto& troop : *troops) addUnit(battle_, troop.type, troop.level);
    for (const auto& hero : expedition.hero_lst) addHero(battle_, hero.hero_typeid);
}

void ResourceManager::resEndBattle(const Player& player) {
    holdVillage(player);  // first: sheets that village and battle share aren't decoded again
    battle_.clear();
}

void ResourceManager::makeRoom(bool forBattle) {
    village_.clear();
    if (!forBattle) battle_.clear();
}
