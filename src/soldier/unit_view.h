#pragma once

#include <memory>
#include <string_view>

#include "build/map_art.h"
#include "engine/draw/geometry.h"

class Figure;
class Node;
class Sprite;

// A soldier, hero or villager as it is seen on a map, whoever moves it.
class UnitView {
public:
    UnitView(MapArt& art, Node& layer, int type, int level);
    ~UnitView();

    void setLevel(int level);                       // shows the figure of that level
    void setPosition(Vec2 feet, float height = 0);  // height: of a hop, above its shadow
    void setVisible(bool visible);
    // The movement is "run", "act", "gua" ...; facings are 1 to 8, from left clockwise. `again` starts a movement anew
    // even if it runs already.
    void play(std::string_view movement, int facing, bool again = false);
    void showSide(bool attacks, float scale);  // a ring under its feet
    void setShadowVisible(bool visible);

    Figure& figure() { return *figure_; }  // for tints and effects on it

private:
    void makeFigure(int level);

    MapArt& art_;
    Node& layer_;
    int type_;
    bool flies_ = false;
    std::shared_ptr<Figure> figure_;
    std::shared_ptr<Sprite> shadow_;
};
