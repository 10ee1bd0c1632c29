/*
 * Packs pictures into rows on large textures and reports where each one lies. Only the newest page
 * is tried, and a new one is added when it has no room. Pages are held by pointer, so the texture
 * addresses handed out stay valid as the list grows, until clear().
 */
#include "engine/text/glyph_pages.h"

#include <algorithm>
#include <optional>

#include "engine/draw/texture.h"

namespace {
constexpr int side = 1024, space = 1;  // space: or neighbours would bleed into each other when scaled
}

struct GlyphPages::Page {
    explicit Page(int width, int height) : texture(width, height), size{width, height} {}

    std::optional<std::pair<int, int>> reserve(int width, int height) {
        // With x at 1000, a picture 30 wide would pass 1024, so a new row starts below the tallest
        // picture of this one.
        if (x + width > size.first) {
            x = 0;
            y += rowHeight + space;
            rowHeight = 0;
        }
        if (x + width > size.first || y + height > size.second) return std::nullopt;
        const std::pair corner{x, y};
        x += width + space;
        rowHeight = std::max(rowHeight, height);
        return corner;
    }

    Texture texture;
    std::pair<int, int> size;
    int x = 0, y = 0, rowHeight = 0;
};

GlyphPages::GlyphPages() = default;
GlyphPages::~GlyphPages() = default;

void GlyphPages::clear() { pages_.clear(); }

GlyphPages::Place GlyphPages::put(const std::vector<std::uint32_t>& pixels, int width, int height) {
    auto corner = pages_.empty() ? std::nullopt : pages_.back()->reserve(width, height);
    if (!corner) {
        // A picture larger than a normal page gets a page of its own size, so the second reserve()
        // succeeds.
        pages_.push_back(std::make_unique<Page>(std::max(side, width), std::max(side, height)));
        corner = pages_.back()->reserve(width, height);
    }
    Page& page = *pages_.back();
    page.texture.write(corner->first, corner->second, width, height, pixels.data());
    return {&page.texture,
            {{static_cast<float>(corner->first), static_cast<float>(corner->second)},
             {static_cast<float>(width), static_cast<float>(height)}}};
}
