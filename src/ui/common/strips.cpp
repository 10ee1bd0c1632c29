/*
 * Provides a horizontal strip whose items can be tapped or pulled out upwards, and a list that
 * takes new rows at the top. In the strip pull() sees the touches of an item: lifted_ is the copy
 * that follows the finger, pulled_ keeps such a touch from counting as a tap, and handedOut_ makes
 * the rest of it be ignored.
 */
#include "ui/common/strips.h"

#include <algorithm>
#include <cmath>

#include "engine/node/action.h"

namespace {
constexpr float padding = 10, startsToPull = 10;
}

JQTableView::JQTableView(Ui& ui) : ListView(ui) {
    setAcross(true);
    setGap({padding, padding});
}

void JQTableView::appendItem(std::shared_ptr<Widget> item) {
    Widget& added = append(std::move(item));
    added.onTap = [this, tag = added.tag] {
        const auto call = touchCallBack;
        if (call && !pulled_) call(tag);
    };
    added.onTouch = [this, &added](const Touch& touch, TouchPhase phase) { pull(added, touch, phase); };
}

void JQTableView::removeChildByTag(int tag) {
    if (const Widget* item = getChildByTag(tag)) removeRow(static_cast<std::size_t>(indexOf(*item)));
}

// An item that is pulled upwards follows the finger; past half its height it leaves the strip.
void JQTableView::pull(Widget& item, const Touch& touch, TouchPhase phase) {
    // Reset only when a touch begins, so pulled_ still holds when the tap handler asks for it at
    // the end.
    if (phase == TouchPhase::Began) pulled_ = handedOut_ = false;
    if (handedOut_) return;
    const Vec2 way = touch.place - touch.start;
    // 12 up and 5 aside starts a pull, 12 up and 20 aside doesn't. Once the item is lifted, the
    // direction no longer matters.
    const bool pulled = phase == TouchPhase::Moved && (lifted_ || (way.y > startsToPull && way.y > std::abs(way.x)));
    if (!pulled) return putBack(item);
    if (way.y <= item.size().height / 2) return lift(item, std::max(way.y, 0.0f));
    // Must precede the callback, which may remove the item that putBack() still changes.
    putBack(item);
    pulled_ = handedOut_ = true;
    if (const auto call = pulledOut) call(item.tag, touch);
}

void JQTableView::lift(Widget& item, float height) {
    if (!lifted_) {
        pulled_ = true;
        lifted_ = item.clone();
        lifted_->setScale(item.scale());
        parent()->add(lifted_, depth() + 1);
        // The original is only made transparent, so it keeps its place in the strip.
        item.setOpacity(0);
    }
    // The copy hangs in the parent, so the item's position is converted from the content's
    // coordinates.
    lifted_->setPosition(parent()->toOwn(content().toWorld(item.position())) + Vec2{0, height});
}

void JQTableView::putBack(Widget& item) {
    if (!lifted_) return;
    std::exchange(lifted_, nullptr)->removeFromParent();
    item.setOpacity(1);
}

JQListView::JQListView(Ui& ui) : ListView(ui) { setGap({padding, padding}); }

void JQListView::appendItem(std::shared_ptr<Widget> item, bool fadesIn) {
    // Measured first, because insert() takes the item over.
    const float added = item->size().height + padding;
    Widget& row = insert(0, std::move(item));
    // During a drag a row 60 high moves the scroll on by 70 with its padding, but not past the
    // end; otherwise the list jumps to the new row.
    scrollTo(dragging() ? std::min(scrolled() + added, furthest()) : 0);  // nothing moves under a finger
    if (!fadesIn) return;
    row.setOpacity(100 / 255.0f);
    row.run(fadeTo(1, 1));
}
