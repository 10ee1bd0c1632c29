#pragma once

#include <array>
#include <functional>

#include "engine/node/touch.h"
#include "player/card/card_formation.h"
#include "ui/common/pieces/unit_cells.h"

class ImageView;

// The part "formation": six slots, and a finger that drags a card from one onto another. It keeps no formation; whoever
// holds it swaps the slots and shows it again.
class FormationGrid {
public:
    using Cards = std::array<HeroLook, MAX_FORMATION_POS_NUM>;  // by slot; type 0 is an empty one

    explicit FormationGrid(Widget& part);
    FormationGrid(const FormationGrid&) = delete;

    void show(const Cards& cards);
    std::function<void(int from, int to)> swapped;

private:
    using Handler = std::function<void(const Touch&)>;
    void listen(int pos, Handler TouchArea::* handler, TouchPhase phase);
    void follow(int pos, const Touch& touch, TouchPhase phase);
    void setDragItem(int pos);
    void endDrag();
    int getFormationPos(Vec2 screen) const;  // 0 outside every slot, and on an edge

    std::array<Widget*, MAX_FORMATION_POS_NUM> slots_;
    ImageView& dragged_;
    Cards cards_;
    int srcPos = INVALID_FORMATION_POS;
};
