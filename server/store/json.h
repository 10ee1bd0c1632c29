#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/type_layout.h"

// The form in which plain structs with `each` are saved. Texts may hold any bytes.
namespace server {

void writeJson(std::string& out, const TypeLayout& type, const void* value);

// What the text lacks keeps its value. Members of the outermost object that the struct doesn't name go to `other`.
// Throws when the text is damaged.
using OtherMember = std::function<void(const std::string& name, const std::string& json)>;
void readJson(std::string_view text, const TypeLayout& type, void* value, const OtherMember& other = {});

template <class T>
std::string toJson(const T& value) {
    std::string text;
    writeJson(text, layoutOf<T>(), &value);
    return text;
}
template <class T>
void fromJson(std::string_view text, T& value) {
    readJson(text, layoutOf<T>(), &value);
}

}  // namespace server
