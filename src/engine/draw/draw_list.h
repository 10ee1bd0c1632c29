#pragma once

#include <SDL_render.h>

#include <array>
#include <vector>

#include "engine/draw/geometry.h"

// The draw calls of one global depth. They and their memory are used again in the next frame.
class DrawList {
public:
    struct Call {
        const void* page = nullptr;  // of the graphics device; none: plain colour
        Rect clip;
        std::vector<SDL_Vertex> corners;  // four for each quad
    };

    void clear();
    // The call that a quad with this box (on the design screen) may join.
    Call& callFor(const void* page, const Rect& clip, const Rect& box);
    int count() const { return used_; }
    const Call& operator[](int index) const { return calls_[index]; }

private:
    static constexpr int cell = 16, columns = 80, rows = 45;

    int open(const void* page, const Rect& clip);

    std::vector<Call> calls_;
    int used_ = 0;
    std::array<int, columns * rows> latest_{};  // the last call that drew in each cell of the screen
};
