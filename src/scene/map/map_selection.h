#pragma once

#include <vector>

#include "player/building/map_occupancy.h"

constexpr std::int64_t newBuilding = 0;  // it gets its server index when it is bought

// A building that hovers over the map. Its cells count as free until it comes down.
struct HeldBuilding {
    std::int64_t building = newBuilding;
    int side = 1;
    MapPoint home;  // where it was taken from
    MapPoint cell;  // where it hovers
    MapPoint rest;  // where it would come down now

    Footprint place() const { return {cell, side}; }
};

// What the player holds on a map: a new building, one that was picked, or a row of walls. A finger drags it from cell
// to cell; it comes down when the selection ends.
class MapSelection {
public:
    enum State { Idle, Placing, Selected };

    explicit MapSelection(MapOccupancy& standing, bool mayDrag = true) : standing_(standing), mayDrag_(mayDrag) {}

    State state() const { return state_; }
    const std::vector<HeldBuilding>& held() const { return held_; }  // of a row, the wall that was picked comes first
    std::vector<int> heldBuildings() const;                          // their server indexes
    std::int64_t chosen() const { return state_ == Selected ? held_.front().building : MapOccupancy::none; }
    bool isRow() const { return row_; }
    bool dragging() const { return dragging_; }
    bool outside() const { return outside_; }  // the finger has left the grid, and the building floats there
    bool canStand() const;                     // whether everything held may stand where it hovers

    void place(int side, MapPoint cell);                                      // begins to place a new building
    void choose(std::int64_t building, Footprint place, bool fixed = false);  // fixed: it can't be dragged
    void chooseRow(const std::vector<HeldBuilding>& others);                  // walls in line with the chosen one

    // A finger goes down, on a cell and perhaps on something that floats outside the grid. True: it takes hold of what
    // is selected. Otherwise `ready` tells which building a tap would mean.
    bool press(MapPoint cell, bool onFloating = false);
    void grab() { dragging_ = state_ != Idle; }  // by a finger that is down already, wherever it is
    bool drag(MapPoint cell);                    // true: something hovers elsewhere now
    void release() { dragging_ = false; }
    std::int64_t ready() const { return ready_; }
    void mapMoved() { ready_ = MapOccupancy::none; }  // the touch is no tap then

    void rotateAllWall();  // a quarter turn about the chosen wall

    // What was selected comes down and covers its cells.
    struct Dropped {
        std::vector<HeldBuilding> buildings;  // at `rest`
        bool moved = false;                   // the server must hear of it
    };
    Dropped drop();
    void forget();  // lets go of everything without putting it down

private:
    bool moveTo(MapPoint cell);
    void settle();

    MapOccupancy& standing_;
    bool mayDrag_;
    State state_ = Idle;
    std::vector<HeldBuilding> held_;
    std::int64_t ready_ = MapOccupancy::none;
    bool row_ = false, fixed_ = false, dragging_ = false, outside_ = false, rowFits_ = false;
};
