#pragma once

#include "common/grid.h"

// Where things stand in a fight: points of the map's building layer, y up. Path cells count from 1.

constexpr Offset operator+(Offset a, Offset b) { return {a.x + b.x, a.y + b.y}; }
constexpr Offset operator-(Offset a, Offset b) { return {a.x - b.x, a.y - b.y}; }
constexpr Offset operator*(Offset a, double factor) { return {a.x * factor, a.y * factor}; }
// `distance` is not inline: only the battle target is built with the flags that round it alike on every device.
double distance(Offset a, Offset b);

Offset getPositionByXY(MapPoint pathCell);  // the middle of the cell
constexpr MapPoint villageCellOf(MapPoint pathCell) { return {(pathCell.x + 1) / 2, (pathCell.y + 1) / 2}; }
MapPoint villageCellAt(Offset point);     // the nearest on the grid
MapPoint villageCellUnder(Offset point);  // off the grid for a point beside it
MapPoint pathCellAt(Offset point);        // the nearest on the grid
Offset footOf(MapPoint anchor);           // lower corner of a building's plot
Offset middleOf(MapPoint anchor, int side);

// Facings of figures that turn, as common/facing.h numbers them. The facing decides where a shot leaves a tower, so it
// is found without the library's angle functions, whose results differ between devices.
int facingOf8(Offset direction);
int jq_get_type_by_angle2(Offset direction);
int jq_get_type_by_angle3(Offset direction);
