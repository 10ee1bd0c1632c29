/*
 * Shows received goods one after the other in a single window that moves along with the scene.
 * openWindow queues the goods and starts a beat, and on each beat showNext takes the front entry
 * and hands it to setItem; when a beat finds the queue empty, it stops and the window closes. The
 * layout is loaded once and kept in root_ between openings, while open_ tells whether the window
 * counts as shown.
 */
#include "item/gained_items.h"

#include <fmt/format.h>

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/figure/figure.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "game.h"
#include "hero/items.h"
#include "item/award_cell.h"
#include "item/item_tip.h"
#include "sound/sound_manager.h"
#include "ui/common/depths.h"
#include "ui/common/pieces/one_by_one.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/jl_item.json", fading = "fade";
constexpr double secondsEach = 1.5;

std::string congratulation(const std::string& name, int count) {
    // A count of 0 leaves the number out, which is how heroes are announced.
    return count > 0 ? fmt::format("恭喜你获得{}个{}", count, name) : "恭喜你获得" + name;
}

}  // namespace

// The scene holds the window too, so dropping root_ alone would leave it there.
GainItemUI::~GainItemUI() {
    if (root_) root_->removeFromParent();
}

void GainItemUI::openWindow(const std::vector<p_goods>& goods) {
    const auto isItem = [](const p_goods& each) { return each.type_id != 0; };
    // Entries without a type are no items; if there is nothing else, no window opens.
    if (std::ranges::none_of(goods, isItem)) return;
    std::ranges::copy_if(goods, std::back_inserter(gain_item_list), isItem);
    appear();
    beat_ = game_.timers.every(secondsEach, [this] { showNext(); });
    // The first item appears at once instead of after 1.5 seconds. If the window is already open,
    // this call moves on to the next entry in the queue early.
    showNext();
}

void GainItemUI::closeWindow() {
    // Closing twice does nothing the second time, as when a tap has closed the window before the
    // last beat does.
    if (!std::exchange(open_, false)) return;
    backKey_.disconnect();
    root_->pauseTouches(true);
    // The fade runs only on a stage; elsewhere the window is taken out directly. In both cases
    // root_ keeps it for the next opening.
    if (root_->stage())
        root_->run(sequence({fadeTo(0.15f, 0), removeSelf()}), fading);
    else
        root_->removeFromParent();
}

void GainItemUI::appear() {
    // An open window is neither faded in again nor given a second back key handler.
    if (std::exchange(open_, true)) return;
    if (!root_) {
        root_ = game_.host.ui.load(layout);
        root_->onTap = [this] { closeWindow(); };
    }
    root_->pauseTouches(false);
    root_->setOpacity(0);
    root_->run(fadeTo(0.12f, 1), fading);
    backKey_ = game_.host.stage.onBack([this] { return root_->press(); });
}

// The scene may change between two items.
void GainItemUI::followScene() {
    Node& scene = *game_.host.stage.scene();
    if (root_->parent() == &scene) return;
    // root_ shares ownership, so the window outlives its removal from the old scene.
    root_->removeFromParent();
    scene.add(root_, depths::gained);
}

void GainItemUI::showNext() {
    if (gain_item_list.empty()) {
        beat_.disconnect();
        return closeWindow();
    }
    const p_goods next = gain_item_list.front();
    gain_item_list.pop_front();
    // After closing, the beat still takes one entry off the queue each time, without showing it.
    if (!open_) return;
    followScene();
    setItem(next);
}

void GainItemUI::setItem(const p_goods& goods) {
    const Bind bind(game_.host.ui, *root_, layout);
    const HeroRow* hero = g_CSVHashConfig.hero.find(goods.type_id);  // no item has the id of a hero
    const EquipRow* item = GetItem(goods.type_id);
    Label& text = bind("Label_text");
    Widget& cell = bind("Panel_item");
    cell.setVisible(item || hero);
    // For an unknown id the cell stays hidden, and neither stamp nor celebration follows.
    if (!item && !hero) return text.setText(unknownItemText);
    text.setText(item ? congratulation(item->name, goods.num) : congratulation(hero->name, 0));
    if (item)
        setItemInfo(game_, cell, goods.type_id, goods.num);
    else
        setInfo(game_, cell, {.id = hero->id, .isHero = true});
    stampIn(cell);
    celebrate();
}

void GainItemUI::celebrate() {
    Widget& place = Bind(game_.host.ui, *root_, layout).widget("Panel_Effect");
    // Clears effects of the item before that haven't ended yet, so that they don't pile up.
    place.removeAllChildren();
    for (const auto& [path, movement] : {std::pair{"res/effect/lottery/ts_wuping/ts_wuping", "gongxinihuode"},
                                         {"res/effect/common/ty_tx1/ty_tx1", "run"}}) {
        Figure& effect = place.add(game_.host.figures.makeFrom(path));
        effect.setPosition({place.size().width / 2, place.size().height / 2});
        effect.play(movement);
        // Each effect takes itself out when its movement reports the end.
        effect.onEvent = [&effect](std::string_view event) {
            if (event == "RunEnd") effect.removeFromParent();
        };
    }
    game_.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
}
