#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/draw/geometry.h"

class Node;

// One finger (or the mouse) from going down to going up.
struct Touch {
    int id = 0;
    Vec2 place, previous, start;  // on the design screen
    Vec2 delta() const { return place - previous; }
};

enum class TouchPhase { Began, Moved, Ended, Cancelled };

// What a node does with fingers. The front-most node in drawing order is asked first. The one whose `began`
// answers true owns the finger until it ends or is cancelled; it may hand it over on the way
// (`Stage::handOver`), and whoever loses a finger hears `cancelled`.
class TouchArea {
public:
    std::function<bool(const Touch&)> began;
    std::function<void(const Touch&)> moved;
    std::function<void(const Touch&)> ended;
    std::function<void(const Touch&)> cancelled;
    // Sees fingers without taking them: those that nobody in front took, and those that something below this node in
    // the tree has taken. So a list sees the finger on a button of its row, and may have it handed over.
    std::function<void(const Touch&, TouchPhase)> watch;
    std::function<void(Vec2 place, float amount)> wheel;
    std::function<bool()> letsThrough;     // true while `began` takes no finger: the wheel passes, too
    std::function<bool(Vec2 world)> hits;  // in place of the node's box
    int priority = 0;                      // above 0: before all in drawing order, highest first
    float margin = 0;                      // widens the box on all sides
    bool enabled = true;

    bool reaches(const Node& node, Vec2 world) const;
};
