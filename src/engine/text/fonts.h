#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "engine/draw/geometry.h"

class Files;
class GlyphPages;
class Texture;

struct TextStyle {
    std::string face = "text";  // a typeface of the theme
    int size = 24;              // height of a Chinese character, in design units
    int outline = 0;            // black
    bool shadow = false;        // black, to the lower right
    Color color;
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

struct Glyph {
    const Texture* page = nullptr;  // none for blanks
    Rect source;                    // on the page, in pixels
    Rect box;                       // around the pen's place on the baseline, y up
};

// A font file, and how wide its characters are; the same for all sizes.
class Typeface {
public:
    Typeface(std::string file, int index);  // `file`: the font's bytes; without any, characters are boxes
    ~Typeface();

    bool has(char32_t code) const;
    float advance(char32_t code);  // for size 1
    const std::string& file() const { return file_; }
    int index() const { return index_; }

private:
    struct Ruler;

    std::string file_;  // the whole font: opened fonts read from it
    int index_;
    std::unique_ptr<Ruler> ruler_;
    std::unordered_map<char32_t, float> advances_;
};

// The characters of one face, size, outline and shadow. Measuring draws nothing; a character is drawn when first shown.
// What the face lacks comes from `others`, if there are any.
class GlyphSet {
public:
    GlyphSet(Typeface& face, const TextStyle& style, float density, GlyphPages& pages, GlyphSet* others);
    ~GlyphSet();

    float advance(char32_t code);
    const Glyph& glyph(char32_t code);
    float lineHeight() const { return style_.size * 1.25f; }
    float baseline() const;            // below the top of its line
    float onPixel(float units) const;  // characters between two pixels would be blurred

    void setDensity(float density);
    int edition() const { return edition_; }  // of the glyphs: with a new one, all from before are gone

private:
    struct Drawn;
    Drawn draw(char32_t code);
    void open();

    struct Machine;  // the library's font objects, once something is drawn
    std::unique_ptr<Machine> machine_;
    Typeface& face_;
    TextStyle style_;
    float density_;
    int edition_ = 1;
    GlyphPages& pages_;
    GlyphSet* const others_;
    std::unordered_map<char32_t, Glyph> drawn_;
};

// All typefaces. Without any font file the texts are rows of boxes, and one log line says why.
class Fonts {
public:
    // `density`: pixels to a design unit, so that texts are sharp on large screens.
    explicit Fonts(const Files& files, float density = 1);
    ~Fonts();
    void setDensity(float density);  // between two frames: every character is drawn anew when it is next shown

    void setFace(const std::string& face, const std::vector<std::string>& fileNames);  // the first that exists
    GlyphSet& glyphs(const TextStyle& style);                                          // lives as long as the fonts
    GlyphPages& pages() { return *pages_; }
    float density() const { return density_; }

    // Draws characters ahead of their use for at most `seconds`; true when all are there.
    bool warm(const TextStyle& style, std::string_view characters, double seconds);

private:
    std::shared_ptr<Typeface> face(const std::string& name);
    GlyphSet* othersThan(TextStyle style);

    const Files& files_;
    float density_;
    std::unique_ptr<GlyphPages> pages_;
    std::map<std::string, std::shared_ptr<Typeface>> faces_;
    std::map<std::tuple<std::string, int, int, bool>, std::unique_ptr<GlyphSet>> sets_;
};
