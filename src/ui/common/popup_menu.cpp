/*
 * Builds a menu out of a layout that holds a single model button, which is cloned for each further
 * item. The menu is a child of a background as large as the design size, so showing and hiding
 * only switch the background, and a tap beside the menu reaches it.
 */
#include "ui/common/popup_menu.h"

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
    : background_(std::make_shared<Panel>(ui)), menu_(ui.load(file)) {
    const Bind bind(ui, *menu_, file);
    Button& model = bind("Button_Standard");
    Label& heading = bind("Label_TargetName");
    Widget& arrow = bind("Image_Arrow");
    // addItems() measures and clones the first button of this list and moves the heading and the
    // arrow, so all three must be set before it runs.
    buttonList_ = {&model};
    title_ = &heading;
    indicator_ = &arrow;
    addItems(std::move(items));
    setTitle(title);

    background_->setAnchor({});
    background_->setSize(designSize);
    background_->setVisible(false);
    background_->onTap = [this] { hide(); };
    menu_->setAnchor({});
    background_->add(menu_);
    parent.add(background_, depths::popupMenu);
}

// The parent shares ownership of the background, whose handlers hold `this`; left in the tree,
// they would outlive the menu.
PopupMenu::~PopupMenu() { background_->removeFromParent(); }

// The menu grows upwards; the first item stands on top.
void PopupMenu::addItems(std::vector<MenuItem> items) {
    Button& model = *buttonList_.front();
    // The layout has room for one button already. With buttons 50 high a step is 56, so three
    // items make the menu 112 higher.
    const float step = model.size().height + spacing, extra = step * (static_cast<float>(items.size()) - 1);
    menu_->setSize({menu_->size().width, menu_->size().height + extra});
    title_->setPosition(title_->position() + Vec2{0, extra});
    indicatorRest_ = indicator_->position() + Vec2{0, extra};
    // Read before the loop, because its first pass moves the model itself.
    const Vec2 lowest = model.position();
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (i > 0) buttonList_.push_back(&menu_->add(std::static_pointer_cast<Button>(model.clone())));
        Button& button = *buttonList_[i];
        button.setPosition(lowest + Vec2{0, extra - step * static_cast<float>(i)});
        button.setTitle(items[i].text);
        button.onTap = [this, chosen = std::move(items[i].chosen)] {
            // The copy stays alive even if the action destroys the menu and this handler with it.
            const auto call = chosen;
            hide();
            if (call) call();
        };
    }
}

void PopupMenu::show(Vec2 position) {
    menu_->setPosition(position);
    background_->setVisible(true);
    menu_->setOpacity(0);
    menu_->run(fadeTo(0.1f, 1), "menu");
}

void PopupMenu::showAndPointTo(Vec2 place) {
    const Vec2 tip = indicatorRest_;
    const float lowest = margin, highest = background_->size().height - margin - menu_->size().height;
    // Say the screen is 640 high, the menu 300 and the tip at 150. For a place at 600 the corner
    // would be at 450 but is held at 330, so the shift is 120: the arrow moves up by it and the
    // menu down. The menu must fit between the margins, as std::clamp needs lowest <= highest.
    const float corner = std::clamp(place.y - tip.y, lowest, highest), shift = place.y - tip.y - corner;
    indicator_->setPosition(indicatorRest_ + Vec2{0, shift});
    show(place - tip - Vec2{0, shift});
}

void PopupMenu::hide() { background_->setVisible(false); }

void PopupMenu::setTitle(std::string_view title) { title_->setText(title); }

void PopupMenu::enableItem(std::size_t item, bool enabled) {
    if (item >= buttonList_.size()) return;
    buttonList_[item]->setEnabled(enabled);
    buttonList_[item]->setGray(!enabled);
}

void PopupMenu::letTouchesPass() {
    background_->onTap = nullptr;
    background_->touch().watch = [this](const Touch&, TouchPhase phase) {
        if (phase == TouchPhase::Ended) hide();
    };
}
