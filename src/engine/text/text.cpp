/*
 * Lays a text out once and draws it as often as needed. The constructor wraps, shrinks and cuts
 * the lines, then stores a pen position for each character in units before scaling; draw() applies
 * the scale. Glyphs are looked up only at drawing, and again whenever the set has a new edition.
 * The shape keeps a pointer to its GlyphSet, which must outlive it.
 */
#include "engine/text/text.h"

#include <algorithm>

#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"
#include "engine/text/text_wrap.h"

namespace {

constexpr float smallestShrink = 0.7f;  // below that, a wrapped text is cut
constexpr char32_t dots = U'…';

float startOf(const TextLine& line, float width, Align align) {
    const float left = width - line.width;
    return align == Align::Center ? left / 2 : align == Align::End ? left : 0;
}

}  // namespace

TextShape::TextShape(GlyphSet& glyphs, std::u32string_view text, const TextRoom& room) : glyphs_(&glyphs) {
    const auto advance = [this](char32_t code) { return glyphs_->advance(code); };
    auto lines = wrapText(text, room.width, advance);
    const auto tooMany = [&] { return room.lines > 0 && lines.size() > static_cast<std::size_t>(room.lines); };
    // A smaller scale leaves more room to wrap into: a width of 200 at scale 0.8 holds lines of
    // 250.
    while (room.width > 0 && tooMany() && scale_ > smallestShrink) {
        scale_ -= 0.05f;
        lines = wrapText(text, room.width / scale_, advance);
    }
    const bool cut = room.width > 0 && tooMany();
    if (cut) {
        lines.resize(room.lines);
        TextLine& last = lines.back();
        // Takes characters off until the dots fit; if none is left, the dots stand alone.
        while (last.to > last.from && last.width + advance(dots) > room.width / scale_)
            last.width -= advance(text[--last.to]);
    }

    float widest = 0;
    for (const auto& line : lines) widest = std::max(widest, line.width);
    // Replaces the scale with the one that just fits: a widest line of 200 in a fit of 150 gives
    // 0.75.
    if (room.fit > 0 && widest * scale_ > room.fit) scale_ = room.fit / widest;
    lines_ = static_cast<int>(lines.size());
    const float width = room.width > 0 ? room.width / scale_ : widest;
    const float height = glyphs_->lineHeight() * lines_;
    size_ = {width * scale_, height * scale_};

    // Coordinates grow upwards, so the first line starts at the full height.
    float top = height;
    for (const auto& line : lines) {
        float x = startOf(line, width, room.align);
        const float y = top - glyphs_->baseline();
        for (std::size_t i = line.from; i < line.to; ++i) {
            characters_.push_back({text[i], i, {x, y}});
            x += advance(text[i]);
        }
        // The dots take the index of the first character cut off, and so its colour.
        if (cut && &line == &lines.back()) characters_.push_back({dots, line.to, {x, y}});
        top -= glyphs_->lineHeight();
    }
}

// Takes the end of the last character before the given one: 0 gives the start, an index past the
// end gives the end of the text.
float TextShape::caret(std::size_t character) const {
    float x = 0;
    for (const auto& each : characters_)
        if (each.index < character) x = each.pen.x + glyphs_->advance(each.code);
    return x * scale_;
}

void TextShape::findGlyphs() {
    edition_ = glyphs_->edition();
    for (auto& character : characters_) {
        character.glyph = &glyphs_->glyph(character.code);
        const Vec2 pen{glyphs_->onPixel(character.pen.x), glyphs_->onPixel(character.pen.y)};
        character.corner = pen + character.glyph->box.origin;
    }
}

void TextShape::draw(Renderer& renderer, const Transform& world, const std::vector<ColorRun>& colors, Color tint) {
    if (!glyphs_) return;
    // A new shape has edition 0 and sets start at 1, so the first draw finds the glyphs too.
    if (edition_ != glyphs_->edition()) findGlyphs();
    Transform scaled = Transform{scale_, 0, 0, scale_, 0, 0}.then(world);
    if (scaled.a == 1 && scaled.d == 1) {
        scaled.tx = glyphs_->onPixel(scaled.tx);
        scaled.ty = glyphs_->onPixel(scaled.ty);
    }
    // Indexes only rise, so one pass over the runs is enough: with runs ending at 3 and 10,
    // character 3 takes the second.
    auto run = colors.begin();
    for (const auto& character : characters_) {
        const auto& [page, source, box] = *character.glyph;
        if (!page) continue;
        while (run != colors.end() && run + 1 != colors.end() && character.index >= run->end) ++run;
        const Color color = run == colors.end() ? tint : tint * run->color;
        renderer.sprite(*page, scaled, {character.corner, box.size}, source, color);
    }
}
