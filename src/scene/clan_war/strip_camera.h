#pragma once

#include <functional>
#include <vector>

#include "engine/draw/geometry.h"

class Node;
struct Touch;

// Fingers on one strip of a war: one pans it up and down, two zoom it. The strip is anchored at its lower left, and has
// ground all around its size, so that a little beyond its ends and, zoomed out, beside it may be seen.
class StripCamera {
public:
    StripCamera(Node& window, Node& strip);
    StripCamera(const StripCamera&) = delete;

    std::function<void(Vec2 place)> tapped;

    void showTop();
    void centreOn(Vec2 point, float seconds);  // a point of the strip, as far as its edges allow

private:
    struct Finger {
        int id;
        Vec2 place, before;
    };

    void down(const Touch& touch);
    void up(const Touch& touch, bool cancelled);
    void followFingers();
    void pan(float distance);
    void pinch(const Finger& first, const Finger& second);
    void step(double seconds);
    void halt();
    Vec2 limited(Vec2 position) const;

    Node& strip_;
    std::vector<Finger> fingers_;
    bool bgIsMoved = false;  // this touch is no tap any more
    float panned_ = 0;       // since the last frame
    float speed_ = 0;        // of the pan, and then of the glide
};
