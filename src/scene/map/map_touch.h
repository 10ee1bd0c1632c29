#pragma once

#include <functional>
#include <vector>

#include "engine/draw/geometry.h"

class MapCamera;
class Node;
struct Touch;

// What fingers on a map mean: a tap, something that is dragged, or a look around. Moves are gathered until the next
// frame, so that a quick mouse makes no more work than a slow one.
class MapTouch {
public:
    MapTouch(Node& area, MapCamera& camera);

    std::function<bool(Vec2 place)> pressed;  // the first finger; true: it takes hold of something, and the map stays
    std::function<void(Vec2 place)> dragged;
    std::function<void()> released;  // of what was held
    std::function<void()> mapMoved;  // this touch is no tap any more
    std::function<void(Vec2 place)> tapped;

    void step();  // once a frame

    bool rests() const { return isTap_ && !fingers_.empty(); }  // a finger lies still; if it goes now, it was a tap
    void takeHold();                                            // that finger drags from now on, and the map stays

private:
    struct Finger {
        int id;
        Vec2 place, before;
    };

    void down(const Touch& touch);
    void up(const Touch& touch, bool cancelled);
    void maybeTake(const Touch& touch);
    void moveMap();

    Node& area_;
    MapCamera& camera_;
    std::vector<Finger> fingers_;
    bool holds_ = false, isTap_ = false;
};
