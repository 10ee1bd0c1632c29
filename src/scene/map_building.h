#pragma once

#include <functional>
#include <memory>

#include "engine/geometry.h"

class Figure;
class Figures;
class Node;
struct BuildRecord;

// Provisional: one building on the map, until `BuildView` shows all of it.
class MapBuilding {
public:
    enum Bed { Normal, Free, Taken };

    MapBuilding(Figures& figures, Node& layer, const BuildRecord& record);
    ~MapBuilding();

    void setPosition(Vec2 foot);
    Vec2 position() const;
    void setDepth(int depth);
    void showBuildBed(Bed bed);
    void setSelected(bool selected);
    void setJoint(int joint);
    void follow(const BuildRecord& record);
    void gatherAnimation(int) {}
    void showMenu(std::function<void(bool confirmed)> answered);

private:
    std::shared_ptr<Figure> figure_;
    int joint_ = 0;
};
