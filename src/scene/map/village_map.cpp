/*
 * Keeps the village's picture in step with its model: each shown record has a BuildView in
 * buildings_ and covers its cells in `standing`. Touches come from the view's fingers and go to
 * `selection`, whose state decides what is drawn and where. A chosen building hovers until
 * endChooseBuild puts it down and reports its new place through `moved`. A building that is not
 * bought yet has a view under newBuilding, but no record.
 */
#include "scene/map/village_map.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "common/constants_map.h"
#include "core/log.h"
#include "game.h"
#include "player/player.h"
#include "player/user_steps.h"
#include "scene/map/wall_rows.h"
#include "sound/sound_manager.h"
#include "ui/common/tips.h"

namespace {

constexpr float reach = 50;       // of a finger to a building that floats outside the grid
constexpr float plotMiddle = 14;  // radius of the middle of a plot

// Visitors see no hidden tower and no trap, not even the open ditch that attackers see.
bool isHiddenFromVisitors(const BuildRecord& record) {
    const BuildRow* row = record.configData();
    return isHidden(record.bId) || (row && row->Type == TRAP_CATEGORY);
}

// Whether attackers may not be dropped beside this building.
bool keepsTroopsAway(const BuildRecord& record) {
    const BuildRow* row = record.configData();
    return row && row->Type != DECORATION_CATEGORY && row->Type != OBSTACLE_CATEGORY && row->dispatch != 0;
}

// The player is captured by reference and must outlive the returned function, which the map keeps.
VillageMap::LookOf looksOf(const Player& player, bool own) {
    return [&player, own](const BuildRecord& record) { return lookOf(player, record, own); };
}

}  // namespace

// With Use::Looking buildings can be chosen but not dragged.
VillageMap::VillageMap(Game& game, const Build_Model& model, LookOf lookOf, const MapPlan& plan, Use use)
    : selection(standing, use != Use::Looking),
      game_(game),
      model_(model),
      lookOf_(std::move(lookOf)),
      use_(use),
      view_(std::make_shared<MapView>(game.host, plan)),
      art_{game.host.files, game.host.pictures, game.host.ui, game.host.figures},
      border_(*view_, game.host.pictures) {
    MapTouch& fingers = view_->fingers;
    fingers.pressed = [this](Vec2 place) { return press(place); };
    fingers.dragged = [this](Vec2 place) { drag(place); };
    fingers.released = [this] { release(); };
    fingers.mapMoved = [this] { selection.mapMoved(); };
    fingers.tapped = [this](Vec2 place) { tap(place); };
    initBuild();
    view_->every(1, [this] { markStale(); });  // times run down
    view_->eachFrame([this](double seconds) {
        // Marks gathered since the last frame lead to one refresh, however many there were.
        if (std::exchange(stale_, false)) refresh();
        const bool isPlacing = selection.state() == MapSelection::Placing || selection.dragging();
        // There are no people until settlePeople has run, which a map made from a bare model
        // doesn't do by itself.
        if (people_) people_->mainTick(seconds, !isPlacing);
    });
}

VillageMap::VillageMap(Game& game, const Player& player, ENUM_SCENE_TYPE scene, Use use)
    : VillageMap(game, player.buildModel, looksOf(player, use == Use::Home), mapPlanOf(scene), use) {
    // The people need the view and its layer, which the other constructor has made by now.
    settlePeople(player);
}

void VillageMap::settlePeople(const Player& player) {
    const VillageGround::Points points{view_->buildLayer(), [this](MapPoint cell) { return pointOfPathCell(cell); },
                                       [this](Vec2 point) { return view_->pathCellOf(point); }};
    people_ = std::make_unique<VillageLife>(art_, game_.host.random, player, points, use_ == Use::Home);
    people_->struck = [this] { game_.sounds->PlayEffect_Game(EnumSoundArmyState::attack, builderType); };
    people_->playGuaAni = [this](int building, int facing) {
        // The weapon may have been removed since, or never shown, so it is looked up at each call.
        if (BuildView* weapon = find(building)) weapon->playGuaAni(facing);
    };
    people_->noBuilder() = [this](int) { game_.steps->pushUserStep(EnumUserStep::Operation, "多建了个建筑,工人不足"); };
}

// A path cell off the grid is reported, and still gets a point: that of the nearest cell on it.
Vec2 VillageMap::pointOfPathCell(MapPoint cell) {
    if (!onGrid(cell, fineGridWidth))
        game_.steps->pushUserStep(EnumUserStep::Error, fmt::format("mainviewbase={}={}", cell.x, cell.y));
    return view_->convertPointToTilePoint(cell);
}

void VillageMap::refresh() {
    // Only views that exist are updated; records without one, such as traps that are hidden from
    // visitors, are passed over.
    for (const auto& [id, record] : model_.buildList)
        if (BuildView* building = find(id)) building->show(lookOf_(record));
}

int VillageMap::typeOf(std::int64_t building) const {
    const BuildRecord* record = model_.find(static_cast<int>(building));
    return record ? record->bId : 0;
}

BuildView* VillageMap::find(std::int64_t building) {
    const auto known = buildings_.find(building);
    return known == buildings_.end() ? nullptr : known->second.get();
}

std::optional<Vec2> VillageMap::middleOf(std::int64_t building) {
    // What is held must be looked for first, as its record still tells the place it was taken
    // from.
    const auto& held = selection.held();
    const auto hovers = std::ranges::find(held, building, &HeldBuilding::building);
    if (hovers != held.end()) return view_->middleOf(hovers->cell, hovers->side);
    const BuildRecord* record = model_.find(static_cast<int>(building));
    if (!record) return std::nullopt;
    const Footprint place = placeOf(*record);
    return view_->middleOf(place.anchor, place.side);
}

// Makes all views anew from the model. What was selected is let go without being put down, since
// its view is about to go, and is chosen again at the end if its record still exists. The view of
// a new building stays, because no record could bring it back.
void VillageMap::initBuild() {
    const std::int64_t selected = selection.chosen();
    if (selected != MapOccupancy::none) selection.forget();
    std::erase_if(buildings_, [](const auto& entry) { return entry.first != newBuilding; });
    standing.clear();
    for (const auto& [id, record] : model_.buildList) addBuild(record);
    resetBlock();
    if (selected != MapOccupancy::none) chooseBuildMethod(selected);
}

void VillageMap::addBuild(const BuildRecord& record) {
    // Without a row nothing is shown and no cell is covered.
    if (!record.configData())
        return devLog("building {} has no row: type {}, level {}", record.serverId, record.bId, record.lev);
    if (use_ == Use::Looking && isHiddenFromVisitors(record)) return;
    if (const MapPoint cell = getMapPointByNum(record.pos); !onGrid(cell))
        devLog("建筑坐标错误 x,y {} {} {}", cell.x, cell.y, record.pos);
    auto& building = buildings_[record.serverId] =
        std::make_unique<BuildView>(art_, view_->buildLayer(), lookOf_(record));
    // The callback keeps the index rather than the record, so it doesn't depend on where the
    // record lies.
    building->gather = [this, id = record.serverId] { buildGather(id); };
    const Footprint place = placeOf(record);
    building->setPosition(view_->footOf(place.anchor));
    building->resetZorder();
    standing.cover(place, record.serverId);
}

void VillageMap::vacate(std::int64_t building) {
    if (selection.chosen() == building) {
        // forget() rather than drop(): a building that goes away must not cover its cells again.
        selection.forget();
        if (endchoosedBuildCallBack) endchoosedBuildCallBack();
    }
    standing.remove(building);
}

void VillageMap::removeBuild(std::int64_t building) {
    vacate(building);
    buildings_.erase(building);
}

// The cells are free at once, while the view stays until its last animation has ended. Only then
// does removeBuild erase it, so the pointer stays good across vacate().
void VillageMap::clearAway(const BuildingGone& gone) {
    BuildView* building = find(gone.serverId);
    if (!building) return;
    const BuildRow* row = buildRowOf(building->look());
    if (gone.gems > 0 && row) game_.tips->showTips(fmt::format("从{}中获得了{}宝石", row->Name, gone.gems));
    vacate(gone.serverId);
    building->removeBuildEndAni(gone.gems, [this, id = gone.serverId] { removeBuild(id); });
}

BuildView& VillageMap::makeNew(int buildingType) {
    const BuildLook look{.type = buildingType};
    // A new building that was there before is replaced. This one covers no cells and has no goods
    // to gather.
    return *(buildings_[newBuilding] = std::make_unique<BuildView>(art_, view_->buildLayer(), look));
}

// A wall that hovers joins its neighbours already.
void VillageMap::resetBlock() {
    // A single chosen wall is given to WallMap by its index and then put at the cell where it
    // hovers, if it can stand there. For a row, or when nothing is chosen, the index is 0.
    const int chosen = selection.isRow() ? 0 : static_cast<int>(std::max<std::int64_t>(0, selection.chosen()));
    WallMap walls(model_, chosen);
    if (typeOf(chosen) == WALL && selection.canStand()) walls.put(selection.held().front().cell, chosen);
    // Every cell is visited, because a wall that moves changes the joints of its neighbours at
    // both its old and its new place.
    for (int y = 1; y <= gridWidth; ++y)
        for (int x = 1; x <= gridWidth; ++x)
            if (const int id = walls.at({x, y}))
                if (BuildView* wall = find(id)) wall->setJoint(walls.joint({x, y}));
}

void VillageMap::chooseBuildMethod(std::int64_t building) {
    if (selection.state() == MapSelection::Placing) return;  // the new building must be placed or given up first
    // What was chosen before comes down first, so an index without a record or view just ends the
    // selection. The record is read only afterwards, as a `moved` listener may have changed it.
    endChooseBuild();
    const BuildRecord* record = model_.find(static_cast<int>(building));
    if (!record || !find(building)) return;
    selection.choose(building, placeOf(*record), isObstacle(*record));
    find(building)->setSelected(true);
    // A chosen building is drawn in front of the others, whatever its place.
    find(building)->setDepth(jq_config_max_zorder);
    if (choosedBuildCallBack) choosedBuildCallBack();
}

// Something must be held when this is called, since the first entry is read before the state is
// checked. The entry is copied, because putting the wall down changes the list it came from.
void VillageMap::chooseAllLineBuild() {
    // A wall that was dragged comes down first: the row is the one at its new cell.
    if (const HeldBuilding wall = selection.held().front(); wall.cell != wall.home || wall.rest != wall.home)
        chooseBuildMethod(wall.building);
    // Choosing the wall again can fail, and then nothing is selected.
    if (selection.state() != MapSelection::Selected) return;
    const HeldBuilding chosen = selection.held().front();
    const WallMap walls(model_, static_cast<int>(chosen.building));
    const WallRow row = getInlineWall(walls, chosen.cell);
    std::vector<HeldBuilding> others;
    for (const auto* side : {&row.before, &row.after})
        for (const int wall : *side) {
            const MapPoint cell = getMapPointByNum(model_.find(wall)->pos);
            // Home, hovering place and resting place are the same, so the row begins as one that
            // has not moved.
            others.push_back({wall, 1, cell, cell, cell});
        }
    selection.chooseRow(others);
    for (const auto& held : selection.held()) {
        find(held.building)->setSelected(true, false);
        // Walls in a held row are drawn without joints until resetBlock runs after they come down.
        find(held.building)->setJoint(0);
    }
    if (choosedBuildCallBack) choosedBuildCallBack();
}

void VillageMap::rotateAllWall() {
    selection.rotateAllWall();
    showHeld();
}

void VillageMap::endChooseBuild() {
    // A new building that is being placed is left alone; only a selected one comes down here.
    if (selection.state() != MapSelection::Selected) return;
    const auto [buildings, wasMoved] = selection.drop();
    if (use_ != Use::Editing)
        game_.sounds->PlayEffect_Game(EnumSoundBuildState::drop, typeOf(buildings.front().building));
    std::vector<p_building_pos> places;
    for (const auto& held : buildings) {
        // Views are put at their resting places before any listener is called.
        putDown(held);
        places.push_back({static_cast<int>(held.building), held.rest.x, held.rest.y});
    }
    if (endchoosedBuildCallBack) endchoosedBuildCallBack();
    // This comes before resetBlock, which reads the walls' cells from the model: a listener that
    // writes the new places there gets joints that match them.
    if (wasMoved && moved) moved(places);
    resetBlock();
}

void VillageMap::putDown(const HeldBuilding& held) {
    BuildView* building = find(held.building);
    if (!building) return;
    building->setSelected(false);
    building->showBuildBed(BuildView::Normal);
    // The resting place may differ from the cell under the finger: a building let go where it
    // can't stand jumps to it.
    building->setPosition(view_->footOf(held.rest));
    building->resetZorder();
}

void VillageMap::showHeld() {
    const auto& all = selection.held();
    // One answer for all: a single wall without room marks the whole row as taken.
    const bool fits = selection.canStand();
    for (const auto& held : all) {
        BuildView* building = find(held.building);
        if (!building) continue;
        const Vec2 foot = view_->footOf(held.cell);
        const Vec2 first = view_->footOf(all.front().cell);
        // Outside the grid the first building follows the finger exactly and the others keep their
        // distance from it. With the finger at (300, 200) and feet at (100, 100) and (140, 120),
        // the second stands at (340, 220).
        building->setPosition(selection.outside() ? finger_ + foot - first : foot);
        // Walls of a row must cover one another in the right order, so they get the depth of their
        // place; a single building lies on top.
        building->setDepth(selection.isRow() ? depthAt(building->position().y) : jq_config_max_zorder);
        building->showBuildBed(fits ? BuildView::Free : BuildView::Taken);
        building->changeNewBuildBtnState(fits);
    }
}

bool VillageMap::isFloatingAt(Vec2 place) {
    return selection.outside() && std::ranges::any_of(selection.held(), [&](const HeldBuilding& held) {
               const BuildView* building = find(held.building);
               // A building without a view counts as about 71 away, which is beyond reach.
               const Vec2 away =
                   building ? view_->buildLayer().toWorld(building->position()) - place : Vec2{reach, reach};
               return std::hypot(away.x, away.y) < reach;
           });
}

// A finger on a roof means that house, not the ground behind it. The middle of a plot always means its own building,
// so that none can be out of reach behind a tall one.
MapPoint VillageMap::cellMeantAt(Vec2 place) {
    const Vec2 point = view_->buildLayer().toOwn(place);
    const BuildView* front = nullptr;
    for (const auto& [id, building] : buildings_) {
        const Vec2 fromFoot = point - building->position();
        // The middle of the plot lies half its height above the foot: for side 3, one and a half
        // tiles.
        const float middle = tilePngSize[1] * sideOf(building->look()) / 2.0f;
        if (std::hypot(fromFoot.x, fromFoot.y - middle) < plotMiddle) return view_->getMapPosByPoint(place);
        // Of several roofs over the point, the one with the lowest foot is in front and wins.
        if (risesOver(building->look(), fromFoot) && (!front || building->position().y < front->position().y))
            front = building.get();
    }
    if (!front) return view_->getMapPosByPoint(place);
    // Half a tile above the foot is the middle of the anchor cell, so the answer is a cell of that
    // building, not the one under the finger.
    return view_->getMapPosByPoint(view_->buildLayer().toWorld(front->position() + Vec2{0, tilePngSize[1] / 2.0f}));
}

// True means that the finger holds what is selected and the map stays still; false leaves the
// touch to become a tap or to move the map.
bool VillageMap::press(Vec2 place) {
    const bool holds = selection.state() != MapSelection::Idle;  // what is held lies in front of every roof
    const MapPoint cell = holds ? view_->getMapPosByPoint(place) : cellMeantAt(place);
    if (pressedFirst && pressedFirst(cell)) {
        selection.mapMoved();  // the tap means no building
        return false;
    }
    if (!selection.press(cell, isFloatingAt(place))) return false;
    showWordsOfHeld(false);
    // A wall in the hand stands alone until release() works out its joints at the new place.
    if (typeOf(selection.chosen()) == WALL) find(selection.chosen())->setJoint(0);
    return true;
}

void VillageMap::drag(Vec2 place) {
    // Set before showHeld, which puts floating buildings at this point.
    finger_ = view_->buildLayer().toOwn(place);
    if (selection.drag(view_->getMapPosByPoint(place))) showHeld();
}

void VillageMap::release() {
    // Lifting the finger ends the drag, not the selection: the building goes on hovering until
    // endChooseBuild.
    selection.release();
    showWordsOfHeld(true);
    // Where it can't stand, the bed goes on showing that the place is taken.
    if (selection.state() != MapSelection::Selected || !selection.canStand()) return;
    if (!selection.isRow()) resetBlock();
    for (const auto& held : selection.held())
        if (BuildView* building = find(held.building)) building->showBuildBed(BuildView::Normal);
}

void VillageMap::showWordsOfHeld(bool shown) {
    for (const auto& held : selection.held())
        if (BuildView* building = find(held.building)) building->showSelectionWords(shown);
}

void VillageMap::tap(Vec2 place) {
    if (selection.state() == MapSelection::Placing) return;
    const bool wasSelected = selection.state() == MapSelection::Selected;
    endChooseBuild();
    // After a selection the lookup must follow endChooseBuild, because only then does the building
    // that came down cover its cells again. Otherwise the press has already noted which building
    // is meant.
    const auto building = wasSelected ? standing.touched(cellMeantAt(place)) : selection.ready();
    if (building != MapOccupancy::none) return pick(building, wasSelected);
    if (wasSelected) flashBorder();
}

// A tap on a building with goods collects them. It also selects it only if another building was selected.
void VillageMap::pick(std::int64_t building, bool wasSelected) {
    const BuildView* shown = find(building);
    if (!shown) return;  // cleared away under the finger
    // Kept before gathering, which may change the look.
    const bool ready = shown->look().goods == BuildLook::Ready;
    if (ready) buildGather(building);
    if (ready && !wasSelected) return;
    if (use_ != Use::Editing) {
        flashBorder();
        game_.sounds->PlayEffect_Game(EnumSoundBuildState::pickup, typeOf(building));
    }
    chooseBuildMethod(building);
}

void VillageMap::flashBorder() {
    // Empty cells count as open, and so do those under decorations and obstacles.
    border_.showBaseMap(baseBorder([this](MapPoint cell) {
        const auto id = standing.at(cell);
        const BuildRecord* record = id == MapOccupancy::none ? nullptr : model_.find(static_cast<int>(id));
        return record && keepsTroopsAway(*record);
    }));
    border_.removeAllBase();
}
