#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "core/field_count.h"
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

// True, or an error of the program: a field that `each` forgets would be lost when the server restarts.
template <class T>
bool savesAllFields() {
    if constexpr (!requires(T& record) { record.subjects; })  // an account, whose fields a test counts
        if (layoutOf<T>().fields.size() < fieldsOf<T>())
            throw std::logic_error(std::string("`each` doesn't name all fields of what is saved as ") + T::savedAs);
    return true;
}

}  // namespace server
