/*
 * Builds a menu from a layout with one model button, which is cloned for each item, and hangs it
 * in a full-size background that catches taps beside it. `open` rebuilds the menu, finds a place
 * for it and shows it; `hide` only makes the background invisible and lets go of the Back key. The
 * background lasts as long as the object, while the menu and its buttons are replaced with each
 * filling.
 */
#include "ui/common/pieces/popup_menu.h"

#include <algorithm>

#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "ui/common/depths.h"

namespace {
constexpr std::string_view file = "res/ui/newui/playermenu.json";
constexpr float spacing = 6, margin = 10;
}  // namespace

PopupMenu::PopupMenu(Ui& ui, Node& parent, std::string_view title, std::vector<MenuItem> items)
    : ui_(ui), background_(std::make_shared<Panel>(ui)) {
    background_->setAnchor({});
    background_->setSize(designSize);
    background_->setVisible(false);
    background_->onTap = [this] { hide(); };
    parent.add(background_, depths::popupMenu);
    fill(title, std::move(items));
}

// The parent holds a share of the background, whose tap handler points to this object, so it must
// be taken out of the tree here.
PopupMenu::~PopupMenu() { background_->removeFromParent(); }

void PopupMenu::open(std::string_view title, std::vector<MenuItem> items, Vec2 place) {
    if (items.empty()) return hide();
    fill(title, std::move(items));
    showAndPointTo(place);
}

// The menu grows upwards; the first item stands on top.
void PopupMenu::fill(std::string_view title, std::vector<MenuItem> items) {
    background_->removeAllChildren();
    // These pointers don't own their buttons, so they are dropped together with the old menu.
    buttonList_.clear();
    menu_ = ui_.load(file);
    menu_->setAnchor({});
    menu_->onTap = [this] { hide(); };
    background_->add(menu_);
    const Bind bind(ui_, *menu_, file);
    Button& model = bind("Button_Standard");
    title_ = &bind.label("Label_TargetName");
    indicator_ = &bind.widget("Image_Arrow");

    // The layout has room for one button already. With a model 60 high, three items give a step of
    // 66 and 132 extra: the first button stands 132 above the model's place, the third exactly on
    // it.
    const float step = model.size().height + spacing, extra = step * (static_cast<float>(items.size()) - 1);
    menu_->setSize({menu_->size().width, menu_->size().height + extra});
    title_->setPosition(title_->position() + Vec2{0, extra});
    // Kept apart from the arrow's current position, which `showAndPointTo` changes each time.
    indicatorRest_ = indicator_->position() + Vec2{0, extra};
    setTitle(title);
    Vec2 position = model.position() + Vec2{0, extra};
    for (MenuItem& item : items) {
        addItem(model, position, std::move(item));
        position.y -= step;
    }
    // Only now, as each item was cloned from it.
    model.removeFromParent();
}

void PopupMenu::addItem(const Button& model, Vec2 position, MenuItem item) {
    Button& button = menu_->add(std::static_pointer_cast<Button>(model.clone()));
    buttonList_.push_back(&button);
    button.name = numbered("Button_Menu", static_cast<int>(buttonList_.size()));
    button.setPosition(position);
    button.setTitle(item.text);
    if (item.danger) button.setBoxes("btn_red");
    enableItem(buttonList_.size() - 1, item.enabled);
    // Hiding leaves the buttons in the tree, so `chosen` is still there to be called.
    button.onTap = [this, chosen = std::move(item.chosen)] {
        hide();
        if (chosen) chosen();
    };
}

void PopupMenu::show(Vec2 position) {
    menu_->setPosition(position);
    background_->setVisible(true);
    menu_->setOpacity(0);
    menu_->run(fadeTo(0.1f, 1), "menu");
    if (!background_->stage()) return;
    backKey_ = background_->stage()->onBack([this] {
        // Read before `hide`, which would make it false.
        const bool wasSeen = background_->shownOnStage();
        hide();
        return wasSeen;
    });
}

void PopupMenu::showAndPointTo(Vec2 place) {
    const Size room = background_->size(), own = menu_->size();
    // In a room 1000 wide, a menu of 300 with its arrow at 20 would end at 1080 for a tap at 800,
    // beyond 990. So it is mirrored: the corner goes to 520 and the arrow to 280 within it.
    const bool toTheLeft = place.x - indicatorRest_.x + own.width > room.width - margin;
    // The outer `max` wins if the menu is higher than the room: its lower edge then keeps the
    // margin.
    const Vec2 corner{place.x - (toTheLeft ? own.width - indicatorRest_.x : indicatorRest_.x),
                      std::max(margin, std::min(place.y - indicatorRest_.y, room.height - margin - own.height))};
    // Taken from the final corner, so the arrow stays on the place even if the menu was pushed up
    // or down.
    indicator_->setPosition(place - corner);
    indicator_->setRotation(toTheLeft ? 180 : 0);
    show(corner);
}

void PopupMenu::hide() {
    background_->setVisible(false);
    backKey_.disconnect();
}

void PopupMenu::setTitle(std::string_view title) { title_->setText(title); }

void PopupMenu::enableItem(std::size_t item, bool enabled) {
    // Items count from 0 in the order given; others are ignored.
    if (item >= buttonList_.size()) return;
    buttonList_[item]->setEnabled(enabled);
    buttonList_[item]->setGray(!enabled);
}

void PopupMenu::letTouchesPass() {
    // Nothing sets this handler again, so the change lasts through every later `open`.
    background_->onTap = nullptr;
    background_->touch().watch = [this](const Touch&, TouchPhase phase) {
        if (phase == TouchPhase::Ended) hide();
    };
}
