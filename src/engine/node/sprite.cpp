/*
 * Draws pictures, partly shown pictures and plain boxes in a node's own space. `Node::visit` sets
 * `shownColor_` before it calls `draw`, and `world` supplies the place, so the code here deals
 * only with shapes and texture coordinates.
 */
#include "engine/node/sprite.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/draw/renderer.h"

void Sprite::setPicture(Picture picture) {
    picture_ = std::move(picture);
    // An empty picture leaves the size as it was.
    if (picture_) setSize(picture_.size);
}

void Sprite::draw(Renderer& renderer) {
    if (picture_) picture_.draw(renderer, world(), {{}, size()}, shownColor_, flipX_, flipY_);
}

void Progress::setShare(float share) { share_ = share > 0 ? std::min(share, 1.0f) : 0; }  // 0 / 0 counts as 0

// A fan around the middle, with its corners on the edge of the picture.
void Progress::draw(Renderer& renderer) {
    if (!picture() || share_ <= 0) return;
    if (share_ >= 1) return Sprite::draw(renderer);
    const Picture& shown = picture();
    const Size whole = shown.texture->size();
    // Turns a share of a full turn into a point on the edge: 0 is the top middle, 0.125 the upper
    // left corner, 0.25 the left middle. A negative turn stands for the middle itself.
    const auto corner = [&](float turn) -> Corner {
        const float angle = turn * -2 * std::numbers::pi_v<float>;
        const Vec2 way{std::sin(angle), std::cos(angle)};
        // Dividing by the longer side of the direction stretches it from the circle to the square.
        const float reach = turn < 0 ? 0 : 0.5f / std::max(std::abs(way.x), std::abs(way.y));
        const Vec2 place{0.5f + way.x * reach, 0.5f + way.y * reach};
        const Vec2 own{shown.part.origin.x + place.x * shown.part.size.width,
                       shown.part.origin.y + place.y * shown.part.size.height};
        // `own` is measured in the picture's size and is scaled to the node's, which may differ.
        // The texture counts its rows the other way, hence 1 - `place.y`.
        return {world().apply({own.x * size().width / shown.size.width, own.y * size().height / shown.size.height}),
                shownColor_,
                {(shown.source.origin.x + place.x * shown.source.size.width) / whole.width,
                 (shown.source.origin.y + (1 - place.y) * shown.source.size.height) / whole.height}};
    };
    float from = 0;
    for (const float edge : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {  // the turns at which the fan reaches a corner
        // Each triangle ends at a corner at the latest, as its straight side would otherwise cut
        // that corner off. A share of 0.5 gives three: 0 to 0.125, to 0.375, to 0.5.
        const float to = std::min(edge, share_);
        const Corner fan[]{corner(-1), corner(from), corner(to)};
        renderer.triangles(shown.texture.get(), fan, 3);
        if (share_ <= edge) return;
        from = to;
    }
}

void ColorBox::draw(Renderer& renderer) { renderer.fill(world(), {{}, size()}, shownColor_); }
