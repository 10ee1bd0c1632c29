/*
 * Turns the JSON keys of a layout element into the fields of an Element. ElementKeys finds each
 * key in the element itself or else in its styles, and converts it to a number, flag, text, colour
 * or list. readPlace(), readLook() and readTextKeys() each fill their own part of the Element
 * through it and do not depend on one another's order. Boxes and colours that the theme lacks
 * throw, and unknownKey() finds keys that no reader knows.
 */
#include "engine/layout/element_keys.h"

#include <fmt/format.h>

#include <charconv>
#include <set>
#include <sstream>

#include "engine/layout/theme.h"

using nlohmann::json;

// The element's own value wins, then the style that was named last, hence the reverse loop. An own
// value hides the style's even if it is of the wrong type. The result points into the JSON, which
// must outlive its use.
const json* ElementKeys::find(const char* key) const {
    if (const auto found = own_.find(key); found != own_.end()) return &*found;
    for (auto style = styles_.rbegin(); style != styles_.rend(); ++style)
        if (const auto found = (*style)->find(key); found != (*style)->end()) return &*found;
    return nullptr;
}

// A value of another type counts as missing: "grow": "2" gives `otherwise`. "fit" relies on this,
// as it may be a number or a flag.
float ElementKeys::number(const char* key, float otherwise) const {
    const json* value = find(key);
    return value && value->is_number() ? value->get<float>() : otherwise;
}

// An element can switch off what its style switches on, since its own false is found first.
bool ElementKeys::flag(const char* key) const {
    const json* value = find(key);
    return value && value->is_boolean() && value->get<bool>();
}

// Numbers are accepted as text, so "text": 12 shows "12". Flags, lists and objects give an empty
// string.
std::string ElementKeys::text(const char* key) const {
    const json* value = find(key);
    if (!value) return {};
    return value->is_string() ? value->get<std::string>() : value->is_number() ? value->dump() : std::string();
}

// A missing colour is no error and leaves the choice to the caller; a name that the theme does not
// know throws.
std::optional<Color> ElementKeys::color(const char* key) const {
    const std::string name = text(key);
    if (name.empty()) return std::nullopt;
    const auto color = theme_.color(name);
    if (!color) throw std::runtime_error(fmt::format("\"{}\" is no colour", name));
    return color;
}

std::vector<float> ElementKeys::numbers(const char* key) const {
    const json* value = find(key);
    if (!value) return {};
    // A lone number becomes a list of one, so "gap": 8 and "gap": [8] mean the same. Unlike
    // number(), other types throw here.
    if (value->is_number()) return {value->get<float>()};
    return value->get<std::vector<float>>();
}

// Splits at white space: "top left 10 -5" gives four words, a missing key none.
std::vector<std::string> ElementKeys::words(const char* key) const {
    std::istringstream stream(text(key));
    return {std::istream_iterator<std::string>(stream), {}};
}

// Words for both axes share one value: "left" and "top" are both Start. Whoever needs the axis
// must look at the word itself, as readAt() does.
std::optional<Align> readAlign(const std::string& word) {
    if (word == "left" || word == "top" || word == "start") return Align::Start;
    if (word == "right" || word == "bottom" || word == "end") return Align::End;
    if (word == "center") return Align::Center;
    if (word == "fill") return Align::Stretch;
    if (word == "spread") return Align::Spread;
    return std::nullopt;
}

namespace {

// "top left 10 -5": a side or a corner, then how far from there, y up.
Placing readAt(const ElementKeys& keys) {
    Placing at;
    const json* value = keys.find("at");
    if (!value) return at;
    // A list is a fixed place and sets no side. With fewer than two entries at() throws.
    if (value->is_array()) {
        at.place = Vec2{value->at(0), value->at(1)};
        return at;
    }
    std::vector<float> moves;
    for (const auto& word : keys.words("at")) {
        float number = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
        // The whole word must be a number. "10px" stops early and "+5" is not accepted by
        // from_chars, so both go on as words and are refused below.
        if (error == std::errc() && end == word.data() + word.size()) {
            moves.push_back(number);
            continue;
        }
        const auto align = readAlign(word);
        if (!align) throw std::runtime_error(fmt::format("\"at\" does not know \"{}\"", word));
        if (word == "left" || word == "right") {
            at.x = align;
        } else if (word == "top" || word == "bottom") {
            at.y = align;
        } else {
            // "center" or "fill" takes only the axes that are still open: "top center" keeps the
            // top and centres x. In "center top" both are centred first, then the top replaces y.
            at.x = at.x.value_or(*align);
            at.y = at.y.value_or(*align);
        }
    }
    // A single side is centred along the other axis: "top" means the middle of the upper edge.
    if (at.x && !at.y) at.y = Align::Center;
    if (at.y && !at.x) at.x = Align::Center;
    // One number moves along x only; numbers after the second are ignored.
    if (!moves.empty()) at.moved = {moves[0], moves.size() > 1 ? moves[1] : 0};
    return at;
}

// Four numbers are taken as they stand and two are repeated, so 8 and 4 give 8, 4, 8, 4. Of any
// other count the first serves all four sides.
Insets readInsets(const std::vector<float>& n) {
    if (n.size() == 4) return {n[0], n[1], n[2], n[3]};
    if (n.size() == 2) return {n[0], n[1], n[0], n[1]};
    return n.empty() ? Insets{} : Insets{n[0], n[0], n[0], n[0]};
}

// One number counts for both axes, none gives zero.
Vec2 readPair(const std::vector<float>& n) { return n.empty() ? Vec2{} : Vec2{n[0], n.size() > 1 ? n[1] : n[0]}; }

}  // namespace

void readPlace(Element& element, const ElementKeys& keys) {
    element.at = readAt(keys);
    element.grow = keys.number("grow", 0);
    const Vec2 size = readPair(keys.numbers("size"));
    // "width" and "height" override their part of "size": a size of 100 with a width of 50 gives
    // 50 by 100.
    element.wanted = {keys.number("width", size.x), keys.number("height", size.y)};
    element.gap = readPair(keys.numbers("gap"));
    element.pad = readInsets(keys.numbers("pad"));
    // Set only when the key is there, so that the Element's own default survives otherwise.
    if (const auto anchor = keys.numbers("anchor"); !anchor.empty()) element.anchor = readPair(anchor);
    // An unknown word falls back to Start here, while for "items" it leaves the value unset.
    if (const auto align = keys.text("align"); !align.empty()) element.align = readAlign(align).value_or(Align::Start);
    if (const auto items = keys.text("items"); !items.empty()) element.items = readAlign(items);
    element.touch = keys.number("touch", 0);
}

void readLook(Element& element, const ElementKeys& keys, const Theme& theme) {
    element.box = keys.text("box");
    element.onBox = keys.text("on");
    element.fill = keys.text("fill");
    // Checked while the layout is read, so that a misspelt box is reported by its name at once.
    // Empty means that no box is wanted.
    for (const auto& box : {element.box, element.onBox, element.fill})
        if (!box.empty() && !theme.box(box)) throw std::runtime_error(fmt::format("the theme has no box \"{}\"", box));
    element.image = theme.picture(keys.text("image"));
    element.tint = keys.color("tint");
    element.opacity = keys.number("opacity", 1);
    element.scale = keys.number("scale", 1);
    element.rotation = keys.number("rotation", 0);
    element.hidden = keys.flag("hidden");
    element.disabled = keys.flag("disabled");
    element.gray = keys.flag("gray");
    element.clips = keys.flag("clips");
    element.silent = keys.flag("silent");
    element.flipX = keys.flag("flipX");
    element.flipY = keys.flag("flipY");
    element.stretch = keys.flag("stretch");
    element.blocks = keys.flag("blocks");
}

void readTextKeys(Element& element, const ElementKeys& keys) {
    element.text = keys.text("text");
    element.sample = keys.text("sample");
    element.placeholder = keys.text("placeholder");
    element.maxLength = static_cast<int>(keys.number("max", 0));
    // "any" is the only word with a meaning here; a number fails the comparison and is read as a
    // count.
    element.lines = keys.text("lines") == "any" ? anyLines : static_cast<int>(keys.number("lines", 0));
    // One key feeds two fields: "fit": 14 sets fit to 14 and leaves fitsBox false, "fit": true
    // leaves fit at 0 and sets fitsBox.
    element.fit = keys.number("fit", 0);
    element.fitsBox = keys.flag("fit");
    if (const auto align = keys.text("text-align"); !align.empty()) element.textAlign = readAlign(align);

    TextStyle& style = element.textStyle;
    // Without the key the TextStyle keeps its own default face.
    if (const auto face = keys.text("face"); !face.empty()) style.face = face;
    style.size = static_cast<int>(keys.number("font", 24));
    style.outline = static_cast<int>(keys.number("outline", 0));
    style.shadow = keys.flag("shadow");
    style.color = keys.color("color").value_or(Color{});
}

// Returns the first key that is not in the list, or an empty string when all are known. It looks
// only at the element's own level, not into nested values. A key that a reader newly asks for must
// be added here too, or it is reported as unknown.
std::string unknownKey(const json& element) {
    static const std::set<std::string, std::less<>> known{
        "name",    "type",    "style",    "tag",    "row",         "column",  "grid",  "stack",  "cells",      "repeat",
        "each",    "from",    "gap",      "pad",    "align",       "items",   "pack",  "across", "grow",       "at",
        "size",    "width",   "height",   "anchor", "touch",       "box",     "on",    "fill",   "image",      "tint",
        "opacity", "scale",   "rotation", "hidden", "disabled",    "gray",    "clips", "silent", "flipX",      "flipY",
        "stretch", "blocks",  "text",     "sample", "placeholder", "max",     "lines", "fit",    "text-align", "face",
        "font",    "outline", "shadow",   "color",  "value",       "checked", "slot"};
    for (const auto& [key, value] : element.items())
        if (!known.contains(key)) return key;
    return {};
}
