#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/draw/geometry.h"

class Texture;

// Large textures that small pictures are put into, row by row, so that many share a draw call.
class GlyphPages {
public:
    GlyphPages();
    ~GlyphPages();

    struct Place {
        const Texture* page = nullptr;
        Rect source;  // pixels, from the upper left
    };
    void clear();
    Place put(const std::vector<std::uint32_t>& pixels, int width, int height);

private:
    struct Page;
    std::vector<std::unique_ptr<Page>> pages_;
};
