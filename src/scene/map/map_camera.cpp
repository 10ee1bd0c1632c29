#include "scene/map/map_camera.h"

#include <algorithm>
#include <cmath>

#include "common/constants_map.h"
#include "engine/node/node.h"
#include "engine/node/stage.h"

namespace {

constexpr float leastMove = 5, slowing = 300;  // a glide loses this much speed every frame
constexpr double glideTime = 0.3, wheelPace = 0.02;
constexpr int wheelSteps = 10;

bool isSmall(Vec2 move) { return std::abs(move.x) < leastMove && std::abs(move.y) < leastMove; }

float squaredDistance(std::array<Vec2, 2> points) {
    const Vec2 between = points[0] - points[1];
    return between.x * between.x + between.y * between.y;
}

// Keeps a map of the given length over the window; `place` is where its anchor stands. One that is too short sticks to
// the far side.
float covering(float place, float length, float anchor, float window) {
    return std::max(std::min(place, length * anchor), window - length + length * anchor);
}

float towards(float speed, float direction) { return direction < 0 ? -speed : direction > 0 ? speed : 0; }

}  // namespace

Vec2 MapCamera::sizeOnScreen() const {
    return {map_.size().width * map_.scale().x, map_.size().height * map_.scale().y};
}

Vec2 MapCamera::origin() const {
    const Vec2 size = sizeOnScreen();
    return map_.position() - Vec2{size.x * map_.anchor().x, size.y * map_.anchor().y};
}

// Moves the map as far as its edges allow, and returns how far that was.
Vec2 MapCamera::moved(Vec2 distance) {
    const Vec2 size = sizeOnScreen(), wanted = map_.position() + distance;
    const Vec2 place{covering(wanted.x, size.x, map_.anchor().x, designSize.width),
                     covering(wanted.y, size.y, map_.anchor().y, designSize.height)};
    map_.setPosition(place);
    return {place.x == wanted.x ? distance.x : 0, place.y == wanted.y ? distance.y : 0};
}

bool MapCamera::pan(Vec2 finger) {
    if (!panning_) {
        panning_ = true;
        if (gliding()) panned_ = {};
        glideLeft_ = 0;
    }
    if (isSmall(finger)) return false;
    if (justPinched_) {
        justPinched_ = false;
        return false;
    }
    panned_ = panned_ + moved(finger);
    return true;
}

bool MapCamera::pinch(std::array<Vec2, 2> fingers, std::array<Vec2, 2> before) {
    const float now = squaredDistance(fingers), earlier = squaredDistance(before);
    if (!enableMapScale || earlier < 1) return false;
    justPinched_ = true;

    Vec2 shift = (fingers[0] + fingers[1] - before[0] - before[1]) * 0.5f;
    if (isSmall(shift)) shift = {};
    const Vec2 middle = (fingers[0] + fingers[1]) * 0.5f, corner = origin(), size = sizeOnScreen();
    const Vec2 held = middle - corner - shift;  // what lay under the fingers stays under them
    map_.setAnchor({held.x / size.x, held.y / size.y});
    map_.setPosition(middle);
    moved({});
    const float scale = map_.scale().x + (now - earlier) / earlier / 3;
    map_.setScale(std::clamp(scale, smallest, largest));
    return true;
}

void MapCamera::released() {
    if (panning_ && panTime_ > 0) {
        speed_ = {std::abs(panned_.x) / static_cast<float>(panTime_),
                  std::abs(panned_.y) / static_cast<float>(panTime_)};
        glideLeft_ = glideTime;
    }
    panning_ = false;
    panTime_ = 0;
}

void MapCamera::step(double seconds) {
    if (panning_) panTime_ += seconds;
    if (gliding()) {
        const Vec2 distance = speed_ * static_cast<float>(seconds);
        moved({towards(distance.x, panned_.x), towards(distance.y, panned_.y)});
        speed_ = {std::max(0.0f, speed_.x - slowing), std::max(0.0f, speed_.y - slowing)};
        glideLeft_ -= seconds;
        if (!gliding()) panned_ = {};
    }
    for (wheel_.until -= seconds; wheel_.stepsLeft > 0 && wheel_.until <= 0; wheel_.until += wheelPace) wheelStep();
}

// The wheel pinches with two fingers of its own, one above and one below the pointer.
void MapCamera::wheel(Vec2 pointer, float amount) {
    wheel_ = {.pointer = pointer, .amount = amount, .distance = 60, .stepsLeft = wheelSteps, .until = wheelPace};
}

void MapCamera::wheelStep() {
    const auto fingers = [&] {
        return std::array{wheel_.pointer + Vec2{0, wheel_.distance}, wheel_.pointer - Vec2{0, wheel_.distance}};
    };
    const auto before = fingers();
    wheel_.distance = std::max(1.0f, wheel_.distance - 1.5f * wheel_.amount);
    pinch(fingers(), before);
    if (--wheel_.stepsLeft == 0) justPinched_ = false;
}

void MapCamera::moveBGto(Vec2 screenPoint) {
    mapCamerTo({designSize.width / 2 - screenPoint.x, designSize.height / 2 - screenPoint.y});
    fixBGPosition();
}

void MapCamera::mapCamerTo(Vec2 distance) { map_.setPosition(map_.position() + distance); }

// Moves the map back over the whole window. If it is too small, the gap stays at the right or the top.
void MapCamera::fixBGPosition() {
    const Vec2 corner = origin(), size = sizeOnScreen();
    const auto gap = [](float low, float length, float window) {
        return low > 0 ? -low : low + length < window ? window - low - length : 0;
    };
    mapCamerTo({gap(corner.x, size.x, designSize.width), gap(corner.y, size.y, designSize.height)});
}
