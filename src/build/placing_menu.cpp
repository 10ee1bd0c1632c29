/*
 * Two buttons side by side under one root node, which has its own depth in the layer and is moved
 * as a whole to a building's foot plus a set offset. A tap passes true or false to the callback;
 * the menu doesn't close itself.
 */
#include "build/placing_menu.h"

#include "engine/layout/ui.h"
#include "engine/widget/image_view.h"

namespace {

constexpr int menuDepth = 8002;
constexpr float buttonScale = 1.3f, gap = 40;
constexpr Color off{106, 106, 106};

}  // namespace

PlacingMenu::PlacingMenu(MapArt& art, Node& layer, Vec2 place, std::function<void(bool confirmed)> answered)
    : root_(std::make_shared<Node>()), place_(place) {
    const auto add = [&](const char* name, const char* picture, bool confirms) {
        auto button = std::make_shared<ImageView>(art.ui);
        button->name = name;
        button->setPicture(picture);
        button->setScale(buttonScale);
        // Both centres lie half a scaled width plus half the gap from the middle: 100 wide gives
        // (130 + 40) / 2 = 85, which leaves 40 between the buttons.
        const float x = (button->size().width * buttonScale + gap) / 2;
        button->setPosition({confirms ? x : -x, 0});
        button->onTap = [answered, confirms] { answered(confirms); };
        root_->addChild(button);
        return button;
    };
    add("btn_cancel_build", "res/ui/newui/c_btn_2nagtive.0.png", false);
    confirm_ = add("btn_confirm_build", "res/ui/newui/c_btn_1confirm.0.png", true);
    layer.addChild(root_, menuDepth);
}

PlacingMenu::~PlacingMenu() { root_->removeFromParent(); }
void PlacingMenu::setPosition(Vec2 foot) { root_->setPosition(foot + place_); }
Node* PlacingMenu::confirmButton() { return confirm_.lock().get(); }

void PlacingMenu::enableConfirm(bool enabled) {
    const auto confirm = confirm_.lock();
    if (!confirm) return;
    confirm->setEnabled(enabled);
    confirm->setColor(enabled ? Color{} : off);
}
