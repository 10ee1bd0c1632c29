/*
 * Holds pictures in memory and brings them to the renderer as late as possible. A PNG file gives
 * its size from the header; its pixels are decoded when first needed, or ahead on another thread,
 * and uploaded by on(). Pictures from a file give up their pixels after the upload and can be
 * decoded again, while those without a file keep them as the only copy. A token from the renderer
 * tells whether the uploaded texture still exists.
 */
#include "engine/texture.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <mutex>

#include "core/log.h"
#include "engine/renderer.h"
#include "engine/stand_in.h"

namespace {
// RGBA32 fixes the byte order as red, green, blue, alpha on every platform, which grayCopy()
// relies on. An empty surface passes through.
Surface rgba(Surface surface) {
    if (!surface || surface->format->format == SDL_PIXELFORMAT_RGBA32) return surface;
    return Surface(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
}

// Decoding may start on several threads, so the library is set up under a once flag.
void startDecoders() {
    static std::once_flag once;
    std::call_once(once, [] { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP); });
}

Surface decode(const std::filesystem::path& file) {
    startDecoders();
    Surface surface = rgba(Surface(IMG_Load(file.string().c_str())));
    if (!surface) logOnce(file.string(), "damaged picture {}: {}", file.string(), IMG_GetError());
    return surface;
}

// A PNG says its size in the first bytes, so that nothing need be decoded to lay out a window.
Size sizeInHeader(const std::filesystem::path& file) {
    std::array<unsigned char, 24> head{};
    std::ifstream stream(file, std::ios::binary);
    // A short file or another format gives an empty size, and the constructor then decodes the
    // picture at once.
    if (!stream.read(reinterpret_cast<char*>(head.data()), head.size()) || head[1] != 'P' || head[2] != 'N') return {};
    // PNG numbers have their highest byte first: 0, 0, 1, 0 is 256. The width stands at byte 16
    // and the height at 20.
    const auto number = [&](int at) { return head[at] << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3]; };
    const int width = number(16), height = number(20);
    constexpr int most = 16384;
    if (width <= 0 || height <= 0 || width > most || height > most) return {};
    return {static_cast<float>(width), static_cast<float>(height)};
}

Size sizeOf(const Surface& surface) { return {static_cast<float>(surface->w), static_cast<float>(surface->h)}; }

Surface grayCopy(SDL_Surface& source) {
    Surface copy(SDL_DuplicateSurface(&source));
    for (int y = 0; y < copy->h; ++y) {
        auto* pixel = static_cast<unsigned char*>(copy->pixels) + y * copy->pitch;
        for (int x = 0; x < copy->w; ++x, pixel += 4) {
            // The weights add up to 256, so white stays 255 after the shift. Alpha is left as it
            // is.
            const int light = (pixel[0] * 77 + pixel[1] * 150 + pixel[2] * 29) >> 8;
            pixel[0] = pixel[1] = pixel[2] = static_cast<unsigned char>(light);
        }
    }
    return copy;
}
}    // namespace

void SurfaceDeleter::operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }

Texture::Texture(std::filesystem::path file) : file_(std::move(file)), size_(sizeInHeader(file_)) {
    if (size_.width > 0) return;
    surface_ = decode(file_);
    if (!surface_) surface_ = standInPicture({64, 64}, file_.stem().string());
    size_ = sizeOf(surface_);
}

Texture::Texture(int width, int height)
    : Texture(Surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32))) {}

Texture::Texture(Surface surface) : size_(sizeOf(surface)), surface_(rgba(std::move(surface))) {}

Texture::~Texture() { drop(); }

// Source rows lie close together, while rows of the surface are a pitch apart. The rectangle must
// lie inside the surface, as nothing is clipped here.
void Texture::write(int x, int y, int width, int height, const std::uint32_t* rgbaPixels) {
    auto* row = static_cast<unsigned char*>(surface_->pixels) + y * surface_->pitch + 4 * x;
    for (int line = 0; line < height; ++line, row += surface_->pitch)
        std::copy_n(reinterpret_cast<const unsigned char*>(rgbaPixels + line * width), 4 * width, row);
    // The next on() uploads again, and the gray copy is made anew when asked for.
    changed_ = true;
    gray_.reset();
}

void Texture::decodeAhead() const {
    if (surface_ || uploaded_ || decoding_.valid()) return;
    startDecoders();
    // The task has its own copy of the path and does not touch this object. The future waits for
    // its task when destroyed.
    decoding_ = std::async(std::launch::async, [file = file_] { return decode(file); });
}

SDL_Surface* Texture::pixels() const {
    if (surface_) return surface_.get();
    // get() waits for a decoding under way and empties the future, so a later call decodes from
    // the file.
    surface_ = decoding_.valid() ? decoding_.get() : decode(file_);
    if (!surface_) surface_ = standInPicture(size_, file_.stem().string());
    return surface_.get();
}

const Texture& Texture::gray() const {
    if (!gray_) gray_ = std::make_unique<Texture>(grayCopy(*pixels()));
    return *gray_;
}

SDL_Texture* Texture::on(Renderer& renderer) const {
    if (!uploaded_ || changed_ || uploadedTo_.expired()) upload(renderer);
    return uploaded_;
}

void Texture::upload(Renderer& renderer) const {
    const SDL_Surface& source = *pixels();
    if (!uploaded_ || uploadedTo_.expired()) {
        uploaded_ = SDL_CreateTexture(renderer.target(), SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, source.w, source.h);
        uploadedTo_ = renderer.alive();
        // The pointer stays null, so the next on() tries again.
        if (!uploaded_) return logOnce(file_.string(), "no texture for {}: {}", file_.string(), SDL_GetError());
        SDL_SetTextureBlendMode(uploaded_, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(uploaded_, SDL_ScaleModeLinear);
    }
    SDL_UpdateTexture(uploaded_, nullptr, source.pixels, source.pitch);
    changed_ = false;
    // The renderer has the picture now, so the memory can be freed; pixels() reads the file again
    // if needed.
    if (!file_.empty()) surface_.reset();
}

void Texture::drop() const {
    // SDL destroys a renderer's textures with it, so once the token has expired the pointer must
    // not be freed again.
    if (uploaded_ && !uploadedTo_.expired()) SDL_DestroyTexture(uploaded_);
    uploaded_ = nullptr;
}
