#pragma once

#include <memory>

#include "engine/draw/geometry.h"

struct SDL_Renderer;
class Atlas;
class Texture;

struct Corner {
    Vec2 place;  // world
    Color color;
    Vec2 source;  // 0 to 1 on the texture, origin upper left
};

struct FrameStatistics {
    int drawCalls = 0, quads = 0;
};

// Everything is a quad, and quads of one texture become one draw call: a quad joins an earlier call of its texture
// unless it would then vanish below something that was drawn in between. What lies off the screen is left out.
class Renderer {
public:
    explicit Renderer(SDL_Renderer* target);  // without a target it only counts
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    void begin(Size output);  // letter-boxes the design size into it
    // Corners: lower left, lower right, upper right, upper left. Without a texture it is plain colour.
    void quad(const Texture* texture, const Corner (&corners)[4]);
    // `source` in pixels of the texture, from its upper left.
    void sprite(const Texture& texture, const Transform& world, Rect own, Rect source, Color color);
    void fill(const Transform& world, Rect own, Color color);
    void triangles(const Texture* texture, const Corner* corners, int count);  // three corners each
    void pushClip(Rect world);                                                 // within the clip that already holds
    void popClip();
    void end();

    // Set by a node for itself and all below it. Each answers with the old value, which the node sets again afterwards.
    int setDepth(int globalDepth);  // not 0: below (< 0) or above all else
    int depth() const;
    bool setGray(bool gray);
    bool gray() const;

    SDL_Renderer* target() const { return target_; }
    const std::shared_ptr<Atlas>& atlas() const { return atlas_; }
    void forgetTextures();  // the machine has lost them; each is made again when next drawn
    const FrameStatistics& statistics() const { return statistics_; }

private:
    struct Frame;

    SDL_Renderer* target_;
    std::unique_ptr<Frame> frame_;
    FrameStatistics statistics_;
    std::shared_ptr<Atlas> atlas_;
};
