#pragma once

#include <array>
#include <functional>
#include <vector>

#include "common/grid.h"
#include "config/rows_card.h"
#include "engine/draw/geometry.h"
#include "pather/pather.h"
#include "player/card/card_formation.h"

// Converts between the cells of the fine grid and the points of the map.
struct CardGround {
    std::function<Vec2(MapPoint)> getPositionByXY;
    std::function<MapPoint(Vec2)> cellAt;
};

// Where both sides stand while one wave is fought, in fine cells.
struct WavePlaces {
    struct Side {
        std::array<MapPoint, MAX_FORMATION_POS_NUM> slots;
        MapPoint effect;  // of skills that fall on the whole side
    };
    Side own, opposing;
    int opposingFacing = 0;
};

const CardFieldRow& cardFieldOf(int dungeonId);  // the first dungeon's field for a dungeon that has none

// The places and ways of one card battle.
class CardField {
public:
    CardField(const CardFieldRow& row, CardGround ground);

    const WavePlaces& wave(int number) const;  // from 1; one that the field lacks is fought at its last place
    Vec2 startOf(int pos) const;
    Vec2 pointOf(MapPoint cell) const;                      // one off the grid counts as the nearest on it
    std::vector<Vec2> pathBetween(Vec2 from, MapPoint to);  // with its start; empty where there is none

private:
    CardGround ground_;
    MapPoint start_;
    std::vector<WavePlaces> waves_;
    Pather patherData;
};

float distanceBetween(Vec2 a, Vec2 b);
int countStandNum(Vec2 from, Vec2 to);  // the facing that looks there
