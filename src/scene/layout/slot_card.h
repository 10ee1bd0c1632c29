#pragma once

#include <memory>
#include <string>
#include <vector>

#include "build/map_art.h"
#include "engine/layout/bind.h"
#include "player/building/layouts.h"

class BuildView;

std::string slotName(int slot);  // "村庄阵型2"

// One of the six slots: a small picture of its layout, and what keeps it from being used.
class SlotCard {
public:
    SlotCard(MapArt& art, Widget& panel, int slot);
    ~SlotCard();

    void show(const Build_Model& village, const Build_Edit_Model& layouts);
    void showArrow(bool shown);  // "copy it here"
    Widget& panel() { return panel_; }

private:
    void drawPicture(const Build_Model& placed);

    MapArt& art_;
    Widget& panel_;
    const Bind bind_;
    const int slot_;
    std::shared_ptr<Node> land_;
    std::vector<std::unique_ptr<BuildView>> buildings_;
    Layout drawn_;
};
