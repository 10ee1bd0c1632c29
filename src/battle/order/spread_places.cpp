/*
 * Gives units dropped on one cell the free places in and around it by turns, starting over when
 * the list is through.
 */
#include "battle/order/spread_places.h"

#include <utility>

#include "battle/battle_field.h"

MapPoint SpreadPlaces::next(const BattleField& field, MapPoint cell) {
    if (std::exchange(cell_, cell) != cell) {
        places_.clear();
        turn_ = 0;
    }
    if (places_.empty())
        for (const auto [x, y] :
             {MapPoint{0, 0}, {-1, 0}, {1, 0}, {-1, -1}, {0, -1}, {1, 1}, {-1, 1}, {0, 1}, {1, -1}}) {
            const MapPoint place{cell.x + x, cell.y + y};
            if (onGrid(place, fineGridWidth) && !field.checkFirstTargetBuild(place)) places_.push_back(place);
        }
    // With no free place, the cell itself comes back unchecked.
    return places_.empty() ? cell : places_[turn_++ % places_.size()];
}
