#pragma once

#include <memory>

#include "engine/draw/geometry.h"

class Renderer;
class Texture;
struct BoxLook;

// A picture whose edges keep their size while the middle stretches.
struct NinePatch {
    const Texture* texture = nullptr;
    Rect source;        // pixels on the texture, from the upper left
    Vec2 edges;         // pixels
    float density = 1;  // pixels to a design unit
    float margin = 0;   // design units of shadow around the box

    void draw(Renderer& renderer, const Transform& world, Rect box, Color color) const;
};

// The box that stands in for a picture which the made art lacks, drawn on a texture of its own.
NinePatch paintBox(const BoxLook& look, float density, std::shared_ptr<const Texture>& texture);
