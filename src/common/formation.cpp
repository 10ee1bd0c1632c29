/*
 * Places a formation and its mirrored opponent on the map. The pattern's first cell is the pivot:
 * it lands on the anchor, and all other cells, the extra ones too, are turned around it.
 */
#include "common/formation.h"

#include <stdexcept>

namespace {

constexpr int rows = 7, columns = 9;
constexpr int gap = 4;  // between the two sides

// Cells count from 1, row by row: 31 is column 4, row 4.
MapPoint blockCell(int index) { return {(index - 1) % columns + 1, (index - 1) / columns + 1}; }

MapPoint turned(MapPoint d, Direction direction) {
    switch (direction) {
        case Direction::Up: return d;
        case Direction::Left: return {d.y, -d.x};
        case Direction::Down: return {-d.x, -d.y};
        case Direction::Right: return {-d.y, d.x};
    }
    throw std::invalid_argument("formation without a direction");
}

struct Placing {
    MapPoint pivot, anchor;
    Direction direction;

    Places own(std::span<const int> cells) const { return place(cells, false); }
    Places opposing(std::span<const int> cells) const { return place(cells, true); }

private:
    // The other side is the block upside down, one block and the gap further on.
    Places place(std::span<const int> cells, bool other) const {
        const MapPoint away = other ? turned({0, -(rows + gap)}, direction) : MapPoint{};
        Places places;
        for (const int index : cells) {
            // A 0 keeps an empty entry, so places stay in step with cells.
            if (index == 0) {
                places.emplace_back();
                continue;
            }
            const MapPoint cell = blockCell(index);
            // Facing Up with pivot cell 4, in row 1, the opponent's cell 4 is mirrored to row 7: 6
            // from the pivot, less 11, is 5 rows before the anchor, with 4 free rows between.
            const MapPoint d = turned({cell.x - pivot.x, (other ? rows + 1 - cell.y : cell.y) - pivot.y}, direction);
            places.push_back(MapPoint{anchor.x + d.x + away.x, anchor.y + d.y + away.y});
        }
        return places;
    }
};

}  // namespace

Formation jq_transform_formation(std::span<const int> pattern, Direction direction, MapPoint anchor,
                                 std::span<const int> extra) {
    // Without a first cell there is no pivot.
    if (pattern.empty() || pattern.front() == 0) throw std::invalid_argument("formation without a first cell");
    const Placing placing{blockCell(pattern.front()), anchor, direction};
    return {placing.own(pattern), placing.opposing(pattern), placing.own(extra), placing.opposing(extra)};
}
