#pragma once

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
