#pragma once

#include <array>

#include "common/constants_map.h"
#include "engine/draw/geometry.h"

class Node;

// Pans, pinches and glides a map below a window. The camera is the map node's own place, anchor and scale; nothing else
// moves. A view feeds it with fingers and steps it once a frame.
class MapCamera {
public:
    explicit MapCamera(Node& map) : map_(map) {}

    // Each answers whether the map moved: then the touch is no tap.
    bool pan(Vec2 finger);
    bool pinch(std::array<Vec2, 2> fingers, std::array<Vec2, 2> before);
    void released();  // the last finger is up: the map glides on
    void wheel(Vec2 pointer, float amount);
    void step(double seconds);

    void moveBGto(Vec2 screenPoint);  // brings it to the middle
    void mapCamerTo(Vec2 distance);   // unclamped: a scene's first view
    void fixBGPosition();
    bool gliding() const { return glideLeft_ > 0; }

    bool enableMapScale = true;
    float smallest = jq_scene_min_scale, largest = jq_scene_max_scale;

private:
    struct Wheel {
        Vec2 pointer;
        float amount = 0, distance = 0;
        int stepsLeft = 0;
        double until = 0;
    };

    Vec2 sizeOnScreen() const;
    Vec2 origin() const;  // its lower left corner on the screen
    Vec2 moved(Vec2 distance);
    void wheelStep();

    Node& map_;
    Vec2 panned_, speed_;
    double panTime_ = 0, glideLeft_ = 0;
    bool panning_ = false, justPinched_ = false;
    Wheel wheel_;
};
