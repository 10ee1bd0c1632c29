/*
 * Links the fingers on a map to a selection, and the selection to the views of the buildings.
 * Buildings live in one table by id, the occupancy knows the covered cells and the selection knows
 * what is held. A new building stays in the table under the id newBuilding until answer() drops it
 * or puts it under the next number. While a building is dragged only its view moves; its table
 * entry keeps the old place until endChooseBuild() writes the new one.
 */
#include "devtools/scenes/building_yard.h"

#include <cstdio>

#include "common/constants_map.h"
#include "core/log.h"
#include "engine/node/stage.h"
#include "host.h"

namespace {
constexpr MapPoint startCell{20, 20};
}

BuildingYard::BuildingYard(Host& host, const MapPlan& plan, int width)
    : art_{host.files, host.pictures, host.ui, host.figures},
      view_(std::make_shared<MapView>(host, plan)),
      occupancy_(width) {
    MapTouch& fingers = view_->fingers;
    fingers.pressed = [this](Vec2 place) {
        const MapPoint cell = view_->getMapPosByPoint(place);
        if (touched) touched(cell);
        const bool grabs = selection_.press(cell);
        if (selection_.ready() != MapOccupancy::none) devLog("准备选中建筑");
        if (grabs && selection_.state() == MapSelection::Selected) devLog("准备移动建筑");
        return grabs;
    };
    fingers.dragged = [this](Vec2 place) {
        if (!selection_.drag(view_->getMapPosByPoint(place))) return;
        if (selection_.state() == MapSelection::Selected) devLog("移动建筑");
        showHeld();
    };
    fingers.released = [this] { selection_.release(); };
    fingers.mapMoved = [this] { selection_.mapMoved(); };
    fingers.tapped = [this](Vec2) { tap(); };
}

// Replaces an entry of the same id together with its view, so it also serves to set a held
// building down again with a fresh look. It leaves the occupancy alone; put() covers the cells
// itself.
BuildingYard::Entry& BuildingYard::add(std::int64_t id, int type, MapPoint anchor) {
    const BuildLook look{.type = type, .level = 1};
    Entry& entry =
        buildings_[id] = {{type, {anchor, sideOf(look)}}, std::make_unique<BuildView>(art_, view_->buildLayer(), look)};
    entry.view->setPosition(view_->footOf(anchor));
    entry.view->resetZorder();
    return entry;
}

void BuildingYard::put(int type, MapPoint anchor) {
    ++lastId_;
    occupancy_.cover(add(lastId_, type, anchor).building.place, lastId_);
}

void BuildingYard::newBuild(int type) {
    // A building that is still selected must be set down first, because the selection is about to
    // take the new one.
    endChooseBuild();
    Entry& entry = add(newBuilding, type, startCell);
    entry.view->showMenu([this](bool confirmed) { answer(confirmed); });
    selection_.place(entry.building.place.side, startCell);
    showHeld();
    view_->lookAt(view_->footOf(startCell));
}

void BuildingYard::answer(bool confirmed) {
    // A yes on ground where the building can't stand is ignored, and it goes on hovering.
    if (confirmed && !selection_.canStand()) return;
    // Copied now, since the next two lines clear the selection and the entry that it is read from.
    const YardBuilding placed{buildings_.at(newBuilding).building.type, selection_.held().front().place()};
    selection_.forget();
    buildings_.erase(newBuilding);
    if (confirmed) put(placed.type, placed.place.anchor);
    if (answered) answered(confirmed ? std::optional(placed) : std::nullopt);
}

// With a building selected, a tap anywhere sets it down. Otherwise it selects the building that
// the press made ready, and in any state but Idle, or with no such building, nothing happens.
void BuildingYard::tap() {
    if (selection_.state() == MapSelection::Selected) return endChooseBuild();
    const auto meant = buildings_.find(selection_.ready());
    if (selection_.state() != MapSelection::Idle || meant == buildings_.end()) return;
    devLog("选中建筑");
    selection_.choose(meant->first, meant->second.building.place);
    meant->second.view->setSelected(true);
    showHeld();
}

void BuildingYard::endChooseBuild() {
    if (selection_.state() != MapSelection::Selected) return;
    devLog("结束选中建筑");
    const HeldBuilding held = selection_.drop().buildings.front();
    add(held.building, buildings_.at(held.building).building.type, held.rest);
}

void BuildingYard::removeSelected() {
    if (selection_.state() != MapSelection::Selected) return;
    buildings_.erase(selection_.chosen());
    selection_.forget();
}

void BuildingYard::showHeld() {
    const HeldBuilding& held = selection_.held().front();
    BuildView& shown = *buildings_.at(held.building).view;
    shown.setPosition(view_->footOf(held.cell));
    shown.setDepth(jq_config_max_zorder);
    shown.showBuildBed(selection_.canStand() ? BuildView::Free : BuildView::Taken);
    shown.changeNewBuildBtnState(selection_.canStand());
}

std::vector<YardBuilding> BuildingYard::standing() const {
    std::vector<YardBuilding> standing;
    for (const auto& [id, entry] : buildings_)
        if (id != newBuilding && id != selection_.chosen()) standing.push_back(entry.building);
    return standing;
}

std::optional<Target> BuildingYard::cellNamed(const std::string& name) const {
    MapPoint cell;
    if (std::sscanf(name.c_str(), "cell_%d_%d", &cell.x, &cell.y) != 2) return {};
    // Worked out once, here: the target is a square of 8 by 8 about this point and does not follow
    // the map if it moves later.
    const Vec2 middle = view_->buildLayer().toWorld(view_->middleOf(cell));
    return Target{[middle] { return std::optional(Rect{middle - Vec2{4, 4}, {8, 8}}); }, [] { return false; }};
}
