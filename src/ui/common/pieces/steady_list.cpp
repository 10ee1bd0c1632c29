/*
 * Holds back new rows until the list is at rest, then swaps them in around an anchor row. `offer`
 * stores them and the frame function calls `showWaiting` once `isInUse` is false. `keys_` tells
 * which rows stand in the view now, so old and new ones can be matched.
 */
#include "ui/common/pieces/steady_list.h"

#include <algorithm>
#include <memory>
#include <unordered_set>

#include "engine/layout/ui.h"
#include "engine/node/stage.h"

SteadyList::SteadyList(Ui& ui, ListView& list, std::string_view rowLayout) : view(list) {
    if (const Element* row = ui.element(rowLayout)) view.setRowModel(std::make_shared<const Element>(*row));
    view.eachFrame(whileAlive(life_, [this](double) {
        // Checked before the place is noted below, as `isInUse` detects gliding by comparing it
        // with the last frame's.
        if (waiting_ && !isInUse()) showWaiting();
        scrolledBefore_ = view.scrolled();
    }));
}

void SteadyList::startAnew() {
    // Rows still waiting belong to the old subject and must not appear later.
    waiting_.reset();
    keys_.clear();
    view.clear();
    view.scrollTo(0);
    scrolledBefore_ = 0;
}

void SteadyList::offer(Rows rows) {
    // A newer offer replaces one that still waits.
    waiting_ = std::move(rows);
    // An empty list has no place to keep, so it is filled at once, even under a finger.
    if (keys_.empty()) showWaiting();
}

bool SteadyList::isInUse() const {
    const Stage* stage = view.stage();
    const auto isOnIt = [&](const Touch& touch) {
        const auto owner = stage->touchOwner(touch.id);
        return owner && owner->isBelow(view);
    };
    return view.scrolled() != scrolledBefore_ || (stage && std::ranges::any_of(stage->touches(), isOnIt));
}

// The first row in sight that is still among the items.
std::optional<SteadyList::Anchor> SteadyList::anchorAmong(const std::vector<std::uint64_t>& keys) const {
    // At the top there is no anchor, so new rows come into sight.
    if (view.scrolled() <= 0) return std::nullopt;
    // Positions count upwards: with content 1000 high and scrolled by 300, the edge is at 700. A
    // row 100 high with its bottom at 650 is partly in sight, and 50 of it lie above the edge.
    const float upperEdge = view.content().size().height - view.scrolled();
    for (std::size_t i = 0; i < keys_.size(); ++i) {
        const Widget* row = view.rowIfShown(i);
        if (!row) continue;
        const float bottom = row->position().y - row->anchor().y * row->size().height;
        const auto stays = std::ranges::find(keys, keys_[i]);
        if (bottom < upperEdge && stays != keys.end())
            return Anchor{static_cast<std::size_t>(stays - keys.begin()), bottom + row->size().height - upperEdge};
    }
    return std::nullopt;
}

void SteadyList::showWaiting() {
    // Needs rows to be waiting; both callers see to that.
    Rows rows = *std::exchange(waiting_, std::nullopt);
    // Must come before `showRows`, while the old rows still have their places.
    const std::optional<Anchor> anchor = anchorAmong(rows.keys);
    const std::unordered_set<std::uint64_t> known(keys_.begin(), keys_.end());
    keys_ = rows.keys;
    view.showRows(std::move(rows.keys), std::move(rows.fill));
    if (!anchor) return;

    // A row has its true height once it has been filled: new ones above the anchor would push it down later.
    for (std::size_t i = 0; i < anchor->index; ++i)
        if (!known.contains(keys_[i])) view.row(i);
    view.scrollToRow(anchor->index);
    // Restores the part of the anchor row that was cut off at the upper edge.
    view.scrollTo(view.scrolled() + anchor->above);
    scrolledBefore_ = view.scrolled();
}
