#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/draw/nine_patch.h"
#include "engine/draw/texture.h"
#include "engine/layout/theme.h"

namespace {

constexpr float middle = 40;  // units between the edges, for the run of colours from top to bottom
constexpr float shadowReach = 7;
constexpr float footHeight = 6;

struct Paint {
    float r = 0, g = 0, b = 0, a = 0;  // straight alpha, 0 to 1

    void cover(Paint top) {
        const float alpha = top.a + a * (1 - top.a);
        if (alpha <= 0) return;
        const auto mix = [&](float upper, float lower) { return (upper * top.a + lower * a * (1 - top.a)) / alpha; };
        *this = {mix(top.r, r), mix(top.g, g), mix(top.b, b), alpha};
    }
    Paint faded(float share) const { return {r, g, b, a * std::clamp(share, 0.0f, 1.0f)}; }
    Paint lit(float light) const {
        const auto add = [&](float part) {
            return std::clamp(light > 0 ? part + (1 - part) * light : part * (1 + light), 0.0f, 1.0f);
        };
        return {add(r), add(g), add(b), a};
    }
    std::uint32_t rgba() const {
        const auto byte = [](float part) { return static_cast<std::uint32_t>(std::lround(part * 255)); };
        return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
    }
};

Paint paintOf(Color color) { return {color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, color.a / 255.0f}; }

Paint between(const Color (&ends)[2], float share) {
    const Paint top = paintOf(ends[0]), bottom = paintOf(ends[1]);
    const auto mix = [&](float a, float b) { return a + (b - a) * share; };
    return {mix(top.r, bottom.r), mix(top.g, bottom.g), mix(top.b, bottom.b), mix(top.a, bottom.a)};
}

// How far a point lies outside a rounded box around the origin.
float distance(float x, float y, float halfWidth, float halfHeight, float radius) {
    const float dx = std::abs(x) - halfWidth + radius, dy = std::abs(y) - halfHeight + radius;
    return std::hypot(std::max(dx, 0.0f), std::max(dy, 0.0f)) + std::min(std::max(dx, dy), 0.0f) - radius;
}

// Streaks along x, as the middle is stretched to the width of the window.
float woodGrain(float x, float y) {
    const float wave = std::sin(y * 1.7f + std::sin(x * 0.05f) * 1.5f) + 0.6f * std::sin(y * 4.3f + x * 0.02f) +
                       0.4f * std::sin(y * 9.1f);
    return 0.022f * wave;
}

class Painter {
public:
    Painter(const BoxLook& look, float density) : look_(look), density_(density) {
        margin_ = look.rim ? shadowReach : 0;
        edge_ = std::max(look.radius, look.width + 1) + footHeight;
        side_ = 2 * edge_ + middle;
    }

    float margin() const { return margin_; }
    float edge() const { return (edge_ + margin_) * density_; }
    int pixels() const { return static_cast<int>(std::lround((side_ + 2 * margin_) * density_)); }

    Paint at(int column, int row) const {
        const float half = side_ / 2;
        const float x = (column + 0.5f) / density_ - margin_ - half, y = (row + 0.5f) / density_ - margin_ - half;
        const float outside = distance(x, y, half, half, look_.radius);
        Paint result;
        if (margin_ > 0) {
            const float shadow = 1 - distance(x, y - 2, half, half, look_.radius) / (shadowReach - 2);
            result.cover(Paint{0, 0, 0, 0.4f}.faded(shadow * std::abs(shadow)));
        }
        float inset = 0;
        if (look_.rim) {
            result.cover(paintOf(*look_.rim).faded(inside(outside)));
            inset = 1.5f;
        }
        const float foot = look_.foot ? footHeight : 0;
        if (foot > 0) result.cover(paintOf(*look_.foot).faded(inside(outside + inset)));
        paintFace(result, x, y + foot / 2, half - foot / 2, inset);
        return result;
    }

private:
    float inside(float outside) const { return 0.5f - outside * density_; }

    void paintFace(Paint& result, float x, float y, float halfHeight, float inset) const {
        const float outside = distance(x, y, side_ / 2, halfHeight, look_.radius) + inset;
        const float share = std::clamp((y + halfHeight) / (2 * halfHeight), 0.0f, 1.0f);
        result.cover(between(look_.line, share).faded(inside(outside)));
        Paint fill = between(look_.fill, share);
        if (look_.gloss > 0 && share < 0.5f) fill = fill.lit(look_.gloss * (0.4f + share));
        if (look_.grain) fill = fill.lit(woodGrain(x, y) * 4);
        const float within = outside + look_.width;
        // The face lies a little lower than the line around it.
        if (look_.width >= 3) fill = fill.lit(-0.45f * std::clamp(1 + within / 2.5f, 0.0f, 1.0f));
        if (fill.a < 1) result = result.faded(1 - inside(within));
        result.cover(fill.faded(inside(within)));
    }

    const BoxLook& look_;
    float density_, margin_, edge_, side_;
};

}  // namespace

NinePatch paintBox(const BoxLook& look, float density, std::shared_ptr<const Texture>& texture) {
    const Painter painter(look, density);
    const int side = painter.pixels();
    Surface surface(SDL_CreateRGBSurfaceWithFormat(0, side, side, 32, SDL_PIXELFORMAT_RGBA32));
    for (int row = 0; row < side; ++row) {
        auto* line = static_cast<unsigned char*>(surface->pixels) + row * surface->pitch;
        for (int column = 0; column < side; ++column)
            reinterpret_cast<std::uint32_t*>(line)[column] = painter.at(column, row).rgba();
    }
    texture = std::make_shared<const Texture>(std::move(surface));
    return {texture.get(), {{}, texture->size()}, {painter.edge(), painter.edge()}, density, painter.margin()};
}
