/*
 * Draws a title and a picture over a panel's box, and shows a press by another box and a smaller
 * scale. The setters for title, style, size and boxes rebuild what depends on them at once, so
 * drawing only uses what is ready. A check box is the same button, with its selected state as the
 * check.
 */
#include "engine/widget/button.h"

#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/text/text_wrap.h"

namespace {
constexpr float pressedScale = 0.95f;
constexpr std::string_view pressing = "press";
}  // namespace

Button::Button(Ui& ui) : Panel(ui) {}

void Button::setTitle(std::string_view title) {
    title_ = title;
    shapeTitle();
}

void Button::setTitleStyle(const TextStyle& style) {
    style_ = style;
    shapeTitle();
}

// Without a width the title has no limit. The edge is read here, so set it before the title or the
// size.
void Button::shapeTitle() {
    TextRoom room;
    if (size().width > 0) room.fit = size().width - 2 * edge_;
    shape_ = title_.empty() ? TextShape() : TextShape(ui_.fonts().glyphs(style_), decodeUtf8(title_), room);
}

void Button::setPicture(std::string_view iconOrFile) { picture_ = ui_.picture(iconOrFile); }

void Button::setSize(Size size) {
    Panel::setSize(size);
    if (!title_.empty()) shapeTitle();
}

void Button::setBoxes(std::string_view usual, std::string_view selected) {
    usualBox_ = usual;
    selectedBox_ = selected;
    showBox();
}

void Button::setSelected(bool selected) {
    selected_ = selected;
    showBox();
}

void Button::showBox() {
    // Without a selected form the usual one stays. While pressed, "tab" becomes "tab_down", but
    // only if the Ui has such a box.
    const std::string& box = selected_ && !selectedBox_.empty() ? selectedBox_ : usualBox_;
    setBox(pressed_ && ui_.box(box + "_down") ? box + "_down" : box);
}

void Button::pressedLook(bool pressed) {
    if (pressed == pressed_) return;
    pressed_ = pressed;
    // The scale is noted only while no press action runs. A quick second tap would otherwise take
    // a half-shrunk scale for the resting one, and the button would get smaller with each tap.
    if (pressed && !running(pressing)) restScale_ = scale();
    run(scaleTo(0.06f, restScale_ * (pressed ? pressedScale : 1.0f)), pressing);
    showBox();
}

void Button::tapped() {
    if (!silent && ui_.clicked) ui_.clicked();
    Panel::tapped();
}

void Button::draw(Renderer& renderer) {
    Panel::draw(renderer);
    const auto [width, height] = size();
    if (picture_ && showsPicture()) {
        const Rect room{{edge_, edge_}, {width - 2 * edge_, height - 2 * edge_}};
        picture_.draw(renderer, world(), fitted(picture_.size, room), shownColor_);
    }
    if (title_.empty()) return;
    const Vec2 corner{(width - shape_.size().width) / 2, (height - shape_.size().height) / 2 + 1};
    shape_.draw(renderer, Transform{1, 0, 0, 1, corner.x, corner.y}.then(world()), {}, shownColor_ * style_.color);
}

std::shared_ptr<Widget> Button::clone() const {
    auto copy = std::make_shared<Button>(ui_);
    copyButton(*copy);
    return copy;
}

void Button::copyButton(Button& copy) const {
    copyLook(copy);
    copy.style_ = style_;
    copy.title_ = title_;
    copy.picture_ = picture_;
    copy.edge_ = edge_;
    copy.selected_ = selected_;
    copy.silent = silent;
    // Comes after `selected_`, since it picks the box by that state.
    copy.setBoxes(usualBox_, selectedBox_);
    copyTo(copy);
}

std::shared_ptr<Widget> CheckBox::clone() const {
    auto copy = std::make_shared<CheckBox>(ui_);
    copyButton(*copy);
    return copy;
}

void CheckBox::tapped() {
    setChecked(!checked());
    // The handler is called through a copy, so it may replace `onChange` while it runs.
    if (const auto handler = onChange) handler(checked());
    Button::tapped();
}
