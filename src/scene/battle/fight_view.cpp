/*
 * Shows a running battle on a map: buildings, units, shots, spells, tombstones and the border
 * where nothing may be dropped. The constructor builds the village from the battle's field, then
 * show passes each event to the overload of on for its type, which starts the matching effect.
 * After the events of a step, stepped moves the shots on and discards units that are gone, and
 * draw places everything between two steps. Figures are looked up by kind and number, and an empty
 * answer means that the fighter is of the other kind or has no figure.
 */
#include "scene/battle/fight_view.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "battle/building/build_class.h"
#include "battle/ground.h"
#include "battle/unit/soldier_base.h"
#include "common/constants_map.h"
#include "engine/figure/figure.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "game.h"
#include "magic/life_bars.h"
#include "soldier/villagers.h"
#include "sound/sound_manager.h"
#include "ui/common/depths.h"

namespace {

constexpr Size freeScreen{1180, 560};  // between the panels
constexpr float aboveTheBar = 40;

// The box around all that can be attacked, with room to put troops down.
Rect boxOfVillage(const BattleField& field) {
    // The margin goes on every side. Centres from (100, 200) to (500, 400) give a box that starts
    // at (-90, 90) and measures 780 by 420.
    constexpr Vec2 margin{190, 110};
    const Vec2 middle = toVec(middleOf({gridWidth, gridWidth}, gridWidth));
    // Empty until the first building counts, which then sets both corners. A village without any
    // gets a box of the margin alone around the middle of the grid.
    std::optional<std::pair<Vec2, Vec2>> corners;
    for (const auto& [id, building] : field.buildItemList) {
        if (!building->isInTheWay()) continue;
        const Vec2 at = toVec(building->getBuildCenterPos());
        const auto [low, high] = corners.value_or(std::pair(at, at));
        corners = {{std::min(low.x, at.x), std::min(low.y, at.y)}, {std::max(high.x, at.x), std::max(high.y, at.y)}};
    }
    const auto [low, high] = corners.value_or(std::pair(middle, middle));
    return {low - margin, {high.x - low.x + 2 * margin.x, high.y - low.y + 2 * margin.y}};
}

// The map swells a little while it swings, so that its edges stay off the screen.
void shake(Node& map) {
    // A second blow during a shake is ignored, so shakes don't add up.
    if (map.running("shake")) return;
    const auto swing = [](Node& swung, float share) {
        // The strength rises from zero and falls back to it, so the map ends at scale 1 and
        // position zero. Both are set outright, so nothing else may use this node's scale or
        // position for a lasting purpose.
        const float strength = std::sin(share * std::numbers::pi_v<float>), growth = 0.008f * strength;
        const Vec2 aside{4 * strength * std::sin(share * 4 * std::numbers::pi_v<float>), 0};
        swung.setScale(1 + growth);
        // Moving back by half the growth keeps the middle of the screen in place: at the peak the
        // map is 0.8 percent larger, and 0.4 percent hangs over at each side.
        swung.setPosition(aside - Vec2{designSize.width, designSize.height} * (growth / 2));
    };
    map.run(follow(0.3f, swing), "shake");
}

std::string nameOfLand(int land) { return fmt::format("d00{}", land); }

// The first view shows the whole village, as large as the screen allows.
std::shared_ptr<MapView> makeMap(Host& host, const BattleField& field, int land) {
    const bool isExpedition = field.setup.battleType == BATTLE_TYPE::Expedition;
    const Rect village = boxOfVillage(field);
    MapPlan plan = mapPlanOf(isExpedition ? ENUM_SCENE_TYPE::Expedition : ENUM_SCENE_TYPE::Battle);
    plan.background = fmt::format("res/scene/main/{}.png", nameOfLand(land));
    // A small village isn't enlarged beyond scale 1, and a wide one isn't shrunk below the map's
    // least scale.
    plan.scale = std::clamp(scaleInto(village.size, freeScreen), static_cast<float>(jq_scene_min_scale), 1.0f);
    auto map = std::make_shared<MapView>(host, plan);
    // The distance is meant on the screen, so it is divided by the scale: at 0.5 the view aims 80
    // map units lower, which lifts the village by 40.
    map->lookAt(village.centre() - Vec2{0, aboveTheBar / plan.scale});
    return map;
}

}  // namespace

// The villagers know nothing of the traps, so that their ways betray none.
struct FightView::Residents {
    Residents(Game& game, MapArt& art, MapView& map, const BuildList& village)
        : owner(game.host.clock, *game.requests),
          ground(art, game.host.random, settle(village),
                 {map.buildLayer(), [&map](MapPoint cell) { return map.convertPointToTilePoint(cell); },
                  [&map](Vec2 point) { return map.pathCellOf(point); }}),
          villagers(ground, false) {}

    const Player& settle(const BuildList& village) {
        for (const auto& [id, record] : village)
            if (!isHidden(record.bId) && record.configData()) owner.buildModel.buildList[id] = record;
        return owner;
    }

    // The order of these members matters: the ground's initialiser fills the owner through settle,
    // and the villagers need the finished ground.
    Player owner;
    VillageGround ground;
    Villagers villagers;
};

// The parts are built in the order of their declaration in the class, and later ones hold on to
// earlier ones: the effects use the art and the map, and the shots use the effects and the field.
// Keep that order when adding members.
FightView::FightView(Game& game, Node& parent, const Battle& battle, int land)
    : battle_(battle),
      field_(battle.field()),
      map_(makeMap(game.host, field_, land)),
      art_{game.host.files, game.host.pictures, game.host.ui, game.host.figures},
      effects_(art_, map_->buildLayer(), *game.sounds),
      shots_(effects_, field_),
      spells_(effects_),
      border_(*map_, game.host.pictures),
      tombstones_(game.host, *map_) {
    const BattleSetup& setup = battle.setup();
    parent.addChild(map_, depths::map);
    effects_.shake = [this] { shake(*map_); };
    addBuildings(nameOfLand(land));
    tombstones_.displayAllTomb(setup.defender.tombstones);
    // A recording or an expedition has no villagers, so residents_ stays empty and must be tested
    // before use.
    if (!setup.isVedio && setup.battleType != BATTLE_TYPE::Expedition)
        residents_ = std::make_unique<Residents>(game, art_, *map_, setup.defender.buildings);
}

// The parent shares ownership of the map, so without this the map would stay in the scene after
// the view is gone.
FightView::~FightView() { map_->removeFromParent(); }

void FightView::addBuildings(const std::string& land) {
    // The wall map is filled before the loop, so each joint can take account of walls whose
    // figures don't exist yet.
    walls_.emplace(Build_Model{.buildList = battle_.setup().defender.buildings});
    for (const auto& [id, fighter] : field_.buildItemList) {
        buildings_.try_emplace(id, effects_, *fighter, land);
        joinWall(fighter->anchor);
    }
}

void FightView::joinWall(MapPoint cell) {
    // This may be called for any cell: where no wall stands, no building is found and nothing
    // happens.
    if (FightingBuilding* wall = building({Fighter::Building, walls_->at(cell)})) wall->setJoint(walls_->joint(cell));
}

FightingBuilding* FightView::building(Fighter who) {
    const auto known = who.kind == Fighter::Building ? buildings_.find(who.id) : buildings_.end();
    return known == buildings_.end() ? nullptr : &known->second;
}

FightingUnit* FightView::unit(Fighter who) {
    const auto known = who.kind == Fighter::Unit ? units_.find(who.id) : units_.end();
    return known == units_.end() ? nullptr : &known->second;
}

// The fighter must be a building of this fight, as the lookup isn't tested.
Vec2 FightView::onScreen(Fighter who) { return map_->buildLayer().toWorld(building(who)->middle()); }

void FightView::showBaseMap(Color tint) {
    const DropZone& zone = battle_.army().dropZone();
    border_.showBaseMap(baseBorder([&zone](MapPoint cell) { return zone.keepsAway(cell); }), tint);
    showsBorder_ = true;
}

// Time stands still for nodes that belong to no stage.
void FightView::holdStill(bool held) { map_->buildLayer().setStage(held ? nullptr : map_->stage()); }

void FightView::show(const BattleEvent& event) {
    std::visit([this](const auto& kind) { on(kind); }, event);
}

void FightView::stepped() {
    // After the end the shots are no longer followed, so those cleared by the Ended event don't
    // come back.
    if (battle_.battleState() != Battle::Over) shots_.follow();
    // Units go only here, after the events, so a dying one keeps its entry until its figure has
    // finished.
    std::erase_if(units_, [](const auto& each) { return each.second.isGone(); });
}

void FightView::draw(float between, double seconds) {
    // The bars are emptied before the figures are drawn, so nothing of the last frame is left in
    // them.
    effects_.bars.clear();
    for (auto& [id, shown] : buildings_) shown.draw(between, seconds);
    for (auto& [number, shown] : units_) shown.draw(between, seconds);
    shots_.draw(between);
    if (residents_) residents_->villagers.step(seconds);
}

void FightView::on(const Began&) {
    if (residents_) residents_->villagers.removeAllVillagers();
    if (!battle_.setup().isVedio) effects_.sounds.PlayEffect_Game(FightSound::Begin);
}

void FightView::on(const Performed& performed) {
    constexpr float drop = 50;
    const Deed& deed = performed.operation.deed;
    const auto* clan = std::get_if<PlaceClanTroops>(&deed);
    const bool lands = clan || std::holds_alternative<PlaceTroop>(deed) || std::holds_alternative<PlaceHero>(deed);
    // Spells and hero skills leave the border standing. The flag makes sure that it is removed
    // once, by the first landing after it was shown.
    if (lands && std::exchange(showsBorder_, false)) border_.removeAllBase();
    if (!clan) return;
    const Vec2 at = toVec(getPositionByXY(clan->cell));
    const auto flag = effects_.add(looks::clanFlag, at + Vec2{0, drop});
    // The depth comes from the place of landing, not from the raised start, so the flag is sorted
    // correctly while it falls.
    effects_.layer.addChild(flag, depthAt(at.y));
    flag->run(moveTo(0.5f, at).eased(Ease::BounceOut));
}

// The village's own heroes stand there from the start, so they don't arrive.
void FightView::on(const Placed& placed) {
    const SoldierBase& fighter = *field_.unit(placed.who.id);
    FightingUnit& shown = units_.try_emplace(placed.who.id, effects_, fighter).first->second;
    // Defenders who aren't heroes arrive like attackers do, since they enter during the fight.
    if (fighter.isAttacker() || !fighter.isHero) shown.arrive();
}

void FightView::on(const Struck& blow) {
    if (FightingUnit* striker = unit(blow.who)) striker->strike(blow);
    if (FightingBuilding* tower = building(blow.who)) tower->aim();
}

void FightView::on(const Fired& shot) {
    if (FightingBuilding* tower = building(shot.who)) tower->fire();
}

void FightView::on(const Landed& shot) {
    if (FightingBuilding* tower = building(shot.who))
        tower->shotLanded(toVec(shot.at));
    else
        showLanding(effects_, *field_.unit(shot.who.id), toVec(shot.at));
}

void FightView::on(const Hit& hit) {
    if (FightingUnit* victim = unit(hit.who)) victim->hit();
    if (FightingBuilding* victim = building(hit.who)) victim->hit();
}

void FightView::on(const Healed& healed) {
    if (FightingUnit* patient = unit(healed.who)) patient->healed();
}

void FightView::on(const Frozen& frozen) {
    if (FightingBuilding* victim = building(frozen.who)) victim->freeze();
}

void FightView::on(const Died& death) {
    if (FightingUnit* fallen = unit(death.who)) fallen->die(death.isFlung);
    FightingBuilding* fallen = building(death.who);
    if (!fallen) return;
    fallen->fall();
    const MapPoint cell = field_.buildItemList.at(death.who.id)->anchor;
    // Only a wall is entered under its own number at its cell, so other buildings stop here.
    if (walls_->at(cell) != death.who.id) return;
    // The cell must be emptied before the neighbours are joined again, or they would still reach
    // for the fallen wall. After a fall at (10, 7), the walls at (11, 7) and (10, 8) are renewed.
    walls_->put(cell, 0);
    joinWall({cell.x + 1, cell.y});
    joinWall({cell.x, cell.y + 1});
}

void FightView::on(const Buried& grave) {
    tombstones_.displayAllTomb({{grave.kind, grave.cell.x, grave.cell.y}});
    effects_.play(looks::dust, map_->middleOf(grave.cell));
}

void FightView::on(const Revealed& revealed) { building(revealed.who)->reveal(); }

void FightView::on(const Chosen& chosen) { building(chosen.who)->targeted(); }

void FightView::on(const SkillTurned& turn) {
    // A beat needs no figure and is shown from the field's unit, whereas the beginning and the end
    // are skipped if the hero's figure is gone.
    if (turn.phase == SkillTurned::Beats) return showSkillBeat(effects_, *field_.unit(turn.who.id), toVec(turn.at));
    FightingUnit* hero = unit(turn.who);
    if (hero && turn.phase == SkillTurned::Begins) hero->beginSkill();
    if (hero && turn.phase == SkillTurned::Ends) hero->endSkill();
}

void FightView::on(const Looted& loot) { building(loot.from)->looted(); }

void FightView::on(const Ended&) {
    // Shots and spells in progress are cut off, and the units stop, though draw still runs for
    // them.
    shots_.clear();
    spells_.clear();
    for (auto& [number, shown] : units_) shown.standStill();
}
