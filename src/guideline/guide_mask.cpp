/*
 * Shows one target by darkening what lies around it, with an arrow and a pulsing light. `pointAt`
 * takes the target's present place and sets hole, arrow and light from it; `update` runs the clock
 * `seconds_` and the darkness; `draw` builds the shade and the rim out of bands of colour round
 * the hole. When the target goes, `hole_` keeps its last place, so that the darkness can fade out
 * around it.
 */
#include "guideline/guide_mask.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/draw/renderer.h"
#include "engine/layout/ui.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"

namespace {

// `leastSide` keeps half of each side, at least 38, above `cornerRadius`; `drawBand` needs this,
// or its corners would cross over.
constexpr float room = 8, leastSide = 76, cornerRadius = 20;
constexpr float bobbing = 50;  // how far the arrow travels
constexpr float fadeSeconds = 0.2f;
constexpr float pi = std::numbers::pi_v<float>;
constexpr Color shade{12, 7, 3, 160}, rim{255, 215, 90, 255};

// A target of 40 by 100 gives a hole of 76 by 116, about the same centre.
Rect withRoom(Rect target) {
    const Size size{std::max(target.size.width + 2 * room, leastSide),
                    std::max(target.size.height + 2 * room, leastSide)};
    return {target.centre() - Vec2{size.width / 2, size.height / 2}, size};
}

Color faded(Color color, float share) {
    color.a = static_cast<unsigned char>(color.a * share);
    return color;
}

// A line around the rounded hole, at a distance from it.
struct Outline {
    float distance;
    Color color;
};

// Fills the space between two outlines, with the colour running from one to the other.
void drawBand(Renderer& renderer, Rect hole, Outline inner, Outline outer) {
    constexpr int pointsEachCorner = 7, points = 4 * pointsEachCorner;
    const Vec2 reach{hole.size.width / 2 - cornerRadius, hole.size.height / 2 - cornerRadius};
    const auto cornerOf = [&](int point, Outline outline) {
        const int quarter = point % points / pointsEachCorner;
        // Seven points share a quarter turn, 15 degrees apart. Point 6 and point 7 both stand at
        // 90 degrees but round different pivots, which makes the straight edge between two
        // corners; point 28 wraps round to point 0 and closes the ring.
        const float angle = (quarter + static_cast<float>(point % pointsEachCorner) / (pointsEachCorner - 1)) * pi / 2;
        const Vec2 pivot{quarter == 0 || quarter == 3 ? reach.x : -reach.x, quarter < 2 ? reach.y : -reach.y};
        const Vec2 outwards{std::cos(angle), std::sin(angle)};
        return Corner{hole.centre() + pivot + outwards * (cornerRadius + outline.distance), outline.color, {}};
    };
    for (int point = 0; point < points; ++point)
        renderer.quad(nullptr, {cornerOf(point, inner), cornerOf(point, outer), cornerOf(point + 1, outer),
                                cornerOf(point + 1, inner)});
}

}  // namespace

ArrowSide arrowSideFor(Vec2 target) {
    if (target.y < 0.2f * designSize.height) return ArrowSide::Above;
    if (target.y > 0.8f * designSize.height) return ArrowSide::Below;
    return target.x <= designSize.width / 2 ? ArrowSide::Right : ArrowSide::Left;
}

GuideMask::GuideMask(Ui& ui) : ui_(ui), light_(make<Sprite>()), arrow_(make<Sprite>(ui.picture("Arrow.png"))) {
    pointAt({});
}

void GuideMask::begin(const GuideActionDesc& desc) {
    light_.setPicture(ui_.picture(desc.maskFileName));
    side_ = desc.indicatorDir;
    darkens_ = !desc.noMask;
    // `darkness_` isn't reset, so going from one target to the next doesn't start the fade anew.
    seconds_ = 0;
}

void GuideMask::pointAt(std::optional<Rect> target) {
    lit_ = target ? std::optional(withRoom(*target)) : std::nullopt;
    light_.setVisible(lit_.has_value());
    arrow_.setVisible(lit_.has_value());
    if (!lit_) return;
    hole_ = *lit_;
    moveArrow();
    pulse();
}

void GuideMask::update(double seconds) {
    seconds_ += seconds;
    // A full fade takes 0.2 seconds: a frame of 0.05 moves the darkness by a quarter.
    const float change = static_cast<float>(seconds) / fadeSeconds;
    darkness_ = std::clamp(darkness_ + (lit_ && darkens_ ? change : -change), 0.0f, 1.0f);
}

void GuideMask::moveArrow() {
    struct Way {
        Vec2 outwards;
        float turned;  // the picture points down
    };
    constexpr Way ways[] = {{{0, 1}, 0}, {{0, -1}, 180}, {{1, 0}, 90}, {{-1, 0}, -90}};  // by ArrowSide
    const auto [outwards, turned] = ways[static_cast<int>(side_.value_or(arrowSideFor(hole_.centre())))];
    // Swings once a second: 1 at 0.25 seconds, with the arrow against the hole, and 0 at 0.75,
    // with it 50 further out.
    const float nearness = 0.5f + 0.5f * std::sin(2 * pi * static_cast<float>(std::fmod(seconds_, 1)));
    const float toEdge = (outwards.x != 0 ? hole_.size.width : hole_.size.height) / 2;
    arrow_.setPosition(hole_.centre() + outwards * (toEdge + arrow_.size().height / 2 + bobbing * (1 - nearness)));
    arrow_.setRotation(turned);
    arrow_.setScale(1 - 0.1f * nearness);
}

void GuideMask::pulse() {
    const float done = static_cast<float>(std::fmod(seconds_, 1));
    light_.setPosition(hole_.centre());
    light_.setScale(scaleInto(light_.size(), hole_.size) * (0.4f + 0.6f * done));
    // 0 at both ends of the second, which hides the jump of the scale from 1 back to 0.4.
    light_.setOpacity(0.35f * std::sin(pi * done));
}

void GuideMask::draw(Renderer& renderer) {
    constexpr float softEdge = 14, beyondTheScreen = 2 * designSize.width;
    if (darkness_ > 0) {
        const Color dark = faded(shade, darkness_);
        drawBand(renderer, hole_, {0, faded(shade, 0)}, {softEdge, dark});
        drawBand(renderer, hole_, {softEdge, dark}, {beyondTheScreen, dark});
    }
    // The rim goes at once with the target, while the darkness above still fades.
    if (!lit_) return;
    drawBand(renderer, hole_, {-1, faded(rim, 0)}, {0, rim});
    drawBand(renderer, hole_, {0, rim}, {3, rim});
    drawBand(renderer, hole_, {3, faded(rim, 0.6f)}, {softEdge, faded(rim, 0)});
}
