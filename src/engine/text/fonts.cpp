/*
 * Measures characters and draws them as pictures for the renderer. Fonts maps names to typefaces
 * and keeps one GlyphSet for each mix of face, size, outline and shadow; colour is left to the
 * tint at drawing. Widths come from the Typeface in units of the font size, while pictures are
 * made in pixels on first request and put into the pages that the sets share. A set passes a
 * character that its face lacks on to the next set, so a title borrows from the text face and that
 * from the emoji. A new density throws away the pictures but not the widths.
 */
#include "engine/text/fonts.h"

#include <SDL_ttf.h>

#include <algorithm>
#include <chrono>
#include <cmath>

#include "core/io/files.h"
#include "core/log.h"
#include "engine/draw/texture.h"
#include "engine/text/glyph_pages.h"
#include "engine/text/text_wrap.h"

namespace {

// Multiples of the shadow step, which is one design unit in whole pixels: at density 2 the step is
// 2 and the shadow lies 4 pixels to the right and 4 down.
constexpr int shadowRight = 2, shadowDown = 2;
constexpr float shadowStrength = 0.55f;
// A Chinese character stands between 0.88 above and 0.12 below the baseline: this is its middle.
constexpr float middleAboveBaseline = 0.38f;
constexpr int rulerSize = 128;  // large, as the library rounds widths to whole pixels

struct FontCloser {
    void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
};
using FontHandle = std::unique_ptr<TTF_Font, FontCloser>;

// The stream does not copy the bytes, and the font goes on reading from them, so `file` must stay
// alive and unchanged until the font is closed.
FontHandle openFont(const std::string& file, int index, int pixels, int outline) {
    SDL_RWops* bytes = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    // The 1 hands the stream to the library, which closes it with the font, or at once when
    // opening fails.
    FontHandle font(TTF_OpenFontIndexRW(bytes, 1, pixels, index));
    if (!font) {
        logOnce("font", "A font cannot be opened: {}", TTF_GetError());
        return font;
    }
    // Hinting would bend shapes to the pixel grid differently at each size, and widths measured at
    // the ruler's size would no longer fit the drawn ones.
    TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
    TTF_SetFontOutline(font.get(), outline);
    return font;
}

Surface renderShape(TTF_Font* font, char32_t code) {
    return Surface(TTF_RenderGlyph32_Blended(font, code, SDL_Color{255, 255, 255, 255}));
}

// How much of a pixel a shape covers, 0 to 1.
float coverage(SDL_Surface* shape, int x, int y) {
    // Points outside count as empty, so draw() can shift its coordinates by the outline or the
    // shadow without clipping them first.
    if (!shape || x < 0 || y < 0 || x >= shape->w || y >= shape->h) return 0;
    // The pitch counts bytes and may include padding, so the row is found through a char pointer
    // before it is read as pixels.
    const auto* row =
        reinterpret_cast<const std::uint32_t*>(static_cast<const char*>(shape->pixels) + y * shape->pitch);
    return static_cast<float>(row[x] >> 24) / 255;
}

// The fonts that Debian has; their Simplified Chinese is the third face of the file.
std::shared_ptr<Typeface> openFallBack() {
    for (const char* name : {"/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc",
                             "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc"}) {
        std::size_t size = 0;
        void* bytes = SDL_LoadFile(name, &size);
        if (!bytes) continue;
        // The string takes a copy, so that SDL's buffer can be freed here and the Typeface owns
        // its bytes.
        std::string file(static_cast<const char*>(bytes), size);
        SDL_free(bytes);
        return std::make_shared<Typeface>(std::move(file), 2);
    }
    logOnce("no font", "No Chinese font was found: texts are shown as boxes. Debian's fonts-noto-cjk has one.");
    // With no bytes, has() is false for every character, widths are estimates and draw() makes
    // boxes.
    return std::make_shared<Typeface>("", 0);
}

// These get a Glyph without a page: nothing is drawn for them, but their width still moves the
// pen.
bool isBlank(char32_t code) { return code == U' ' || code == U'\u3000' || code == U'\t' || code == U'\r'; }

}  // namespace

struct Typeface::Ruler {
    FontHandle font;
};

// The font is opened from the member, as the parameter has been moved from. file_ is declared
// before ruler_, so the font is closed before its bytes go.
Typeface::Typeface(std::string file, int index)
    : file_(std::move(file)), index_(index), ruler_(std::make_unique<Ruler>()) {
    if (!file_.empty()) ruler_->font = openFont(file_, index_, rulerSize, 0);
}

Typeface::~Typeface() = default;

bool Typeface::has(char32_t code) const { return ruler_->font && TTF_GlyphIsProvided32(ruler_->font.get(), code); }

// Looks a width up once and keeps it as a share of the font size: 64 pixels on the ruler of 128
// give 0.5, which is 12 units at size 24. Without a font or metrics, characters below 0x2E80 count
// as 0.55 wide and the others as a full 1.
float Typeface::advance(char32_t code) {
    const auto [found, isNew] = advances_.try_emplace(code);
    if (!isNew) return found->second;
    int advance = 0;
    TTF_Font* font = ruler_->font.get();
    const bool known = font && TTF_GlyphMetrics32(font, code, nullptr, nullptr, nullptr, nullptr, &advance) == 0;
    return found->second = known ? static_cast<float>(advance) / rulerSize : code < 0x2E80 ? 0.55f : 1.0f;
}

struct GlyphSet::Machine {
    FontHandle fill, edge;
    int outline = 0;  // pixels
    int shadow = 0;
    int ascent = 0;
};

struct GlyphSet::Drawn {
    std::vector<std::uint32_t> pixels;
    int width = 0, height = 0;
    int left = 0, top = 0;  // of the first pixel: from the pen and from the baseline, down
};

// Only stores references and opens no font, so a set that merely measures stays cheap. The face,
// the pages and the other set must outlive this one.
GlyphSet::GlyphSet(Typeface& face, const TextStyle& style, float density, GlyphPages& pages, GlyphSet* others)
    : face_(face), style_(style), density_(density), pages_(pages), others_(others) {}

GlyphSet::~GlyphSet() = default;

void GlyphSet::open() {
    machine_ = std::make_unique<Machine>();
    // At least one pixel, or a thin outline would vanish at a low density: 1 unit at 0.3 rounds to
    // 0 and becomes 1.
    const auto toPixels = [this](float units) { return std::max(1, static_cast<int>(std::lround(units * density_))); };
    machine_->outline = style_.outline > 0 ? toPixels(style_.outline) : 0;
    machine_->shadow = style_.shadow ? toPixels(1) : 0;
    if (face_.file().empty()) return;
    machine_->fill = openFont(face_.file(), face_.index(), toPixels(style_.size), 0);
    if (machine_->outline)
        machine_->edge = openFont(face_.file(), face_.index(), toPixels(style_.size), machine_->outline);
    if (machine_->fill) machine_->ascent = TTF_FontAscent(machine_->fill.get());
}

// The open fonts have pixel sizes of the old density, so they go along with the pictures; the next
// draw() opens them again. The new edition tells holders of Glyph pointers that these are no
// longer valid.
void GlyphSet::setDensity(float density) {
    density_ = density;
    machine_.reset();
    drawn_.clear();
    ++edition_;
}

// Puts the middle of a Chinese character in the middle of the line: at size 24 the line is 30
// high, and the baseline lies 15 + 9.12 = 24.12 below its top.
float GlyphSet::baseline() const { return lineHeight() / 2 + style_.size * middleAboveBaseline; }

// At density 1.5, 10.2 units are 15.3 pixels, which round to 15 and give back 10 units.
float GlyphSet::onPixel(float units) const { return std::round(units * density_) / density_; }

// The outlines of neighbours may touch, but must not run over each other's strokes.
float GlyphSet::advance(char32_t code) {
    if (others_ && !face_.has(code)) return others_->advance(code);
    return face_.advance(code) * style_.size + static_cast<float>(std::max(0, style_.outline - 1));
}

// The reference stays valid while other characters are added, since an unordered_map does not move
// its elements; it ends with setDensity().
const Glyph& GlyphSet::glyph(char32_t code) {
    // The empty entry is stored before anything is drawn, so a blank or a character that cannot be
    // drawn is not tried again.
    const auto [found, isNew] = drawn_.try_emplace(code);
    Glyph& glyph = found->second;
    if (!isNew || isBlank(code)) return glyph;
    if (others_ && !face_.has(code)) return glyph = others_->glyph(code);
    const Drawn picture = draw(code);
    if (picture.pixels.empty()) return glyph;
    const auto place = pages_.put(picture.pixels, picture.width, picture.height);
    glyph.page = place.page;
    glyph.source = place.source;
    // Drawn counts pixels downwards and the box counts units upwards, so the lower edge is the
    // negated bottom: top -30 and height 40 end 10 pixels below the baseline, which is -5 units at
    // density 2.
    glyph.box = {{picture.left / density_, -(picture.top + picture.height) / density_},
                 {picture.width / density_, picture.height / density_}};
    return glyph;
}

// Outline and shadow are black and lie in the same picture as the character: a tint colours only the character.
GlyphSet::Drawn GlyphSet::draw(char32_t code) {
    if (!machine_) open();
    const int outline = machine_->outline, shadow = machine_->shadow;
    Drawn result;
    if (!machine_->fill) {
        result.width = static_cast<int>(style_.size * density_ * (code < 0x2E80 ? 0.45f : 0.85f));
        result.height = static_cast<int>(style_.size * density_ * 0.75f);
        result.top = -result.height;
        result.pixels.assign(static_cast<std::size_t>(result.width) * result.height, 0xB0FFFFFF);
        return result;
    }
    const Surface fill = renderShape(machine_->fill.get(), code);
    const Surface edge = outline ? renderShape(machine_->edge.get(), code) : nullptr;
    if (!fill) return result;
    SDL_Surface* shape = edge ? edge.get() : fill.get();

    // The character sits `outline` pixels inside the picture, and the shadow needs room at the
    // right and below: a fill 20 wide, an edge 24 wide, outline 2 and shadow 1 give max(24, 22) +
    // 2 = 26.
    result.width = std::max(shape->w, fill->w + outline) + shadow * shadowRight;
    result.height = std::max(shape->h, fill->h + outline) + shadow * shadowDown;
    result.left = -outline;
    result.top = -machine_->ascent - outline;
    result.pixels.resize(static_cast<std::size_t>(result.width) * result.height);
    for (int y = 0; y < result.height; ++y) {
        for (int x = 0; x < result.width; ++x) {
            // Reading up and to the left of the pixel makes the shadow fall to the lower right.
            const float under =
                shadow ? shadowStrength * coverage(shape, x - shadow * shadowRight, y - shadow * shadowDown) : 0;
            const float dark = outline ? coverage(shape, x, y) : 0;
            const float light = coverage(fill.get(), x - outline, y - outline);
            // Layers are stacked from the bottom: the shadow shows where the outline leaves it
            // free, and both show where the character does.
            const float below = dark + under * (1 - dark);
            const float alpha = light + below * (1 - light);
            // An untouched pixel stays fully transparent, and the division below never meets a
            // zero.
            if (alpha <= 0) continue;
            // The colour is stored without its alpha multiplied in, hence the division. Where the
            // character covers half a pixel over a full outline, alpha is 1 and white is 128, a
            // grey edge.
            const auto white = static_cast<std::uint32_t>(std::lround(255 * light / alpha));
            result.pixels[static_cast<std::size_t>(y) * result.width + x] =
                static_cast<std::uint32_t>(std::lround(255 * alpha)) << 24 | white << 16 | white << 8 | white;
        }
    }
    return result;
}

Fonts::Fonts(const Files& files, float density)
    : files_(files), density_(density), pages_(std::make_unique<GlyphPages>()) {
    if (TTF_Init() != 0) devLog("Texts cannot be drawn: {}", TTF_GetError());
}

// Fonts must be closed before the library shuts down, and the members would otherwise be destroyed
// only after this body. The sets go first, as they refer to the faces.
Fonts::~Fonts() {
    sets_.clear();
    faces_.clear();
    TTF_Quit();
}

// Every set forgets its glyphs before the pages go, because the glyphs point to textures there.
// Shapes keep old pointers until they compare editions, so nothing may be drawn in between.
void Fonts::setDensity(float density) {
    density_ = density;
    for (const auto& [style, set] : sets_) set->setDensity(density);
    pages_->clear();
}

// Files are kept under their own names beside the faces, so two faces with the same file share one
// Typeface and its widths. When no file can be read, the face keeps what it had.
void Fonts::setFace(const std::string& face, const std::vector<std::string>& fileNames) {
    for (const auto& name : fileNames) {
        auto& known = faces_[name];  // several faces may share a file
        if (!known)
            if (auto bytes = files_.read(name)) known = std::make_shared<Typeface>(std::move(*bytes), 0);
        if (known) {
            faces_[face] = known;
            return;
        }
    }
}

// An unknown name is given the text face and remembers it. The recursion ends at "text", and
// `known` stays valid meanwhile because a map does not move its entries.
std::shared_ptr<Typeface> Fonts::face(const std::string& name) {
    auto& known = faces_[name];
    if (!known) known = name == "text" ? openFallBack() : face("text");
    return known;
}

GlyphSet& Fonts::glyphs(const TextStyle& style) {
    auto& set = sets_[std::tuple(style.face, style.size, style.outline, style.shadow)];
    if (set) return *set;
    set = std::make_unique<GlyphSet>(*face(style.face), style, density_, *pages_, othersThan(style));
    return *set;
}

// What the title lacks comes from the text face, and what that lacks from the emoji.
GlyphSet* Fonts::othersThan(TextStyle style) {
    if (style.face == "emoji") return nullptr;
    style.face = style.face == "text" ? "emoji" : "text";
    return faces_.contains(style.face) ? &glyphs(style) : nullptr;
}

// The time is checked before each character, so the last one may run over. A repeated call passes
// quickly over what is already drawn and goes on from there.
bool Fonts::warm(const TextStyle& style, std::string_view characters, double seconds) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::duration<double>(seconds);
    GlyphSet& set = glyphs(style);
    for (const char32_t code : decodeUtf8(characters)) {
        if (Clock::now() > end) return false;
        set.glyph(code);
    }
    return true;
}
