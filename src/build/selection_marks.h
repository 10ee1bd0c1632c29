#pragma once

#include <memory>
#include <vector>

#include "build/build_look.h"
#include "build/map_art.h"
#include "engine/draw/geometry.h"

class Node;

// What a selected building has around it: corners, name and level, and how far it reaches.
class SelectionMarks {
public:
    SelectionMarks(MapArt& art, Node& layer, const BuildLook& look, bool labels);
    ~SelectionMarks();
    void setPosition(Vec2 foot);
    void show(const BuildLook& look);  // once the building's look has changed
    void showWords(bool shown);        // name, level and reach: not while it is dragged

private:
    void addCorners(int side);
    void addLabels(const BuildLook& look);
    void addRings(const BuildLook& look, const BuildRow& row);
    void addRing(const char* picture, float reach);

    MapArt& art_;
    Node& layer_;
    Vec2 middle_;                  // of its plot, from the foot
    std::shared_ptr<Node> front_;  // in front of everything
    Node& words_;
    const bool labels_;
    std::vector<std::shared_ptr<Node>> rings_;  // below whoever walks there
};
