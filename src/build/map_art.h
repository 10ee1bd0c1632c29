#pragma once

#include "common/grid.h"
#include "engine/figure/figure_art.h"

class Files;
class Pictures;
class Ui;

// What everything on a map is drawn with.
struct MapArt {
    const Files& files;
    Pictures& pictures;
    Ui& ui;
    Figures& figures;
};

constexpr Vec2 toVec(Offset point) { return {static_cast<float>(point.x), static_cast<float>(point.y)}; }
