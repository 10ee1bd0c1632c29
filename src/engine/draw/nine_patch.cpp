#include "engine/draw/nine_patch.h"

#include <algorithm>

#include "engine/draw/renderer.h"

void NinePatch::draw(Renderer& renderer, const Transform& world, Rect box, Color color) const {
    if (!texture || box.size.width <= 0 || box.size.height <= 0) return;
    const Size outer{box.size.width + 2 * margin, box.size.height + 2 * margin};
    const float edgeX = std::min(edges.x / density, outer.width / 2),
                edgeY = std::min(edges.y / density, outer.height / 2);
    const float x[] = {0, edgeX, outer.width - edgeX, outer.width};
    const float y[] = {0, edgeY, outer.height - edgeY, outer.height};
    const float u[] = {0, edges.x, source.size.width - edges.x, source.size.width};
    const float v[] = {source.size.height, source.size.height - edges.y, edges.y, 0};
    const Vec2 corner = box.origin - Vec2{margin, margin};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Size part{x[column + 1] - x[column], y[row + 1] - y[row]};
            if (part.width <= 0 || part.height <= 0) continue;
            renderer.sprite(
                *texture, world, {corner + Vec2{x[column], y[row]}, part},
                {source.origin + Vec2{u[column], v[row + 1]}, {u[column + 1] - u[column], v[row] - v[row + 1]}}, color);
        }
    }
}
