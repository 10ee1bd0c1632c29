/*
 * Shows the layout slots on two tabs, and lets the player edit, copy or activate one. Selecting
 * and copying share the taps on the cards: while copySource_ is set, a tap names the target of the
 * copy, otherwise it selects. Events only mark the screen as stale, and it is redrawn on its next
 * frame. Editing replaces the screen with a BuildEditView under the same root until that reports
 * that it is closed.
 */
#include "scene/layout/layout_slots.h"

#include <fmt/format.h>

#include "common/text_ids.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "net/requests.h"
#include "player/building/layouts.h"
#include "player/player.h"
#include "scene/layout/layout_rules.h"
#include "scene/map/map_targets.h"
#include "ui/common/dialogs.h"
#include "ui/common/remedy.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/townedit_main.json";
constexpr int slotsOnATab = 3;
constexpr float slideSeconds = 0.15f;

// Village slots count from 1, which leaves 0 free to mean that no slot is in use.
int firstSlotOf(LayoutTab tab) { return tab == LayoutTab::Village ? 1 : firstClanLayout; }
const char* pageOf(LayoutTab tab) { return tab == LayoutTab::Village ? "Panel_Mid_P1" : "Panel_Mid_P2"; }

int textOf(LayoutFault fault) {
    if (fault == LayoutFault::Unplaced) return popupText::layoutUnfinished;
    return fault == LayoutFault::UnderObstacle ? popupText::layoutUnderObstacle : popupText::layoutUnderTombstone;
}

// Slides a marker sideways until its middle stands over the card's.
void slideOver(Widget& marker, const Widget& card) {
    // The marker and the card may have different parents, so the distance is taken between their
    // world centres and added to the marker's own position. With the marker at 100, its centre at
    // 150 and the card's at 350, x is 300.
    const float x = marker.position().x + card.worldBox().centre().x - marker.worldBox().centre().x;
    if (marker.shownOnStage()) return marker.run(moveXTo(slideSeconds, x).eased(Ease::Out), "slide");
    // A slide that is still under way would carry the marker off again after it has been set.
    marker.stop("slide");
    marker.setPosition({x, marker.position().y});
}

}  // namespace

void getDataFromServer(Game& game, LayoutTab tab) {
    SceneView* shown = game.Manager->currentScene();
    if (!shown) return;
    send_get_data(*game.MyPlayer)
        .holds(game.dialogs->busy.during(*shown->root()))
        .then(shown->root(), [&game, tab](const auto&) {
            // The reply may come when another scene is on its way already, and that one goes
            // first.
            if (!game.Manager->awaitsScene()) game.Manager->runScene(layouts_scene, tab);
        });
}

LayoutSlots::LayoutSlots(Game& game, LayoutTab tab)
    : game_(game),
      art_{game.host.files, game.host.pictures, game.host.ui, game.host.figures},
      root_(makeLayer()),
      screen_(game.host.ui.load(layout)),
      bind_(game.host.ui, *screen_, layout),
      tabs_({{bind_("tab_btn1"), bind_("Panel_Mid_P1")}, {bind_("tab_btn2"), bind_("Panel_Mid_P2")}}) {
    // The cards are made here, and reset_ui_control looks them up with at(), so this has to come
    // before it.
    edit_init();
    tabs_.choose(static_cast<std::size_t>(tab));
    reset_ui_control();
    root_->addChild(screen_);
    // Several events between two frames cost one refresh.
    screen_->eachFrame([this](double) {
        if (stale_) refresh();
    });
    listening_ += game.host.stage.onBack([this] { return back(); });
    listening_ += player().events.connect([this](const Event& event) {
        const Changed* change = event.as<Changed>();
        // A Changed event counts only when it is about layouts; an event of another type always
        // does.
        stale_ |= !change || change->topic == Topic::Layouts;
    });
}

std::optional<Target> LayoutSlots::targetNamed(const std::string& name) { return villageTarget(*game_.Manager, name); }

Player& LayoutSlots::player() const { return *game_.MyPlayer; }

int LayoutSlots::activeSlot() const {
    const Build_Edit_Model& layouts = player().of<Build_Edit_Model>();
    return tab() == LayoutTab::Village ? layouts.activeVillage : layouts.activeClan;
}

void LayoutSlots::edit_init() {
    for (const char* name : {"btn_close", "Panel_close"})
        bind_.widget(name).onTap = [this] { game_.Manager->runScene(village_scene); };
    // These buttons read selected_ when they are tapped, while each panel below keeps the slot
    // that it was given.
    bind_.widget("Button_1").onTap = [this] { btn_edit_call(selected_); };
    bind_.widget("Button_2").onTap = [this] { btn_copy_call(selected_); };
    bind_.widget("Button_3").onTap = [this] { btn_use_call(selected_); };
    bind_.widget("Button_4").onTap = [this] { cancelCopyMap(); };
    tabs_.onChoose = [this](std::size_t) { reset_ui_control(); };
    for (const LayoutTab tab : {LayoutTab::Village, LayoutTab::ClanWar}) {
        for (int i = 0; i < slotsOnATab; ++i) {
            const int slot = firstSlotOf(tab) + i;
            // Both pages use the same panel names, so the search has to start below the right
            // page. The third panel of the village page gets slot 3.
            Widget& panel = bind_.below(pageOf(tab)).widget(numbered("Panel_Bg_", i + 1));
            panel.onTap = [this, slot] { tapSlot(slot); };
            cards_.try_emplace(slot, art_, panel, slot);
        }
    }
}

// Selects the slot in use, or the first of the tab if there is none. A copy that has been started
// goes on, so its target may lie on the other tab.
void LayoutSlots::reset_ui_control() {
    selected_ = activeSlot() ? activeSlot() : firstSlotOf(tab());
    refresh();
}

void LayoutSlots::refresh() {
    stale_ = false;
    for (auto& [slot, card] : cards_) {
        card.show(player().buildModel, player().of<Build_Edit_Model>());
        // While copying, each card but the source is marked as a possible target.
        card.showArrow(copySource_ && slot != *copySource_);
    }
    showMarkers();
    showButtons();
}

void LayoutSlots::showMarkers() {
    const Bind page = bind_.below(pageOf(tab()));
    for (const char* frame : {"Panel_Bg_Spr", "Panel_Bg_Spr2"}) {
        slideOver(page.widget(frame), cards_.at(selected_).panel());
        // No slot is selected while a target is being looked for, so the frames are hidden, but
        // they are still moved to their place.
        page.widget(frame).setVisible(!copySource_);
    }
    Widget& inUse = page("Label_Bg_Spr");
    if (activeSlot()) slideOver(inUse, cards_.at(activeSlot()).panel());
    inUse.setVisible(activeSlot() != 0);
}

void LayoutSlots::showButtons() {
    for (const char* name : {"Button_1", "Button_2", "Button_3"}) bind_.widget(name).setVisible(!copySource_);
    bind_.widget("Button_4").setVisible(copySource_.has_value());
    Button& use = bind_("Button_3");
    // Gray means that the selected slot is the one in use.
    use.setGray(selected_ == activeSlot());
    use.setTitle(use.gray() ? "已启用" : "启用");
    const char* purpose = tab() == LayoutTab::Village ? "村庄按启用的阵型摆放" : "联盟战中，对手进攻的是启用的阵型";
    bind_.label("Label_Hint")
        .setText(copySource_ ? fmt::format("要把{}复制到哪里？", slotName(*copySource_)) : purpose);
}

void LayoutSlots::tapSlot(int slot) {
    if (!copySource_) {
        selected_ = slot;
        return refresh();
    }
    // The source is tested by the rules of the target slot: a clan layout may cover ground where
    // the village has an obstacle.
    if (slot == *copySource_ || !mayStand(*copySource_, slot)) return;
    // The answer can come after this scene has gone, so the callback is tied to life_.
    game_.dialogs->showPopup({DialogText::None, popupText::replaceLayout},
                             whileAlive(life_, [this, slot] { copyOnto(slot); }));
}

// Tells the player the reason itself, so a caller only has to stop when this is false.
bool LayoutSlots::mayStand(int layoutOf, int inSlot) {
    const Layout& arranged = player().of<Build_Edit_Model>().formationList[layoutOf];
    const LayoutFault fault = checkFormationState(player().buildModel, arranged, inSlot);
    if (fault != LayoutFault::None) game_.dialogs->showMBox(popupText::hint, textOf(fault));
    return fault == LayoutFault::None;
}

void LayoutSlots::btn_edit_call(int slot) {
    editor_ = std::make_unique<BuildEditView>(game_, *root_, slot);
    editor_->closed = [this] { closeEditor(); };
    // Only the screen leaves the tree; root_ stays, as the editor hangs below it.
    screen_->removeFromParent();
}

// Runs from within the editor's own close(), which is why that calls a copy of the callback. The
// screen is brought up to date before it returns to the tree, so the markers are set in place
// without a slide.
void LayoutSlots::closeEditor() {
    editor_.reset();
    reset_ui_control();
    root_->addChild(screen_);
}

void LayoutSlots::btn_copy_call(int slot) {
    // A layout that is unfit for its own slot can't be a source. Otherwise copying starts here,
    // and the next tap on another card names the target.
    if (mayStand(slot, slot)) copySource_ = slot;
    reset_ui_control();
}

void LayoutSlots::copyOnto(int slot) {
    // The source is tested again, as it may have been dropped since the question was asked.
    if (copySource_) remedy(game_, send_copy_map(player(), *copySource_, slot), {});
    copySource_.reset();
    reset_ui_control();
}

void LayoutSlots::cancelCopyMap() {
    copySource_.reset();
    refresh();
}

void LayoutSlots::btn_use_call(int slot) {
    // The test comes first, so even for the slot in use a fault is told; only then is the request
    // skipped.
    if (!mayStand(slot, slot) || slot == activeSlot()) return;
    remedy(game_, send_active(player(), slot), {});
    reset_ui_control();
}

// Leaves one step at a time: the editor decides for itself, then a copy is cancelled, and only
// then does the scene go back to the village. During a change of scene the key isn't taken.
bool LayoutSlots::back() {
    if (game_.Manager->changingScene()) return false;
    if (editor_)
        editor_->back();
    else if (copySource_)
        cancelCopyMap();
    else
        game_.Manager->runScene(village_scene);
    return true;
}

void registerLayoutScene(GameManager& manager) {
    // The tab given to runScene in getDataFromServer arrives here as the argument of the new
    // scene.
    manager.registerScene(layouts_scene,
                          [](Game& game, LayoutTab tab) { return std::make_unique<LayoutSlots>(game, tab); });
}
