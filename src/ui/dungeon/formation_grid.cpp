/*
 * Lets a finger drag a hero's picture from one formation slot to another. Every slot's touch
 * events run through follow(), with srcPos telling which slot is being dragged, if any. A drop on
 * another slot is only reported through `swapped`; the cards shown stay the same until show() is
 * called again.
 */
#include "ui/dungeon/formation_grid.h"

#include "config/tables.h"
#include "engine/layout/bind.h"
#include "engine/widget/image_view.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/one_by_one.h"

FormationGrid::FormationGrid(Widget& part) : dragged_(*inner::named<ImageView>(part, "Image_DragItem")) {
    for (int pos = 1; pos <= MAX_FORMATION_POS_NUM; ++pos) {
        // The slot has to be stored before listen(), which reads it from slots_.
        slots_[pos - 1] = inner::named(part, numbered("Panel_Hero", pos));
        listen(pos, &TouchArea::moved, TouchPhase::Moved);
        listen(pos, &TouchArea::ended, TouchPhase::Ended);
        listen(pos, &TouchArea::cancelled, TouchPhase::Cancelled);
    }
}

// Listens to the slot's touch area, as `onTouch` reports a finger that is lifted outside the slot as cancelled.
void FormationGrid::listen(int pos, Handler TouchArea::* handler, TouchPhase phase) {
    Handler& slots = slots_[pos - 1]->touch().*handler;
    // The slot's former handler is moved into the new one and called first, so the slot still
    // works as a button. It must already be set, as calling an empty std::function throws. The new
    // handler holds `this`, so the grid can't be copied or moved.
    slots = [this, pos, phase, asButton = std::move(slots)](const Touch& touch) {
        asButton(touch);
        follow(pos, touch, phase);
    };
}

void FormationGrid::show(const Cards& cards) {
    cards_ = cards;
    for (std::size_t i = 0; i < slots_.size(); ++i) showHero(*slots_[i], cards[i]);
}

void FormationGrid::follow(int pos, const Touch& touch, TouchPhase phase) {
    // The drag starts with the first movement, so a plain tap never shows the picture. An empty
    // slot leaves srcPos invalid and falls out at the next line, as do other slots' touches during
    // a drag.
    if (phase == TouchPhase::Moved && srcPos == INVALID_FORMATION_POS) setDragItem(pos);
    if (pos != srcPos) return;
    dragged_.setPosition(dragged_.parent()->toOwn(touch.place));
    if (phase != TouchPhase::Ended && phase != TouchPhase::Cancelled) return;
    // Ends the drag before the target is judged, so a drop outside, on the same slot or by
    // cancelling also restores the slot's opacity.
    endDrag();
    const int target = getFormationPos(touch.place);
    if (phase == TouchPhase::Cancelled || target == INVALID_FORMATION_POS || target == pos) return;
    stampIn(*slots_[target - 1]);
    if (swapped) swapped(pos, target);
}

void FormationGrid::setDragItem(int pos) {
    const HeroRow* row = g_CSVHashConfig.hero.find(cards_[pos - 1].type);
    if (!row) return;
    srcPos = pos;
    slots_[pos - 1]->setOpacity(0.4f);
    dragged_.setPicture(row->icon);
    dragged_.setVisible(true);
}

// Needs a running drag: with an invalid srcPos the index would lie before the first slot.
void FormationGrid::endDrag() {
    slots_[srcPos - 1]->setOpacity(1);
    srcPos = INVALID_FORMATION_POS;
    dragged_.setVisible(false);
}

int FormationGrid::getFormationPos(Vec2 screen) const {
    for (int pos = 1; pos <= MAX_FORMATION_POS_NUM; ++pos) {
        const Vec2 point = slots_[pos - 1]->toOwn(screen);
        const Size size = slots_[pos - 1]->size();
        if (point.x > 0 && point.y > 0 && point.x < size.width && point.y < size.height) return pos;
    }
    return INVALID_FORMATION_POS;
}
