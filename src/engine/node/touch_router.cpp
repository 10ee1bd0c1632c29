/*
 * Gives a finger to one node at most and tells that node what becomes of it. A finger that comes
 * down is offered to the nodes under it from front to back, and the first whose `began` answers
 * true owns it; watchers met on the way, and those above the owner in the tree, listen along.
 * `touches_` and `holds_` gain and lose their entries together, matched by id. Handlers may end
 * fingers or drop nodes, so nodes are held weakly and entries are looked up again after handlers
 * have run.
 */
#include "engine/node/touch_router.h"

#include <algorithm>
#include <cmath>

#include "engine/node/node.h"

namespace {
// Handlers are copied before they are called, as they may replace themselves or drop their node.
template <class Handler, class... Args>
void tell(const std::shared_ptr<Node>& node, Handler TouchArea::* which, const Args&... args) {
    if (!node || !node->touchIfAny()) return;
    if (const auto handler = node->touchIfAny()->*which) handler(args...);
}

// Owning pointers, gathered before a watcher is told, so a handler that changes the tree can't
// break the walk upwards.
std::vector<std::shared_ptr<Node>> allAbove(const Node& node) {
    std::vector<std::shared_ptr<Node>> all;
    for (Node* above = node.parent(); above; above = above->parent()) all.push_back(above->shared_from_this());
    return all;
}

bool onStage(const std::shared_ptr<Node>& node) { return node && node->stage() && node->touchIfAny(); }

// The node must have a touch area.
bool covers(const Node& node) {
    const TouchArea& area = *node.touchIfAny();
    return area.began && !(area.letsThrough && area.letsThrough());
}
}  // namespace

// `hits` replaces the margin, too. Otherwise the margin counts in the node's own units: width 100
// and margin 10 accept x from -10 to 110, both included.
bool TouchArea::reaches(const Node& node, Vec2 place) const {
    if (hits) return hits(place);
    const Vec2 own = node.toOwn(place);
    const auto [width, height] = node.size();
    return own.x >= -margin && own.y >= -margin && own.x <= width + margin && own.y <= height + margin;
}

Touch* TouchRouter::find(int id) {
    const auto found = std::ranges::find(touches_, id, &Touch::id);
    return found == touches_.end() ? nullptr : &*found;
}

TouchRouter::Hold* TouchRouter::hold(int id) {
    const auto found = std::ranges::find(holds_, id, &Hold::id);
    return found == holds_.end() ? nullptr : &*found;
}

std::shared_ptr<Node> TouchRouter::owner(int id) const {
    const auto found = std::ranges::find(holds_, id, &Hold::id);
    return found == holds_.end() ? nullptr : found->owner.lock();
}

bool TouchRouter::isStrayTap(Vec2 place) const {
    const Vec2 off = place - lastTap_.place;
    if (lastTap_.secondsLeft <= 0 || std::hypot(off.x, off.y) > doubleTapReach) return false;
    if (lastTap_.isUsedUp) return true;
    // Asks at the first tap's place, not at the new finger's, so that a small shift between the
    // two doesn't count as a change.
    auto now = frontFirst_(lastTap_.place);
    std::erase_if(now, [](const TouchHit& hit) { return !covers(*hit.node); });
    const auto isSame = [](const auto& before, const TouchHit& hit) { return before.lock() == hit.node; };
    // Stray unless the nodes asked then still lead the list in the same order. After A, B were
    // asked, a present A, B, C is fine; W, A, B with a new window W is stray, and so is a list
    // without A.
    return std::ranges::mismatch(lastTap_.asked, now, isSame).in1 != lastTap_.asked.end();
}

void TouchRouter::down(int id, Vec2 place) {
    if (find(id)) finish(id, TouchPhase::Cancelled);  // the machine has not told when it went up
    // No entry is made, so later moves and the end of this finger are ignored as well.
    if (isStrayTap(place)) return;
    touches_.push_back({id, place, place, place});
    holds_.push_back({id, {}, {}, {}});
    offer(id, frontFirst_(place));
}

void TouchRouter::offer(int id, const std::vector<TouchHit>& candidates) {
    for (const auto& [node, priority, depth] : candidates) {
        if (!onStage(node) || !node->touchIfAny()->enabled) continue;  // a node asked before may have changed the tree
        startWatching(id, node);
        Hold* held = hold(id);
        // The watcher just told may have ended the finger or handed it over.
        if (!held || held->owner.lock()) return;
        // Noted before `began` runs, so the list holds those that declined and, last, the one that
        // took the finger.
        if (covers(*node)) held->asked.push_back(node);
        const auto began = node->touchIfAny() ? node->touchIfAny()->began : nullptr;
        if (!began || !began(Touch(*find(id)))) continue;

        Hold* own = hold(id);
        if (!own || own->owner.lock()) return;  // `began` has handed the finger on
        own->owner = node;
        // Nodes above the owner watch only once the finger is taken; one that already watches
        // isn't told `Began` twice.
        for (const auto& above : allAbove(*node)) startWatching(id, above);
        return;
    }
}

void TouchRouter::startWatching(int id, const std::shared_ptr<Node>& node) {
    Hold* held = hold(id);
    const TouchArea* area = node->touchIfAny();
    if (!held || !area || !area->watch || !area->enabled) return;
    if (std::ranges::any_of(held->watchers, [&](const auto& each) { return each.lock() == node; })) return;
    held->watchers.push_back(node);
    const auto watch = area->watch;
    watch(Touch(*find(id)), TouchPhase::Began);
}

void TouchRouter::tellWatchers(const Hold& held, const Touch& touch, TouchPhase phase) {
    // A copy, since a handler may end the finger and with it the `Hold` this list belongs to.
    const auto watchers = held.watchers;
    for (const auto& watcher : watchers)
        if (const auto node = watcher.lock(); onStage(node)) tell(node, &TouchArea::watch, touch, phase);
}

void TouchRouter::move(int id, Vec2 place) {
    Touch* touch = find(id);
    if (!touch || touch->place == place) return;
    touch->previous = touch->place;
    touch->place = place;
    const Touch told = *touch;
    leaveGone();
    if (const Hold* held = hold(id)) tellWatchers(*held, told, TouchPhase::Moved);
    // The owner is looked up after the watchers have run: a list that takes the finger over while
    // watching gets this very move.
    tell(owner(id), &TouchArea::moved, told);
}

void TouchRouter::finish(int id, TouchPhase phase) {
    if (!find(id)) return;
    leaveGone();
    // A `cancelled` sent by `leaveGone` may have finished this finger already.
    if (!find(id)) return;
    const Touch told = *find(id);
    const Hold held = *hold(id);
    // Forgotten before anybody is told, so a handler that finishes the same finger again changes
    // nothing.
    std::erase_if(touches_, [id](const Touch& touch) { return touch.id == id; });
    std::erase_if(holds_, [id](const Hold& each) { return each.id == id; });
    const Vec2 way = told.place - told.start;
    // Measured from start to end: a way of (24, 32) is 40 long and still a tap.
    const bool isTap = phase == TouchPhase::Ended && std::hypot(way.x, way.y) <= doubleTapReach;
    // Recorded before `ended` is told, so that `useUpTap` called in there marks this tap. A drag
    // or a cancelled finger leaves 0 seconds, and no second half is awaited.
    lastTap_ = {told.start, held.asked, isTap ? doubleTapSeconds : 0};
    tellWatchers(held, told, phase);
    tell(held.owner.lock(), phase == TouchPhase::Ended ? &TouchArea::ended : &TouchArea::cancelled, told);
}

void TouchRouter::handOver(int id, Node& next) {
    const auto taker = next.shared_from_this();
    if (!find(id) || owner(id) == taker) return;
    release(id);
    Hold* held = hold(id);
    // The old owner's `cancelled` may have ended the finger. From here on the taker owns it,
    // whatever its `began` answers.
    if (!held) return;
    held->owner = taker;
    const Touch told = *find(id);
    if (taker->touchIfAny())
        if (const auto began = taker->touchIfAny()->began) began(told);
}

// The finger must be known. Its owner is cleared first, so `cancelled` already finds it free; the
// touch itself stays.
void TouchRouter::release(int id) {
    Hold* held = hold(id);
    const auto before = held->owner.lock();
    held->owner.reset();
    const Touch told = *find(id);
    tell(before, &TouchArea::cancelled, told);
}

void TouchRouter::cancelAll() {
    const auto touches = touches_;
    for (const Touch& touch : touches) {
        if (!hold(touch.id)) continue;
        const Hold held = *hold(touch.id);
        // Emptied before handlers run and told from the copy, so whoever starts watching during
        // them isn't dropped afterwards.
        hold(touch.id)->watchers.clear();
        release(touch.id);
        tellWatchers(held, touch, TouchPhase::Cancelled);
    }
}

void TouchRouter::leaveGone() {
    // Counted by index, as `release` runs handlers that may change `touches_`.
    for (std::size_t i = 0; i < touches_.size(); ++i) {
        const int id = touches_[i].id;
        if (const auto node = owner(id); node && !node->stage()) release(id);
    }
}

// The wheel goes to the front-most that scrolls; a window without a list still covers the map behind it.
void TouchRouter::wheel(Vec2 place, float amount) {
    for (const auto& [front, priority, depth] : frontFirst_(place)) {
        if (!front->touchIfAny()->wheel && !covers(*front)) continue;
        for (Node* node = front.get(); node; node = node->parent()) {
            if (!node->touchIfAny() || !node->touchIfAny()->wheel) continue;
            return tell(node->shared_from_this(), &TouchArea::wheel, place, amount);
        }
        // Reached when a covering node has no `wheel` on itself or above it: the turn is
        // swallowed.
        return;
    }
}
