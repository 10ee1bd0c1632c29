#pragma once

#include "engine/figure_art.h"

class Files;
class Pictures;
class Ui;

// What everything on a map is drawn with.
struct MapArt {
    MapArt(const Files& files, Pictures& pictures, Ui& ui)
        : files(files), pictures(pictures), ui(ui), figures(files, pictures) {}

    const Files& files;
    Pictures& pictures;
    Ui& ui;
    Figures figures;
};
