#pragma once

#include <cstdint>
#include <filesystem>
#include <future>
#include <memory>
#include <vector>

#include "engine/geometry.h"

struct SDL_Texture;
struct SDL_Surface;
class Renderer;

struct SurfaceDeleter {
    void operator()(SDL_Surface* surface) const;
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceDeleter>;    // always RGBA bytes, straight alpha

// A picture for the renderer. Its file is decoded when it is first drawn, or ahead of that beside the main thread;
// without a window it never is.
class Texture {
public:
    explicit Texture(std::filesystem::path file);    // damaged: a stand-in, and a line in the log
    Texture(int width, int height);                  // transparent, to be written on
    explicit Texture(Surface surface);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    Size size() const { return size_; }              // in pixels
    void write(int x, int y, int width, int height, const std::uint32_t* rgba);    // only onto those that have no file
    void decodeAhead() const;
    const Texture& gray() const;                     // made when first needed
    SDL_Texture* on(Renderer& renderer) const;

private:
    SDL_Surface* pixels() const;
    void upload(Renderer& renderer) const;
    void drop() const;

    std::filesystem::path file_;
    Size size_;
    mutable Surface surface_;                        // of a file: only until the renderer has it
    mutable std::future<Surface> decoding_;
    mutable std::unique_ptr<Texture> gray_;
    mutable bool changed_ = false;

    mutable SDL_Texture* uploaded_ = nullptr;
    mutable std::weak_ptr<const void> uploadedTo_;   // the renderer's life: it takes its textures with it
};
