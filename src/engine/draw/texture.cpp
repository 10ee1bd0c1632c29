/*
 * Takes a texture from its file to pixels in memory and on to a place in the renderer's atlas. The
 * size comes from the file's header where possible, so pixels are decoded only when asked for, or
 * ahead of time on another thread. At drawing time on() takes a place if there is none and uploads
 * what has changed. Pixels that came from a file are then dropped, since they can be decoded
 * again; others are kept. If the atlas is gone, the next on() starts over.
 */
#include "engine/draw/texture.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <mutex>
#if __has_include(<malloc.h>)
#include <malloc.h>
#endif

#include "core/log.h"
#include "engine/draw/renderer.h"
#include "engine/draw/stand_in.h"

namespace {
Surface rgba(Surface surface) {
    // Null passes through, so that decode() need check only once, after the conversion.
    if (!surface || surface->format->format == SDL_PIXELFORMAT_RGBA32) return surface;
    return Surface(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
}

// Left to itself, the C library keeps the freed pixels of each decoding thread: hundreds of megabytes over an evening.
void giveLargeBlocksBack() {
#ifdef __GLIBC__
    // Blocks from half a megabyte are mapped on their own and go back to the system when freed; of
    // the heap's free end, up to 4 megabytes are kept. Setting these also stops glibc from raising
    // the thresholds by itself.
    constexpr int largeBlock = 512 << 10, spareRoom = 4 << 20;
    mallopt(M_MMAP_THRESHOLD, largeBlock);
    mallopt(M_TRIM_THRESHOLD, spareRoom);
#endif
}

void startDecoders() {
    static std::once_flag once;
    // Several decoding threads may come here at once; the later ones wait until the first is done.
    std::call_once(once, [] {
        giveLargeBlocksBack();
        IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP);
    });
}

Surface decode(const std::filesystem::path& file) {
    startDecoders();
    Surface surface = rgba(Surface(IMG_Load(file.string().c_str())));
    if (!surface) logOnce(file.string(), "damaged picture {}: {}", file.string(), IMG_GetError());
    return surface;
}

int numberAt(const unsigned char* bytes, int count) {
    int number = 0;
    // The highest byte comes first: 0x01, 0x02 gives 258.
    for (int i = 0; i < count; ++i) number = number << 8 | bytes[i];
    return number;
}

// A JPEG's size stands in the header of its frame, some segments after the start.
std::pair<int, int> sizeOfJpeg(std::istream& stream) {
    std::array<unsigned char, 9> segment{};
    const auto read = [&](int from, int to) {
        return !!stream.read(reinterpret_cast<char*>(segment.data()) + from, to - from);
    };
    // Starts again behind the two opening bytes, because the caller has already read 24. Any
    // failed read or unexpected byte ends the loop with a size of zero.
    for (stream.seekg(2); read(0, 4) && segment[0] == 0xff;) {
        const int kind = segment[1];
        // The three kinds left out lie in the same range but are no frame headers.
        const bool isFrame = kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc;
        if (isFrame)
            return read(4, 9) ? std::pair{numberAt(&segment[7], 2), numberAt(&segment[5], 2)} : std::pair{0, 0};
        // The length counts its own two bytes, which have been read: a length of 16 leaves 14 to
        // skip.
        stream.seekg(numberAt(&segment[2], 2) - 2, std::ios::cur);
    }
    return {};
}

// PNG and JPEG say their size near the start, so that nothing need be decoded to lay out a window.
Size sizeInHeader(const std::filesystem::path& file) {
    std::array<unsigned char, 24> head{};
    std::ifstream stream(file, std::ios::binary);
    if (!stream.read(reinterpret_cast<char*>(head.data()), head.size())) return {};
    const bool isPng = head[1] == 'P' && head[2] == 'N', isJpeg = head[0] == 0xff && head[1] == 0xd8;
    const auto [width, height] = isPng    ? std::pair{numberAt(&head[16], 4), numberAt(&head[20], 4)}
                                 : isJpeg ? sizeOfJpeg(stream)
                                          : std::pair{0, 0};
    constexpr int most = 16384;
    // An empty size, as for other kinds of file, makes the constructor decode at once and take the
    // size from the pixels.
    if (width <= 0 || height <= 0 || width > most || height > most) return {};
    return {static_cast<float>(width), static_cast<float>(height)};
}

Size sizeOf(const Surface& surface) { return {static_cast<float>(surface->w), static_cast<float>(surface->h)}; }

// Sheets need no border in the atlas: their edges are empty.
int borderOf(int width, int height) { return Atlas::isSheet(width, height) ? 0 : 1; }

void toGray(unsigned char* pixel, int count) {
    // Steps over four bytes a pixel and leaves the fourth, alpha, as it is.
    for (; count > 0; --count, pixel += 4) {
        const Color gray = Color{pixel[0], pixel[1], pixel[2]}.grayed();
        pixel[0] = gray.r;
        pixel[1] = gray.g;
        pixel[2] = gray.b;
    }
}

// Old phones take no picture as wide as the land below a village.
Surface smallerCopy(SDL_Surface& source, int side) {
    const double scale = double(side) / std::max(source.w, source.h);
    // A source of 4096 by 1000 with a side of 2048 becomes 2048 by 500. At least 1, so that a thin
    // strip doesn't vanish.
    const auto scaled = [scale](int length) { return std::max(1, static_cast<int>(length * scale)); };
    Surface copy(SDL_CreateRGBSurfaceWithFormat(0, scaled(source.w), scaled(source.h), 32, SDL_PIXELFORMAT_RGBA32));
    SDL_SoftStretchLinear(&source, nullptr, copy.get(), nullptr);
    return copy;
}

Surface grayCopy(SDL_Surface& source) {
    Surface copy(SDL_DuplicateSurface(&source));
    // Goes row by row, since a row in memory may be longer than its pixels.
    for (int y = 0; y < copy->h; ++y) toGray(static_cast<unsigned char*>(copy->pixels) + y * copy->pitch, copy->w);
    return copy;
}
}  // namespace

void SurfaceDeleter::operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }

// Reads `file_`, as `file` has been moved from; `file_` must therefore be declared before `size_`.
Texture::Texture(std::filesystem::path file) : file_(std::move(file)), size_(sizeInHeader(file_)) {
    if (size_.width > 0) return;
    surface_ = decode(file_);
    if (!surface_) surface_ = standInPicture({64, 64}, file_.stem().string());
    size_ = sizeOf(surface_);
}

Texture::Texture(int width, int height)
    : Texture(Surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32))) {
    // gray() then returns this texture itself, so later writes show up in gray drawing without a
    // second copy.
    hasColors_ = false;
}

Texture::Texture(Surface surface) : size_(sizeOf(surface)), surface_(rgba(std::move(surface))) {}

Texture::~Texture() {
    // A place belongs to the atlas that gave it; if that atlas is gone, there is nothing to give
    // back.
    if (const auto atlas = atlas_.lock()) atlas->give(place_);
}

// The pixels come without gaps between rows, and the rectangle must lie within the surface, as
// nothing here checks it.
void Texture::write(int x, int y, int width, int height, const std::uint32_t* rgbaPixels) {
    auto* row = static_cast<unsigned char*>(surface_->pixels) + y * surface_->pitch + 4 * x;
    for (int line = 0; line < height; ++line, row += surface_->pitch)
        std::copy_n(reinterpret_cast<const unsigned char*>(rgbaPixels + line * width), 4 * width, row);
    const SDL_Rect written{x, y, width, height}, before = changed_;
    // Grows to the box around all writes since the last upload: 10 by 10 at x 0 and again at x 20
    // make one area 30 wide.
    SDL_UnionRect(&before, &written, &changed_);
}

void Texture::decodeAhead() const {
    if (surface_ || place_.page >= 0 || decoding_.valid()) return;
    startDecoders();
    // The path is copied, so the thread doesn't depend on this object. A future from std::async
    // waits when destroyed, so a texture dropped early holds up its owner until the decoding ends.
    decoding_ = std::async(std::launch::async, [file = file_] { return decode(file); });
}

void Texture::waitForDecoding() const {
    if (decoding_.valid()) decoding_.wait();
}

SDL_Surface* Texture::pixels() const {
    if (surface_) return surface_.get();
    // get() waits for the thread and uses up the future. When upload() has dropped the surface, a
    // later call decodes the file again.
    surface_ = decoding_.valid() ? decoding_.get() : decode(file_);
    // Made in the size from the header, because layouts may already rely on it.
    if (!surface_) surface_ = standInPicture(size_, file_.stem().string());
    return surface_.get();
}

const Texture& Texture::gray() const {
    if (!hasColors_) return *this;
    // The copy is a texture of its own, without a file, so it keeps its pixels and takes its own
    // place in the atlas.
    if (!gray_) gray_ = std::make_unique<Texture>(grayCopy(*pixels()));
    return *gray_;
}

const Texture::Uploaded& Texture::on(Renderer& renderer) const {
    if (place_.page < 0 || atlas_.expired()) {
        // If the atlas has no room, the result has no page; quad() then skips the drawing, and the
        // next one tries again.
        if (takePlace(renderer)) upload();
    } else if (changed_.w > 0) {
        upload();
    }
    return uploaded_;
}

bool Texture::takePlace(Renderer& renderer) const {
    const auto atlas = renderer.atlas();
    // `size_` keeps the old value. That works because sprite() divides sources by it and passes on
    // shares, which fit the smaller copy as well.
    if (std::max(pixels()->w, pixels()->h) > atlas->largest()) surface_ = smallerCopy(*pixels(), atlas->largest());
    const int width = pixels()->w, height = pixels()->h, border = borderOf(width, height);
    atlas_ = atlas;
    // Cleared first, so that a failed take leaves no page of an earlier atlas behind.
    uploaded_ = {};
    // Room for the border on both sides: 30 by 20 with a border of 1 takes 32 by 22. The share
    // below starts inside it.
    place_ = atlas->take(width + 2 * border, height + 2 * border);
    if (place_.page < 0) return false;
    const SDL_Point page = atlas->size(place_.page);
    const auto share = [page](int x, int y) { return Vec2{float(x) / float(page.x), float(y) / float(page.y)}; };
    uploaded_ = {atlas->texture(place_.page), share(place_.rect.x + border, place_.rect.y + border),
                 share(width, height)};
    // Marks the whole surface, so that the upload() that follows copies all of it.
    changed_ = {0, 0, width, height};
    return true;
}

void Texture::upload() const {
    const SDL_Surface& source = *pixels();
    const int border = borderOf(source.w, source.h);
    const auto copy = [&](SDL_Rect from, int x, int y) {
        const SDL_Rect to{place_.rect.x + border + x, place_.rect.y + border + y, from.w, from.h};
        const auto* first = static_cast<const unsigned char*>(source.pixels) + from.y * source.pitch + 4 * from.x;
        SDL_UpdateTexture(uploaded_.page, &to, first, source.pitch);
    };
    copy(changed_, changed_.x, changed_.y);
    if (border > 0) {  // the outermost pixels a second time, so that scaling never draws in a neighbour
        // Row 0 is repeated at row -1, the last row below itself, and the columns likewise. This
        // is done in full even when only a small area has changed.
        copy({0, 0, source.w, 1}, 0, -1);
        copy({0, source.h - 1, source.w, 1}, 0, source.h);
        copy({0, 0, 1, source.h}, -1, 0);
        copy({source.w - 1, 0, 1, source.h}, source.w, 0);
    }
    changed_ = {};
    // Without a file these pixels are the only copy, needed for later writes and for a new atlas.
    if (!file_.empty()) surface_.reset();
}
