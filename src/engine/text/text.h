#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/layout/layout_element.h"
#include "engine/text/fonts.h"

class Renderer;

// A stretch of text in a colour of its own.
struct TextPiece {
    std::string text;
    Color color;
};

struct TextRoom {
    float width = 0;  // above 0: the text wraps into it
    int lines = 0;    // most lines; 0: as many as it needs
    float fit = 0;    // above 0: a single line shrinks into it
    Align align = Align::Start;
};

// A text with all its characters in place, from the lower left of its box.
class TextShape {
public:
    TextShape() = default;
    TextShape(GlyphSet& glyphs, std::u32string_view text, const TextRoom& room);

    Size size() const { return size_; }
    int lines() const { return lines_; }
    float caret(std::size_t character) const;  // x, in a single line
    // `colors` hold until the character at which they end; what comes later has the last one.
    struct ColorRun {
        std::size_t end;
        Color color;
    };
    void draw(Renderer& renderer, const Transform& world, const std::vector<ColorRun>& colors, Color tint);

private:
    struct Character {
        char32_t code;
        std::size_t index;  // in the text
        Vec2 pen;
        const Glyph* glyph = nullptr;
        Vec2 corner;  // of the glyph's box
    };

    void findGlyphs();  // draws those that nobody has shown before

    GlyphSet* glyphs_ = nullptr;
    std::vector<Character> characters_;
    Size size_;
    float scale_ = 1;
    int lines_ = 0;
    int edition_ = 0;  // of the glyphs that were found
};
