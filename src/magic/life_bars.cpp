/*
 * Draws each listed bar as a dark trough with a rim and, over it, the filled share from the left.
 */
#include "magic/life_bars.h"

#include <algorithm>

#include "engine/draw/renderer.h"

namespace {

constexpr Color trough{24, 14, 8, 220};
constexpr float rim = 1.5f;

}  // namespace

void LifeBars::draw(Renderer& renderer) {
    for (const auto& [middle, size, share, color] : bars_) {
        const Vec2 corner = middle - Vec2{size.width / 2, size.height / 2};
        // A width of 40 at a share of 0.25 fills 10; the clamp keeps odd shares inside the trough.
        const float filled = size.width * static_cast<float>(std::clamp(share, 0.0, 1.0));
        renderer.fill(world(), {corner - Vec2{rim, rim}, {size.width + 2 * rim, size.height + 2 * rim}}, trough);
        renderer.fill(world(), {corner, {filled, size.height}}, color);
    }
}
