#pragma once

#include <string_view>
#include <vector>

#include "engine/widget/widget.h"

// How the fill functions of this folder reach into a part. A layout may take any widget out of a part, so all of
// them allow for one that isn't there.
namespace inner {

template <class Kind = Widget>
Kind* named(Widget& part, std::string_view name) {
    return dynamic_cast<Kind*>(part.find(name));
}

template <class Kind>
std::vector<Kind*> children(const Widget& part) {
    std::vector<Kind*> found;
    for (const auto& child : part.children())
        if (auto* kind = dynamic_cast<Kind*>(child.get())) found.push_back(kind);
    return found;
}

void show(Widget& part, std::string_view name, bool shown);
void setText(Widget& part, std::string_view name, std::string_view text);
void setPicture(Widget& part, std::string_view name, std::string_view picture);
void setPlate(Widget& part, std::string_view name, std::string_view text);  // a box with a text; empty: hidden

}  // namespace inner
