#pragma once

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.h"

// What is drawn for a box of which the made art has no picture.
struct BoxLook {
    float radius = 0, width = 0;     // of the corners, of the line around it
    Color fill[2], line[2];          // upper and lower end
    std::optional<Color> rim, foot;  // thin dark edge outside; thick lower edge of what can be pressed
    float gloss = 0;                 // light on the upper half
    bool grain = false;              // wood
};

// Colours, boxes, icons and styles that all layouts share: res/ui/theme.json.
class Theme {
public:
    Theme();
    explicit Theme(std::string_view json);  // throws std::runtime_error that says what is wrong
    ~Theme();
    Theme(Theme&&) noexcept;
    Theme& operator=(Theme&&) noexcept;

    std::optional<Color> color(std::string_view nameOrHex) const;
    const BoxLook* box(std::string_view name) const;
    std::string picture(std::string_view iconOrFile) const;  // an icon's file; other names as they are
    bool isIcon(std::string_view name) const;
    const std::map<std::string, std::vector<std::string>>& fonts() const { return fonts_; }
    const nlohmann::json* style(const std::string& name) const;

private:
    std::map<std::string, Color, std::less<>> colors_;
    std::map<std::string, BoxLook, std::less<>> boxes_;
    std::set<std::string, std::less<>> icons_;
    std::map<std::string, std::vector<std::string>> fonts_;
    std::unique_ptr<nlohmann::json> styles_;
};
