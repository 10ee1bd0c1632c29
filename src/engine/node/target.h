#pragma once

#include <functional>
#include <optional>

#include "engine/draw/geometry.h"

class ListView;
class Widget;

// Something that a guide points at and presses, and that a tour taps: a widget, a list's row, a building, a cell.
struct Target {
    std::function<std::optional<Rect>()> box;  // where it is now, on the screen; none while it can't be seen
    std::function<bool()> press;               // does what a tap does, past whatever lies above
};

Target targetOf(Widget& widget);                   // may outlive the widget, and then has no box
Target targetOf(ListView& list, std::size_t row);  // the row may be out of sight: pressing it scrolls there first
