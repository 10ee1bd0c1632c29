#pragma once

#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/layout/layout_element.h"

class Theme;

// The keys of one element: its own, then those of its styles.
class ElementKeys {
public:
    ElementKeys(const nlohmann::json& own, std::vector<const nlohmann::json*> styles, const Theme& theme)
        : own_(own), styles_(std::move(styles)), theme_(theme) {}

    const nlohmann::json* find(const char* key) const;
    const nlohmann::json& own() const { return own_; }

    float number(const char* key, float otherwise) const;
    bool flag(const char* key) const;
    std::string text(const char* key) const;  // numbers too, as they are written
    std::optional<Color> color(const char* key) const;
    std::vector<float> numbers(const char* key) const;  // one or a list
    std::vector<std::string> words(const char* key) const;

private:
    const nlohmann::json& own_;
    std::vector<const nlohmann::json*> styles_;
    const Theme& theme_;
};

void readPlace(Element& element, const ElementKeys& keys);
void readLook(Element& element, const ElementKeys& keys, const Theme& theme);
void readTextKeys(Element& element, const ElementKeys& keys);
std::optional<Align> readAlign(const std::string& word);

// The first key that no kind of element knows, surely a slip of the pen; empty when all are known.
std::string unknownKey(const nlohmann::json& element);
