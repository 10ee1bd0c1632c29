#pragma once

#include "engine/draw/geometry.h"

class Node;

// Heights of the screen.
struct Span {
    float from, to;
};

// The heights between which a tip in the middle of the screen covers no words, pictures or buttons. It may rest at
// `from`, which is as near to `wanted` as possible.
Span freeRoom(const Node& scene, Size tip, float wanted);
