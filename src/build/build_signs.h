#pragma once

#include <functional>
#include <memory>

#include "build/build_look.h"
#include "build/map_art.h"
#include "engine/draw/geometry.h"

class ImageView;
class Label;
class Node;
class ProgressBar;
class Widget;

// What hovers over a building, in front of all others: the time of its work, a word to the player, a bubble of goods.
class BuildSigns {
public:
    BuildSigns(MapArt& art, Node& layer) : art_(art), layer_(layer) {}
    ~BuildSigns();

    void show(const BuildLook& look);
    void hideTag(bool hidden);                  // while the building's name stands there
    void showArrow(float height, float scale);  // the guide's arrow; it bounces in place of the tag
    void hideArrow();
    void setPosition(Vec2 foot);
    std::function<void()> gather;

private:
    // The time that work takes.
    struct Panel {
        std::shared_ptr<Widget> root;
        ImageView& clock;
        ImageView& product;
        ProgressBar& bar;
        Label& time;
    };
    Panel makePanel(const BuildLook& look);
    void showJob(const BuildLook& look);
    void showTag(const BuildLook& look);
    void showOrHideTag();
    void showGoods(const BuildLook& look);
    std::shared_ptr<Widget> hang(const char* layout, float height, int depth);
    Node& board();

    MapArt& art_;
    Node& layer_;
    Vec2 foot_;
    std::shared_ptr<Node> board_;  // on the layer; most buildings have none
    std::unique_ptr<Panel> panel_;
    std::shared_ptr<Widget> tag_, bubble_;
    std::shared_ptr<Node> arrow_;
    BuildLook shown_;
    bool tagHidden_ = false;
};
