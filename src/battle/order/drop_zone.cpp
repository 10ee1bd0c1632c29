/*
 * Sorts the village's cells by what stands on them and answers from that map where units may be
 * put down. The constructor fills the map once from the building list; the queries only read it,
 * so buildings that fall later change nothing.
 */
#include "battle/order/drop_zone.h"

#include <algorithm>

#include "common/game_types.h"

DropZone::DropZone(const BuildList& village) {
    for (const auto& [id, record] : village) {
        const BuildRow* row = record.configData();
        if (!row) continue;
        const bool isHarmless = row->Type > TRAP_CATEGORY;
        const Land land = isHarmless ? Harmless : isHidden(record.bId) || row->Type == TRAP_CATEGORY ? Hidden : Built;
        // A CoverRect of 3 asks for 9 cells.
        for (const int cell : getRangeNumByNumAndRange(record.pos, row->CoverRect * row->CoverRect)) {
            const MapPoint point = getMapPointByNum(cell);
            if (!onGrid(point)) continue;
            land_[indexOf(point)] = land;
            keepsAway_[indexOf(point)] = !isHarmless && row->dispatch != 0;
        }
    }
    // One ring cell that is free, harmless or hidden is enough to make this false.
    ringIsFull_ = true;
    for (int i = 1; i <= gridWidth; ++i)
        for (const MapPoint cell : {MapPoint{i, 1}, {i, gridWidth}, {1, i}, {gridWidth, i}})
            ringIsFull_ = ringIsFull_ && at(cell) == Built;
}

bool DropZone::isBorder(MapPoint cell) const {
    return !keepsAway(cell) && std::ranges::any_of(getRangeByCenter(cell),
                                                   [&](const Neighbour& next) { return keepsAway({next.x, next.y}); });
}

bool DropZone::takesTap(MapPoint cell) const {
    if (isOpen(cell)) return true;
    if (!isBorder(cell)) return at(cell) != Built;
    // A border cell takes the tap if a neighbour on the grid is neither built on, nor border, nor
    // keeping troops away.
    return std::ranges::any_of(getRangeByCenter(cell), [this](const Neighbour& next) {
        const MapPoint beside{next.x, next.y};
        return onGrid(beside) && !isBorder(beside) && !keepsAway_[indexOf(beside)] && at(beside) != Built;
    });
}

bool DropZone::takesHeld(MapPoint cell) const { return at(cell) == Free && (isOpen(cell) || !isBorder(cell)); }
