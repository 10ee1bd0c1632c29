#pragma once

#include <array>

#include "common/grid.h"
#include "player/building/building.h"

// Where an attacker may put down units: neither on the village nor right beside it. Fallen buildings keep their ground.
// No village can be sealed: the outermost ring of the grid takes units wherever nothing is built, and when that ring is
// full of buildings, so does every gap between them.
class DropZone {
public:
    explicit DropZone(const BuildList& village);

    bool keepsAway(MapPoint cell) const { return onGrid(cell) && keepsAway_[indexOf(cell)]; }
    bool isBorder(MapPoint cell) const;  // beside what keeps troops away
    bool takesTap(MapPoint cell) const;  // a finger that is only just inside the border is meant for outside
    bool takesHeld(MapPoint cell) const;

private:
    // Harmless: decoration and obstacles. Hidden: traps and the hidden tower.
    enum Land : char { Free, Harmless, Hidden, Built };

    Land at(MapPoint cell) const { return onGrid(cell) ? land_[indexOf(cell)] : Free; }
    bool isOpen(MapPoint cell) const { return at(cell) != Built && (ringIsFull_ || isOnRing(cell)); }
    static bool isOnRing(MapPoint cell) {
        return onGrid(cell) && (cell.x == 1 || cell.y == 1 || cell.x == gridWidth || cell.y == gridWidth);
    }

    std::array<Land, gridWidth * gridWidth> land_{};
    std::array<bool, gridWidth * gridWidth> keepsAway_{};
    bool ringIsFull_ = false;
};
