#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/geometry.h"

struct SDL_Renderer;
class Texture;

struct Corner {
    Vec2 place;          // world
    Color color;
    Vec2 source;         // 0 to 1 on the texture, origin upper left
};

struct FrameStatistics {
    int drawCalls = 0, quads = 0;
    double submitSeconds = 0;    // CPU before the pixels
};

// Everything is a quad. Quads of one texture and clip that follow each other become one draw call.
class Renderer {
public:
    explicit Renderer(SDL_Renderer* target);
    ~Renderer();

    void begin(Size output);                      // letter-boxes the design size into it
    void quad(const Texture& texture, const Corner (&corners)[4]);    // lower left, lower right, upper right, upper left
    void sprite(const Texture& texture, const Transform& world, Rect own, Rect source, Color color);
    void triangles(const Texture* texture, const Corner* corners, int count);
    void pushClip(Rect world);
    void popClip();
    void end();
    const FrameStatistics& statistics() const { return statistics_; }

private:
    struct Batch;
    std::unique_ptr<Batch> batch_;
    FrameStatistics statistics_;
};
