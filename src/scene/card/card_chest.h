#pragma once

#include <memory>

#include "engine/draw/geometry.h"

class CardMap;
class Figure;
class Node;
class Sprite;

// The chest that waits on the map after a victory, and the arrow at the screen's edge that leads to it.
class CardChest {
public:
    CardChest(CardMap& map, Node& scene, Vec2 place);
    ~CardChest();

    void open();
    void point();  // once a frame

private:
    std::shared_ptr<Figure> treasureSpr;
    std::shared_ptr<Sprite> pointer_;
    bool isOpen_ = false;
};
