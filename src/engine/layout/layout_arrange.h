#pragma once

#include <functional>

#include "engine/layout/layout_element.h"

// The sizes of texts and pictures, which the arrangement asks for.
struct Measures {
    std::function<Size(const Element&)> text;  // of its text or sample, whichever is wider
    std::function<Size(const std::string& picture)> picture;
};

// Gives the element and all below it their places: the element itself takes the size it asks for, or `room`.
void arrange(Element& element, Size room, const Measures& measures);

// The anchor that the element's widget gets. A text is anchored at the side where it is aligned, and stays there when
// code changes it.
Vec2 anchorOf(const Element& element);
