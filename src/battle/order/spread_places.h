#pragma once

#include <vector>

#include "common/grid.h"

class BattleField;

// Units that are dropped on one cell, one after the other, come to stand beside each other.
class SpreadPlaces {
public:
    MapPoint next(const BattleField& field, MapPoint cell);

private:
    MapPoint cell_;
    std::vector<MapPoint> places_;
    std::size_t turn_ = 0;
};
