/*
 * Lets the player rearrange one layout on a map, with the buildings that aren't placed in a strip
 * below. The draft holds the positions and the map shows them, so a step that places or puts away
 * a building has to change both, and then the counts of the strip. Moves on the map come back to
 * the draft through a callback. Fingers go to the map unless a wall is being drawn. Saving sends
 * the difference between the draft and the stored layout, and leaving goes through the closed
 * callback.
 */
#include "scene/layout/build_edit_view.h"

#include "common/text_ids.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "player/building/building_requests.h"
#include "player/building/layouts.h"
#include "player/player.h"
#include "scene/layout/slot_card.h"
#include "scene/layout/warehouse_strip.h"
#include "ui/common/depths.h"
#include "ui/common/dialogs.h"
#include "ui/common/remedy.h"
#include "ui/common/tips.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/townedit.json";
constexpr MapPoint startCell{20, 20};

// The whole grid, above the warehouse.
MapPlan editorPlan() {
    MapPlan plan = mapPlanOf(ENUM_SCENE_TYPE::Layouts);
    plan.scale = jq_scene_min_scale;
    plan.start = {0, -120};
    return plan;
}

// Work in progress is shown; goods to collect and words to the player would only be in the way.
VillageMap::LookOf editorLooks(const Player& player) {
    // The draft's records are copies from the time they were placed, so the look comes from the
    // village's present record. The copy serves when the village no longer has the building.
    return [&player](const BuildRecord& placed) {
        const BuildRecord* live = player.buildModel.find(placed.serverId);
        BuildLook look = lookOf(player, live ? *live : placed);
        look.goods = BuildLook::Little;
        look.tag = BuildLook::NoTag;
        return look;
    };
}

}  // namespace

// The map is built on the draft's records, so draft_ has to stay declared before map_. In the
// body, the strip must exist before events are followed, as most of their handlers end in
// showWarehouse, which uses it.
BuildEditView::BuildEditView(Game& game, Node& scene, int slot)
    : game_(game),
      root_(makeLayer()),
      draft_(player().buildModel, player().of<Build_Edit_Model>().formationList[slot], slot),
      map_(game, draft_.onMap(), editorLooks(player()), editorPlan(), VillageMap::Use::Editing),
      tombstones_(game.host, *map_.view()),
      menu_(game.host.ui, *root_, jq_show_btn_height2),
      controls_(game.host.ui.load(layout)),
      bind_(game.host.ui, *controls_, layout) {
    scene.addChild(root_);
    root_->add(map_.view(), depths::map);
    root_->add(controls_, depths::hud);
    tombstones_.displayAllTomb(player().buildModel.tombList);
    map_.moved = [this](const auto& places) { draft_.move(places); };
    map_.pressedFirst = [this](MapPoint cell) { return tombstones_.collect(cell, player()); };
    map_.choosedBuildCallBack = [this] { choosedBuildCallBack(); };
    // A wall drawing lasts no longer than the selection that it began with.
    map_.endchoosedBuildCallBack = [this] {
        drawing_.reset();
        menu_.hide();
        showHint();
    };
    listenToFingers();
    initEditUI();
    listening_ = player().events.connect([this](const Event& event) { follow(event); });
}

// The callbacks in these nodes point back to the editor, so the nodes leave the scene together
// with it.
BuildEditView::~BuildEditView() { root_->removeFromParent(); }

Player& BuildEditView::player() const { return *game_.MyPlayer; }

const Layout& BuildEditView::stored() const { return player().of<Build_Edit_Model>().formationList[draft_.slot()]; }

// Null when nothing is chosen, and also when the village has lost the chosen building. The record
// is the village's, so its position isn't the one in the draft.
const BuildRecord* BuildEditView::selected() const {
    return player().buildModel.find(static_cast<int>(map_.selection.chosen()));
}

void BuildEditView::initEditUI() {
    bind_.label("Label_Title").setText(slotName(draft_.slot()));
    bind_.widget("Button_save").onTap = [this] { saveFormation(); };
    bind_.widget("Button_exit").onTap = [this] { close(); };
    bind_.widget("Button_removeall").onTap = [this] { removeAll(); };
    CheckBox& removeMode = bind_("CheckBox_removetype");
    removeMode.onChange = [this](bool on) { setRemoveMode(on); };

    Widget& place = bind_("ListView_buildings");
    strip_ = &place.make<WarehouseStrip>(game_.host.ui);
    strip_->name = "ListView_warehouse";
    strip_->setAnchor({});
    strip_->setSize(place.size());
    strip_->touchCallBack = [this](int key) { tableViewCall(key); };
    strip_->pulledOut = [this](int key, const Touch& touch) { pullOut(key, touch); };
    sortWarehouse();
}

void BuildEditView::listenToFingers() {
    MapTouch& fingers = map_.view()->fingers;
    fingers.pressed = [this](Vec2 place) { return press(place); };
    fingers.dragged = [this](Vec2 place) { drag(place); };
    fingers.released = [this] { release(); };
    // The handler that was set before is kept and called from within the new one. Whether
    // something was selected has to be read before that call, which may change the selection.
    // While a building is held only the counts are updated; the strip is sorted when the selection
    // has ended.
    fingers.tapped = [this, tap = fingers.tapped](Vec2 place) {
        const bool endsSelection = selected();
        tap(place);
        if (endsSelection) sortWarehouse();
    };
}

bool BuildEditView::press(Vec2 place) {
    // pullOut is handing its finger over: the building is chosen already, and a press on the map
    // could choose something else.
    if (pulledOut_) return true;
    const MapPoint cell = map_.view()->getMapPosByPoint(place);
    // A tombstone under the finger goes before a drawing, even on a cell where a wall could start.
    if (tombstones_.touched(cell) || !WallDrawing::startsAt(map_, cell)) return map_.press(place);
    // The key joins kind and level, so the drawing is tied to walls that share a card with the
    // selected one.
    drawing_.emplace(map_, draft_, warehouseKey(*selected()));
    map_.find(map_.selection.chosen())->showSelectionWords(false);
    return true;
}

void BuildEditView::drag(Vec2 place) {
    if (!drawing_) return map_.drag(place);
    // The strip changes only when drawTo reports that the drawing did.
    if (drawing_->drawTo(map_.view()->getMapPosByPoint(place))) showWarehouse();
}

// The map hears of the release in either case. A drawing then ends with its selection, and
// drawing_ itself is cleared in endchoosedBuildCallBack.
void BuildEditView::release() {
    map_.release();
    if (!drawing_) return;
    map_.endChooseBuild();
    sortWarehouse();
}

void BuildEditView::pullOut(int key, const Touch& touch) {
    const Touch finger = touch;  // a copy: the card that owns the touch may leave the strip
    if (!tableViewCall(key)) return;
    // The flag is up only during the handover, so that press() lets the finger in without a new
    // choice. After it, the building is grabbed and dragged to where the finger is, since it was
    // first placed on a cell found by placeFor.
    pulledOut_ = true;
    game_.host.stage.handOver(finger.id, *map_.view());
    pulledOut_ = false;
    map_.selection.grab();
    map_.drag(finger.place);
}

// Takes the first building of the card's key that isn't on the map. An empty card yields the id 0,
// for which no record is found. The earlier selection ends before the search for a place, and
// nothing has changed in the draft when the search fails.
bool BuildEditView::tableViewCall(int key) {
    if (removeState_) return false;
    map_.endChooseBuild();
    const BuildRecord* record = player().buildModel.find(draft_.getServerIdByType(key));
    if (!record) return false;
    const auto cell = placeFor(*record);
    if (!cell) {
        game_.dialogs->showMBox(popupText::hint, popupText::noPlaceForBuilding);
        return false;
    }
    // The draft takes the building first, and the map is given the draft's record with the new
    // position.
    map_.addBuild(draft_.place(record->serverId, *cell));
    // Walls taken out one after another continue a line, and walls_ remembers how it runs. A
    // building of another kind breaks the line, so the next wall starts a new one.
    if (record->bId != WALL) walls_ = WallLine(WallLine::Ends);
    nextBuildPos_ = record->bId == WALL ? walls_.next(map_.standing, *cell) : MapPoint{};
    map_.chooseBuildMethod(record->serverId);
    map_.resetBlock();
    showWarehouse();
    return true;
}

// Tries the cell that continues the line of walls, then startCell, then the result of a search.
// With 20,20 free, a first house lands there; the next one finds it covered and gets the searched
// cell. The searched cell is tested like the others, so a failed search ends as nullopt.
std::optional<MapPoint> BuildEditView::placeFor(const BuildRecord& record) const {
    const int side = placeOf(record).side;
    const MapPoint inLine = record.bId == WALL ? nextBuildPos_ : MapPoint{};
    for (const MapPoint cell : {inLine, startCell, checkCanBuild(map_.standing, side)})
        if (map_.standing.canStand({cell, side})) return cell;
    return std::nullopt;
}

// In remove mode a choice is itself the order to put the building away. Obstacles are left out, as
// they belong to the village and have no place in the warehouse.
void BuildEditView::choosedBuildCallBack() {
    if (!removeState_)
        menu_.show([this] { return menuOfSelected(); }, [this](BuildAction action) { clickBuildMenu(action); });
    else if (selected() && !isObstacle(*selected()))
        putAway();
    showHint();
}

// The menu gets this as a function, not as finished content, because the building's state can
// change while the menu is open; follow() then marks it stale.
BuildMenuContent BuildEditView::menuOfSelected() const {
    if (!selected()) return {};
    if (map_.selection.isRow()) return {get_line_wall_btn(player(), map_.selection.heldBuildings(), true), {}};
    return {get_edit_choose_btn(player(), selected()), getMenuBuildLbl(*selected())};
}

void BuildEditView::clickBuildMenu(BuildAction action) {
    // This needs no selected building, so it comes before the test for one.
    if (action == BuildAction::EndRemoving) return setRemoveMode(false);
    if (!selected()) return;
    // The id is copied because some of the actions end the selection before they use it.
    const int building = selected()->serverId;
    switch (action) {
        case BuildAction::PutAway: return putAway();
        case BuildAction::ChooseRow: return map_.chooseAllLineBuild();
        case BuildAction::RotateRow: return map_.rotateAllWall();
        case BuildAction::Remove: return removeObstacle(building);
        case BuildAction::CancelRemoval:
            map_.endChooseBuild();
            return remedy(game_, cancelRemoveBuild(player(), building), {});
        default: return;
    }
}

// A selected row goes as a whole. Taking a building off the draft is enough to have it counted in
// the warehouse, which is worked out from what the map lacks.
void BuildEditView::putAway() {
    for (const int building : map_.selection.heldBuildings()) {
        draft_.takeOff(building);
        map_.removeBuild(building);
    }
    map_.resetBlock();
    showWarehouse();
}

void BuildEditView::removeObstacle(int obstacle) {
    // The builders are counted in the village, not in the draft, as the removal is real work there
    // and doesn't wait for a save.
    if (getWorkerCount(player().buildModel.buildList).free == 0) {
        menu_.hide();
        return game_.dialogs->showMBox(popupText::hint, popupText::noBuilder);
    }
    map_.endChooseBuild();
    // The action may run after the editor is gone. It then does nothing and returns an empty
    // Missing, which stands for no obstacle to the request.
    const auto remove = [this, obstacle, alive = life_.alive()] {
        return alive.expired() ? Missing{} : removeBuild(player(), obstacle);
    };
    attempt(game_, {remove, {TO_REMOVE, obstacle}}, "拆除");
}

// The draft is emptied before the map is built again from it. Obstacles of a village slot stay on
// both.
void BuildEditView::removeAll() {
    map_.endChooseBuild();
    draft_.removeAll();
    map_.initBuild();
    sortWarehouse();
}

void BuildEditView::setRemoveMode(bool on) {
    map_.endChooseBuild();
    removeState_ = on;
    CheckBox& box = bind_("CheckBox_removetype");
    // The menu can end the mode as well, so the box is set here to agree with removeState_
    // whichever way the call came.
    box.setChecked(on);
    bind_.label("Label_btnword_removetype").setText(on ? "关闭删除" : "开启删除");
    showHint();
}

void BuildEditView::saveFormation() {
    map_.endChooseBuild();
    // A layout in use must have every building placed; any other slot may be saved half done.
    if (isInUse(player().of<Build_Edit_Model>(), draft_.slot()) && !draft_.warehouse().empty())
        return game_.dialogs->showMBox(popupText::hint, popupText::finishActiveLayout);
    // If something is missing for the request, the editor stays open with the draft as it was.
    if (const Missing missing = send_save_edit(player(), draft_.changesTo(stored()))) return remedy(game_, missing, {});
    close();
}

// A key that is hit by mistake must not cost the player's work.
void BuildEditView::back() {
    // The first press only lets go of the selection; the next one may leave.
    if (selected()) return map_.endChooseBuild();
    // The comparison is with a fresh draft, not with the stored layout itself, since a draft drops
    // entries that can't stand. If 1 of 40 stored buildings now lies on an obstacle, an untouched
    // draft has 39, and so has the fresh one: nothing counts as unsaved.
    if (draft_.sceneBuildList() == LayoutDraft(player().buildModel, stored(), draft_.slot()).sceneBuildList())
        return close();
    game_.tips->showTips("阵型尚未保存，请点击保存或退出");
}

void BuildEditView::close() {
    // The callback may destroy the editor and the member closed with it, so a copy is called.
    // Nothing of the editor may be used after this, and callers return at once.
    if (const auto tell = closed) tell();
}

void BuildEditView::follow(const Event& event) {
    on<Changed>(event, [&](const Changed&) {
        map_.markStale();
        menu_.markStale();
    });
    // A level is part of the warehouse key, so a building that rises moves to another card.
    on<LevelRose>(event, [&](const LevelRose&) {
        map_.markStale();
        showWarehouse();
    });
    on<BuildingGone>(event, [&](const BuildingGone& gone) {
        draft_.takeOff(gone.serverId);
        map_.clearAway(gone);
        showWarehouse();
    });
    on<BuildingAdded>(event, [&](const BuildingAdded&) { lookAgain(); });
    on<BuildingsReset>(event, [&](const BuildingsReset&) { lookAgain(); });
}

// Keeps the positions of the draft, not those last saved. A new building turns up in the
// warehouse, and one whose ground is now taken by an obstacle goes back there.
void BuildEditView::lookAgain() {
    map_.endChooseBuild();
    draft_.lookAgain();
    map_.initBuild();
    tombstones_.displayAllTomb(player().buildModel.tombList);
    showWarehouse();
}

void BuildEditView::showWarehouse() {
    const auto counts = draft_.warehouse();
    strip_->showCounts(counts);
    bind_.widget("Label_Empty").setVisible(counts.empty());
    // The hint depends on the strip's count, so it comes after showCounts.
    showHint();
}

void BuildEditView::sortWarehouse() {
    showWarehouse();
    strip_->resetWarehouseUI(draft_.warehouse());
}

void BuildEditView::showHint() {
    const BuildRecord* held = map_.selection.isRow() ? nullptr : selected();
    // Drawing needs a single wall in hand and another of the same level in the warehouse. With a
    // wall of level 5 held and only level 4 left, the keys differ and the hint for drawing isn't
    // shown.
    const bool mayDraw = held && held->bId == WALL && draft_.getServerIdByType(warehouseKey(*held));
    Label& hint = bind_("Label_Hint");
    if (removeState_)
        hint.setText("点击建筑，把它收到下方");
    else if (mayDraw)
        hint.setText("从城墙旁的空地拖动，可以连续铺墙");
    else if (strip_->count() > 0)
        hint.setText("点击或向上拖出下方的建筑来摆放");
    else
        hint.setText("点击选中建筑，再拖到想要的位置");
}
