#pragma once

#include <vector>

#include "engine/node/node.h"

// The life of all who fight, as one node above them: no bar hides behind a roof, and together they are one draw call.
class LifeBars : public Node {
public:
    static constexpr double shownFor = 3;  // seconds after a hit or a healing

    static constexpr Color attackers{110, 226, 70}, defenders{255, 84, 56}, walls{240, 214, 150};

    struct Bar {
        Vec2 middle;
        Size size;
        double share = 1;
        Color color;
    };
    void clear() { bars_.clear(); }  // each frame begins without any
    void add(const Bar& bar) { bars_.push_back(bar); }

    void draw(Renderer& renderer) override;

private:
    std::vector<Bar> bars_;
};
