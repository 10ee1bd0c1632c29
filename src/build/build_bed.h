#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/draw/geometry.h"

class Node;
class Pictures;
class Sprite;

// The ground below a building: a patch of grass, and the tiles that say whether it may stand there.
class BuildBed {
public:
    BuildBed(Pictures& pictures, Node& layer, Node& root, int side);
    ~BuildBed();

    void growGrass(std::string_view land);
    void setPosition(Vec2 foot);
    void mark(std::string_view tile);  // empty: shows the grass again

    Vec2 middle() const;  // from the foot

private:
    void layTiles();

    Pictures& pictures_;
    Node& layer_;
    Node& root_;
    int side_;
    std::shared_ptr<Sprite> grass_;  // on the layer, below all buildings
    std::vector<std::shared_ptr<Sprite>> tiles_;
    std::string_view shown_;
};
