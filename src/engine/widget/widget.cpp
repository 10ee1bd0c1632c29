/*
 * Turns the touches of a node into taps, holds and the pressed look, and copies a widget together
 * with the widgets below it. The constructor hooks the widget into its touch area; from then on a
 * finger passes from fingerDown(), perhaps through the timers of startHolding(), to fingerGone(),
 * which decides whether tapped() follows. held_ links the two ends: once a hold has begun, lifting
 * the finger is no tap. press() reaches tapped() from code, without a finger.
 */
#include "engine/widget/widget.h"

#include <cmath>

namespace {
constexpr std::string_view holding = "hold";
constexpr float unsteadiness = 10;  // of a resting finger

// A wide button shrinks away from the finger that presses its edge.
bool isInside(const Widget& widget, const Touch& touch) {
    const Vec2 way = touch.place - touch.start;
    // A finger that went 6 across and 8 down has moved exactly 10 and still counts as resting;
    // farther off, the reach of the touch area decides.
    return std::hypot(way.x, way.y) <= unsteadiness || widget.touchIfAny()->reaches(widget, touch.place);
}
}  // namespace

Widget::Widget() { listenForTaps(); }

void Widget::setEnabled(bool enabled) { enabled_ = enabled; }

void Widget::setGray(bool gray) {
    gray_ = gray;
    showGray(gray);
}

bool Widget::press() {
    if (!enabled_ || !shownOnStage()) return false;
    const auto self = shared_from_this();  // the handler may remove this widget
    if (const auto handler = onTouch) {
        const Vec2 centre = worldBox().centre();
        const Touch touch{-1, centre, centre, centre};
        handler(touch, TouchPhase::Began);
        handler(touch, TouchPhase::Ended);
    }
    tapped();
    return true;
}

void Widget::tapped() {
    // Called through a copy, so that the handler may replace or clear onTap while it runs.
    if (const auto handler = onTap) handler();
}

// A disabled widget still stops the finger: what lies behind it is not what the player meant.
void Widget::listenForTaps() {
    TouchArea& area = touch();
    area.began = [this](const Touch& touch) {
        // Asked at the touch, not once in the constructor, because handlers are set later and a
        // subclass may answer differently.
        if (!takesTouches()) return false;
        if (enabled_) fingerDown(touch);
        return true;
    };
    area.letsThrough = [this] { return !takesTouches(); };
    area.moved = [this](const Touch& touch) {
        if (!enabled_) return;
        pressedLook(isInside(*this, touch));
        if (const auto handler = onTouch) handler(touch, TouchPhase::Moved);
    };
    area.ended = [this](const Touch& touch) { fingerGone(touch, TouchPhase::Ended); };
    area.cancelled = [this](const Touch& touch) { fingerGone(touch, TouchPhase::Cancelled); };
}

void Widget::fingerDown(const Touch& touch) {
    held_ = false;
    pressedLook(true);
    if (onHold) startHolding();
    if (const auto handler = onTouch) handler(touch, TouchPhase::Began);
}

void Widget::startHolding() {
    // With the default values onHold comes after 0.5 s, then about 0.1 s apart. Both timers carry
    // the same name, so one stop(holding) ends the wait as well as the repetition.
    after(
        holdDelay,
        [this] {
            held_ = true;
            every(
                holdPace,
                [this] {
                    if (const auto handler = onHold) handler();
                },
                holding);
            if (const auto handler = onHold) handler();
        },
        holding);
}

void Widget::fingerGone(const Touch& touch, TouchPhase phase) {
    const auto self = shared_from_this();
    // Done before the enabled test: a widget disabled under the finger must not stay pressed or go
    // on repeating.
    stop(holding);
    pressedLook(false);
    if (!enabled_) return;
    const bool inside = phase == TouchPhase::Ended && isInside(*this, touch);
    if (const auto handler = onTouch) handler(touch, inside ? phase : TouchPhase::Cancelled);
    if (inside && !held_) tapped();
}

std::shared_ptr<Widget> Widget::clone() const {
    auto copy = std::make_shared<Widget>();
    copyTo(*copy);
    return copy;
}

void Widget::copyTo(Widget& copy) const {
    copy.name = name;
    copy.tag = tag;
    copy.setSize(size());
    copy.setAnchor(anchor());
    copy.setPosition(position());
    copy.setScale(scale());
    copy.setRotation(rotation());
    copy.setVisible(visible());
    copy.setColor(color());
    copy.setOpacity(opacity());
    copy.setDepth(depth());
    copy.setClipping(clipping());
    copy.setEnabled(enabled_);
    if (gray_) copy.setGray(true);
    if (touchIfAny()) copy.touch().margin = touchIfAny()->margin;
    for (const auto& child : children())
        if (const auto* widget = dynamic_cast<const Widget*>(child.get())) copy.add(widget->clone(), child->depth());
}
