#pragma once

#include <vector>

#include "engine/node/node.h"
#include "scene/map/base_border.h"

class MapView;
class Pictures;
class Sprite;

// The border around the base as tiles on the ground. Tiles are kept for the next time.
class BorderTiles {
public:
    BorderTiles(MapView& map, Pictures& pictures) : map_(map), pictures_(pictures) {}

    void showBaseMap(const std::vector<BorderCell>& border, Color tint = {});
    void removeAllBase();  // fades them out

private:
    Sprite& tile(std::size_t index);

    MapView& map_;
    Pictures& pictures_;
    std::vector<Sprite*> tiles_;  // on the map's layer, shown or hidden
    std::size_t shown_ = 0;
};
