#pragma once

#include <cstdint>
#include <filesystem>
#include <future>
#include <memory>
#include <vector>

#include "engine/draw/atlas.h"
#include "engine/draw/geometry.h"

struct SDL_Surface;
class Renderer;

struct SurfaceDeleter {
    void operator()(SDL_Surface* surface) const;
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceDeleter>;

// A picture for the renderer. Its file is decoded when it is first drawn, or ahead of that beside the main thread;
// without a window it never is.
class Texture {
public:
    explicit Texture(std::filesystem::path file);  // damaged: a stand-in, and a line in the log
    Texture(int width, int height);                // transparent, to be written on in shades of grey
    explicit Texture(Surface surface);             // its pixels, turned into RGBA bytes
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    Size size() const { return size_; }                                          // in pixels
    void write(int x, int y, int width, int height, const std::uint32_t* rgba);  // only onto those that have no file
    void decodeAhead() const;
    void waitForDecoding() const;  // waits for what decodeAhead() has begun
    const Texture& gray() const;   // made when first needed; what has no colours serves as its own

    // Where the texture lies on a page of the graphics device. It is uploaded when `on` first asks for it.
    struct Uploaded {
        SDL_Texture* page = nullptr;  // null: the device had no memory for it
        Vec2 corner, size;            // 0 to 1 on the page
    };
    const Uploaded& on(Renderer& renderer) const;

private:
    SDL_Surface* pixels() const;
    bool takePlace(Renderer& renderer) const;
    void upload() const;

    std::filesystem::path file_;
    Size size_;
    bool hasColors_ = true;
    mutable Surface surface_;  // a file's pixels, kept only until the renderer has them
    mutable std::future<Surface> decoding_;
    mutable std::unique_ptr<Texture> gray_;
    mutable SDL_Rect changed_{};  // what has been written since it was last uploaded

    mutable Uploaded uploaded_;
    mutable Atlas::Place place_;
    mutable std::weak_ptr<Atlas> atlas_;  // ends with the renderer
};
