/*
 * Carries a building purchase from a ghost on the map to the request that goes to the server. The
 * ghost hovers as the map's selection until its menu confirms it or gives it up, and type_ tells
 * whether one is up, zero meaning none. A refused request either keeps the ghost for another try
 * or takes it down with a message. After a wall or trap, the next ghost is raised through the same
 * entry method.
 */
#include "scene/village/new_building.h"

#include "common/level_row.h"
#include "config/tables.h"
#include "engine/node/stage.h"
#include "engine/widget/widget.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "player/building/building_requests.h"
#include "player/player.h"
#include "scene/map/village_map.h"
#include "ui/common/dialogs.h"
#include "ui/common/icons.h"
#include "ui/common/remedy.h"

int NewBuilding::sideOf() const {
    const BuildRow* row = g_CSVHashConfig.build.find(levelRow(type_, 1));
    return row ? std::max(1, row->CoverRect) : 1;
}

Missing NewBuilding::createMneuCallBack(int buildingType, MapPoint start) {
    const Build_Model& model = game_.MyPlayer->buildModel;
    if (!model.nextBuildServerId) return {Missing::Unanswered};
    // Builders are only needed once the place is confirmed.
    if (const auto missing = checkBuild(model, buildingType); missing && missing.what != Missing::Builder)
        return missing;
    // Must come before type_ is set: cancel() goes by type_ and would wipe the new value. sideOf()
    // below, in turn, needs the new one.
    cancel();
    map_.endChooseBuild();
    type_ = buildingType;

    MapView& view = *map_.view();
    // The guided cell is used up by a single proposal and, if it lies on the grid, wins over the
    // caller's start.
    if (const MapPoint guided = std::exchange(g_BuildGuidePosition, {}); onGrid(guided)) start = guided;
    if (!onGrid(start)) start = view.getMapPosByPoint({designSize.width / 2, designSize.height / 2});
    if (!map_.standing.canStand({start, sideOf()})) start = checkCanBuild(map_.standing, sideOf());
    BuildView& ghost = map_.makeNew(type_);
    ghost.showMenu([this](bool yes) {
        if (yes)
            confirm();
        else
            cancel();
    });
    if (auto* button = dynamic_cast<Widget*>(ghost.confirmButton()))
        game_.g_GuideLine->setKeyNode("ConfirmBuild", targetOf(*button));
    map_.selection.place(sideOf(), start);
    map_.showHeld();
    view.lookAt(view.middleOf(start, sideOf()));
    return {};
}

void NewBuilding::end() {
    type_ = 0;
    map_.selection.forget();
    map_.removeBuild(newBuilding);
}

void NewBuilding::cancel() {
    if (active()) end();
}

void NewBuilding::confirm() {
    if (!active() || !map_.selection.canStand()) return;
    // Type, cell and id are read before the request and end(), because end() clears type_ and
    // forgets the selection.
    const int type = type_;
    const MapPoint cell = map_.selection.held().front().cell;
    const int id = game_.MyPlayer->buildModel.nextBuildServerId;
    const Missing missing = pushNewBuild(*game_.MyPlayer, type, getNumByMapPoint(cell.x, cell.y));
    if (missing) return refuse(missing);
    lastBuilt = id;
    end();
    map_.resetBlock();
    // Set just for proposeNext(), which takes it back to zero, so createMneuCallBack() finds no
    // ghost to cancel.
    type_ = type;
    proposeNext(cell);
}

// Without a builder the player may free one and confirm again; without the money the purchase is given up.
void NewBuilding::refuse(Missing missing) {
    // The ghost stays up here. confirm() runs all its checks again and handles a new refusal
    // itself, so the remedy is told that nothing is missing.
    if (missing.what == Missing::Builder)
        return remedy(
            game_, missing,
            [this] {
                confirm();
                return Missing{};
            },
            [this] { cancel(); });
    end();
    if (missing.what == Missing::Resource)
        game_.dialogs->showMBox(popupText::noResource, reasonOf(missing), getResourceIcon(missing.kind));
    else
        remedy(game_, missing, {});
}

// Walls and traps are placed in rows: the next one follows by itself.
void NewBuilding::proposeNext(MapPoint placed) {
    const int type = std::exchange(type_, 0);
    const BuildRow* row = g_CSVHashConfig.build.find(levelRow(type, 1));
    const bool isTrap = row && row->Type == TRAP_CATEGORY;
    if (type != WALL && !isTrap) return;
    const MapPoint next = isTrap ? freeNeighbour(map_.standing, placed) : walls_.next(map_.standing, placed);
    // With 4 of 5 built another ghost follows; with 5 of 5 the row ends.
    const auto [count, most] = getBuildCountAndMax(game_.MyPlayer->buildModel, type);
    if (count < most) createMneuCallBack(type, next);
}
