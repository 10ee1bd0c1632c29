/*
 * Gathers the fingers on the map's node and decides with the first one whether it holds something
 * or may still be a tap; holds_ and isTap_ are never both true. Moves only overwrite a finger's
 * place. step() compares it with the place at the last step and either drags or moves the camera.
 */
#include "scene/map/map_touch.h"

#include <algorithm>
#include <cmath>

#include "engine/node/node.h"
#include "engine/node/stage.h"
#include "engine/node/touch.h"
#include "scene/map/map_camera.h"

namespace {

void tell(const auto& listener, auto... what) {
    if (listener) listener(what...);
}

}  // namespace

MapTouch::MapTouch(Node& area, MapCamera& camera) : area_(area), camera_(camera) {
    TouchArea& touch = area.touch();
    // The handlers capture `this`, so this object must stay where it is as long as the area can
    // call them.
    touch.began = [this](const Touch& finger) {
        down(finger);
        return true;
    };
    touch.moved = [this](const Touch& finger) {
        const auto known = std::ranges::find(fingers_, finger.id, &Finger::id);
        if (known != fingers_.end()) known->place = finger.place;
    };
    touch.ended = [this](const Touch& finger) { up(finger, false); };
    touch.cancelled = [this](const Touch& finger) { up(finger, true); };
    touch.watch = [this](const Touch& finger, TouchPhase phase) {
        if (phase == TouchPhase::Began || phase == TouchPhase::Moved) maybeTake(finger);
    };
    // Turned away from the hand, the wheel zooms in.
    touch.wheel = [this](Vec2 place, float amount) { camera_.wheel(place, -amount); };
}

void MapTouch::down(const Touch& touch) {
    fingers_.push_back({touch.id, touch.place, touch.place});
    if (fingers_.size() > 1 && !holds_ && isTap_) {
        isTap_ = false;
        tell(mapMoved);
    }
    if (fingers_.size() > 1) return;
    // Only the first finger can take hold; later ones return above and leave holds_ as it is.
    holds_ = pressed && pressed(touch.place);
    isTap_ = !holds_;
}

// A finger on a bubble or a button over the map belongs to that, until it moves or another finger is on the map: then
// it moves the map.
void MapTouch::maybeTake(const Touch& touch) {
    constexpr float leastMove = 24;
    const Vec2 way = touch.place - touch.start;
    // 20 across and 15 down make 25, which is enough; 20 and 10 make about 22, which is not.
    const bool moves = std::hypot(way.x, way.y) > leastMove;
    if ((!moves && fingers_.empty()) || area_.stage()->touchOwner(touch.id).get() == &area_) return;
    area_.stage()->handOver(touch.id, area_);
    isTap_ = false;
    tell(mapMoved);
}

void MapTouch::step() {
    // This also holds for an empty list, so front() below always has a finger.
    if (std::ranges::all_of(fingers_, [](const Finger& finger) { return finger.place == finger.before; })) return;
    if (holds_)
        tell(dragged, fingers_.front().place);
    else
        moveMap();
    for (auto& finger : fingers_) finger.before = finger.place;
}

void MapTouch::takeHold() {
    // Only a finger that could still be a tap may take hold; the listener hears of its place at
    // once, without waiting for a move.
    if (!rests()) return;
    holds_ = true;
    isTap_ = false;
    tell(dragged, fingers_.front().place);
}

void MapTouch::moveMap() {
    const Finger& first = fingers_.front();
    const bool moved = fingers_.size() == 1
                           ? camera_.pan(first.place - first.before)
                           : camera_.pinch({first.place, fingers_[1].place}, {first.before, fingers_[1].before});
    // As long as the camera reports no movement, the touch may still be a tap.
    if (moved && std::exchange(isTap_, false)) tell(mapMoved);
}

void MapTouch::up(const Touch& touch, bool cancelled) {
    // Moves since the last frame must count before the finger leaves the list, or a drag would end
    // short of where it was let go.
    step();
    const bool wasFirst = !fingers_.empty() && fingers_.front().id == touch.id;
    std::erase_if(fingers_, [&](const Finger& finger) { return finger.id == touch.id; });
    if (holds_ && wasFirst) {
        holds_ = false;
        tell(released);
    }
    if (!fingers_.empty()) return;
    camera_.released();
    // The flag is cleared even when the touch was cancelled, but then nobody hears of a tap.
    if (std::exchange(isTap_, false) && !cancelled) tell(tapped, touch.place);
}
