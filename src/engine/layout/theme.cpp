/*
 * Parses the theme's JSON into tables of colours, box looks, icon names, fonts and styles, and
 * answers lookups by name from them. The text constructor fills the tables in one pass and turns
 * JSON errors into std::runtime_error, so its caller gets a whole theme or an exception. Lookups
 * for colours, boxes and styles report an unknown name as nullopt or null, and the pointers they
 * return lead into the theme's own tables.
 */
#include "engine/layout/theme.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>

using nlohmann::json;

namespace {

std::optional<Color> readHex(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    unsigned value = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    // from_chars stops at the first character that isn't a hex digit, so "#12345G" would pass
    // without the comparison of `end`.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    // Six digits get a last byte of 0xFF: "#102030" becomes 0x102030FF, which the shifts split
    // into 0x10, 0x20, 0x30 and 0xFF.
    if (text.size() == 7) value = value << 8 | 0xFF;
    const auto part = [&](int shift) { return static_cast<unsigned char>(value >> shift & 0xFF); };
    return Color{part(24), part(16), part(8), part(0)};
}

Color mustBeColor(const json& value) {
    const auto color = readHex(value.get<std::string>());
    if (!color) throw std::runtime_error("no colour: " + value.dump());
    return *color;
}

BoxLook readBox(const json& value) {
    BoxLook look;
    look.radius = value.value("radius", 0.0f);
    look.width = value.value("width", 0.0f);
    look.gloss = value.value("gloss", 0.0f);
    look.grain = value.value("grain", 0) != 0;
    for (int i = 0; i < 2; ++i) {
        look.fill[i] = mustBeColor(value.at("fill").at(i));
        // Without "line", each end of the line takes the fill colour of the same end.
        look.line[i] = value.contains("line") ? mustBeColor(value["line"].at(i)) : look.fill[i];
    }
    if (value.contains("rim")) look.rim = mustBeColor(value["rim"]);
    if (value.contains("foot")) look.foot = mustBeColor(value["foot"]);
    return look;
}

}  // namespace

Theme::Theme() : styles_(std::make_unique<json>(json::object())) {}
Theme::~Theme() = default;
Theme::Theme(Theme&&) noexcept = default;
Theme& Theme::operator=(Theme&&) noexcept = default;

// Delegating to Theme() first gives styles_ the object that the last assignment writes into.
Theme::Theme(std::string_view text) : Theme() {
    try {
        const json all = json::parse(text, nullptr, true, true);
        for (const auto& [name, value] : all.at("colors").items()) colors_[name] = mustBeColor(value);
        for (const auto& [name, value] : all.at("boxes").items()) boxes_[name] = readBox(value);
        icons_ = all.at("icons").get<std::set<std::string, std::less<>>>();
        for (const auto& [name, value] : all.at("fonts").items()) fonts_[name] = value.get<std::vector<std::string>>();
        *styles_ = all.at("styles");
    } catch (const json::exception& error) {
        throw std::runtime_error(error.what());
    }
}

std::optional<Color> Theme::color(std::string_view nameOrHex) const {
    // A named colour wins; the name is read as hex only when the table doesn't have it.
    if (const auto found = colors_.find(nameOrHex); found != colors_.end()) return found->second;
    return readHex(nameOrHex);
}

const BoxLook* Theme::box(std::string_view name) const {
    const auto found = boxes_.find(name);
    return found == boxes_.end() ? nullptr : &found->second;
}

std::string Theme::picture(std::string_view iconOrFile) const {
    return isIcon(iconOrFile) ? "icon_" + std::string(iconOrFile) + ".png" : std::string(iconOrFile);
}

bool Theme::isIcon(std::string_view name) const { return icons_.contains(name); }

const json* Theme::style(const std::string& name) const {
    const auto found = styles_->find(name);
    return found == styles_->end() ? nullptr : &*found;
}
