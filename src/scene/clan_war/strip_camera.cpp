/*
 * Turns touches into movement of the strip. The touch handlers mostly just record where the
 * fingers are; once a frame, step applies what has changed, measures the speed of the pan and,
 * when the last finger has gone, lets the strip glide on. Each new position passes through
 * limited.
 */
#include "scene/clan_war/strip_camera.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/node/action.h"
#include "engine/node/node.h"
#include "engine/node/stage.h"
#include "engine/node/touch.h"

namespace {

constexpr std::string_view scrolling = "scroll";
constexpr float smallest = 0.5f, largest = 4;
constexpr float leastMove = 6;                    // a finger that trembles still taps
constexpr float roomAbove = 70, roomBelow = 130;  // the first and the last castle clear the panels
constexpr float wheelNotch = 120;
constexpr float glideFading = 4, slowestGlide = 20;  // each second

float squaredDistance(Vec2 a, Vec2 b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

}  // namespace

// The handlers capture this camera, so it must live as long as the window calls them.
StripCamera::StripCamera(Node& window, Node& strip) : strip_(strip) {
    TouchArea& touch = window.touch();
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
    touch.wheel = [this](Vec2, float amount) {
        halt();
        pan(-amount * wheelNotch);
    };
    window.eachFrame([this](double seconds) { step(seconds); });
}

void StripCamera::showTop() {
    halt();
    // Far below any allowed place, even at the largest scale, so limited lifts the strip just
    // until its top shows.
    strip_.setPosition(limited({strip_.position().x, -strip_.size().height * largest}));
}

void StripCamera::centreOn(Vec2 point, float seconds) {
    halt();
    // In a window 800 high, at scale 2, a point at height 1000 needs the strip at 400 - 2000 =
    // -1600.
    const Vec2 target = limited(Vec2{designSize.width, designSize.height} * 0.5f - point * strip_.scale().x);
    if (seconds > 0)
        strip_.run(moveTo(seconds, target).eased(Ease::ExpoInOut), scrolling);
    else
        strip_.setPosition(target);
}

void StripCamera::halt() {
    strip_.stop(scrolling);
    speed_ = 0;
}

// A strip that is narrower than the window stands in its middle, one that is shorter stands at its top.
Vec2 StripCamera::limited(Vec2 position) const {
    const float scale = strip_.scale().x;
    const float spare = designSize.width - strip_.size().width * scale;
    const float lowest = designSize.height - strip_.size().height * scale - roomAbove;
    return {spare > 0 ? spare / 2 : std::clamp(position.x, spare, 0.0f),
            std::max(std::min(position.y, roomBelow), lowest)};
}

void StripCamera::down(const Touch& touch) {
    // A second finger rules out a tap until all are lifted.
    bgIsMoved = !fingers_.empty();
    fingers_.push_back({touch.id, touch.place, touch.place});
    speed_ = 0;
}

void StripCamera::up(const Touch& touch, bool cancelled) {
    // Applies the last movement before the finger is forgotten; otherwise a quick swipe within one
    // frame would count as a tap.
    followFingers();
    std::erase_if(fingers_, [&](const Finger& finger) { return finger.id == touch.id; });
    if (fingers_.empty() && !bgIsMoved && !cancelled && tapped) tapped(touch.place);
}

void StripCamera::followFingers() {
    if (fingers_.empty()) return;
    const Finger& first = fingers_.front();
    // The earlier place is kept, so small moves add up: 4 and 4 more make 8, which passes the
    // threshold and is panned in full.
    if (!bgIsMoved && squaredDistance(first.place, first.before) < leastMove * leastMove) return;
    bgIsMoved = true;
    strip_.stop(scrolling);
    if (fingers_.size() == 1)
        pan(first.place.y - first.before.y);
    else
        pinch(first, fingers_[1]);
    // Third fingers are updated too, so none causes a jump when it becomes one of the first two.
    for (Finger& finger : fingers_) finger.before = finger.place;
}

void StripCamera::pan(float distance) {
    strip_.setPosition(limited(strip_.position() + Vec2{0, distance}));
    panned_ += distance;
}

// The point between the two fingers stays between them.
void StripCamera::pinch(const Finger& first, const Finger& second) {
    const float earlier = squaredDistance(first.before, second.before), before = strip_.scale().x;
    // Fingers almost on one spot would make the division below explode.
    if (earlier < 1) return;
    const float scale = std::clamp(before * squaredDistance(first.place, second.place) / earlier, smallest, largest);
    const Vec2 held = (first.before + second.before) * 0.5f - strip_.position();
    strip_.setScale(scale);
    // Held at 200 from a strip at 0, going from scale 1 to 1.5 puts the strip at 200 - 300 = -100.
    strip_.setPosition(limited((first.place + second.place) * 0.5f - held * (scale / before)));
}

void StripCamera::step(double elapsed) {
    const auto seconds = static_cast<float>(elapsed);
    if (seconds <= 0) return;
    followFingers();
    if (!fingers_.empty()) {
        // A finger that rests halves the speed on each frame, so lifting it later starts no glide.
        speed_ = std::lerp(speed_, panned_ / seconds, 0.5f);
    } else if (std::abs(speed_) > slowestGlide) {
        pan(speed_ * seconds);
        // The exponential fades alike at any frame rate: from 1000 a second, the glide ends after
        // about one second.
        speed_ *= std::exp(-glideFading * seconds);
    }
    panned_ = 0;
}
