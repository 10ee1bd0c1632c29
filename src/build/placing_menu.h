#pragma once

#include <functional>
#include <memory>

#include "build/map_art.h"
#include "engine/draw/geometry.h"

class Node;
class Widget;

// "Give up" and "build it here", beside a building that is being placed.
class PlacingMenu {
public:
    PlacingMenu(MapArt& art, Node& layer, Vec2 place, std::function<void(bool confirmed)> answered);
    ~PlacingMenu();
    void setPosition(Vec2 foot);
    void enableConfirm(bool enabled);
    Node* confirmButton();

private:
    std::shared_ptr<Node> root_;
    Vec2 place_;  // from the building's foot
    std::weak_ptr<Widget> confirm_;
};
