#pragma once

#include <pugixml.hpp>
#include <string_view>

// The value that follows a key in a property list's dict; none when it isn't there.
inline pugi::xml_node valueOf(pugi::xml_node dict, std::string_view key) {
    for (pugi::xml_node each = dict.child("key"); each; each = each.next_sibling("key"))
        if (each.text().get() == key) return each.next_sibling();
    return {};
}
