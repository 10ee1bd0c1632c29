/*
 * Turns a dungeon's row of the field table into what a card battle needs: starting places, the
 * stands of both sides for each wave, and a grid for finding paths. Table cells are coarse, and
 * fineCellOf brings them to the fine grid that all later work uses. Points of the map are reached
 * only through the two functions of CardGround. Cells are counted from 1 here, but from 0 in the
 * pather.
 */
#include "scene/card/card_field.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "common/constants_card.h"
#include "common/facing.h"
#include "common/formation.h"
#include "config/tables.h"
#include "core/log.h"

namespace {

constexpr int firstDungeon = 101;
constexpr std::array effectCell{31};  // in the block of a formation

// A coarse cell covers two by two fine ones, and this gives the one with the highest numbers: (3,
// 5) becomes (6, 10).
MapPoint fineCellOf(int cell) {
    const MapPoint point = getMapPointByNum(cell);
    return {point.x * 2, point.y * 2};
}

MapPoint heldOnGrid(MapPoint cell) {
    return {std::clamp(cell.x, 1, fineGridWidth), std::clamp(cell.y, 1, fineGridWidth)};
}

std::string patherGridOf(const CardFieldRow& row) {
    std::string grid(fineGridWidth * fineGridWidth, 'A');
    for (const int obstacle : row.jq_card_battle_obs_pos) {
        const MapPoint corner = fineCellOf(obstacle);
        if (!onGrid(corner, fineGridWidth)) continue;
        // An obstacle fills its whole coarse cell: with the corner (6, 10) these are the columns 5
        // and 6 and the rows 9 and 10. Cell numbers start at 1, hence the - 1 for the string.
        for (const int x : {corner.x - 1, corner.x})
            for (const int y : {corner.y - 1, corner.y}) grid[getNumByTinyMapPoint(x, y) - 1] = '0';
    }
    return grid;
}

WavePlaces::Side sideOf(const Places& slots, const Places& extra) {
    // Needs at least one extra place, which placesOf ensures by passing effectCell, and no more
    // slots than the array holds.
    WavePlaces::Side side{.slots = {}, .effect = *extra.front()};
    std::ranges::transform(slots, side.slots.begin(), [](const auto& place) { return *place; });
    return side;
}

// The monsters stand on the pattern itself; the player's cards stand opposite.
WavePlaces placesOf(MapPoint anchor, Direction direction, int pattern) {
    constexpr std::array facings{4, 2, 8, 6};  // by direction
    const Formation formation = jq_transform_formation(jq_formation_config[pattern], direction, anchor, effectCell);
    return {.own = sideOf(formation.opposing, formation.extraOpposing),
            .opposing = sideOf(formation.own, formation.extraOwn),
            .opposingFacing = facings[static_cast<int>(direction) - 1]};
}

}  // namespace

const CardFieldRow& cardFieldOf(int dungeonId) {
    // Static, because the caller gets a reference that has to stay valid after the return.
    static const CardFieldRow bare;
    if (const CardFieldRow* own = g_CSVHashConfig.cardField.find(dungeonId)) return *own;
    routineLog("card_field has no row for dungeon {}", dungeonId);
    const CardFieldRow* first = g_CSVHashConfig.cardField.find(firstDungeon);
    return first ? *first : bare;
}

CardField::CardField(const CardFieldRow& row, CardGround ground)
    : ground_(std::move(ground)),
      start_(fineCellOf(row.jq_start_pos)),
      patherData(patherGridOf(row), {fineGridWidth, fineGridWidth}) {
    for (const auto& [cell, direction, pattern] : row.jq_card_battle_pos) {
        // Both numbers become array indexes in placesOf, so a wave with a bad one is logged and
        // left out. The waves after it then move up by one number.
        const bool isDirection = direction >= 1 && direction <= static_cast<int>(Direction::Right);
        if (isDirection && pattern >= 0 && pattern < std::ssize(jq_formation_config))
            waves_.push_back(placesOf(fineCellOf(cell), static_cast<Direction>(direction), pattern));
        else
            devLog("card_field {}: a wave has direction {} and pattern {}", row.id, direction, pattern);
    }
    // At least one wave must exist, since wave() clamps to the range from 1 to the size and then
    // indexes.
    if (waves_.empty()) waves_.push_back(placesOf({gridWidth, gridWidth}, Direction::Left, 0));
}

// With three waves, 0 gives the first and 5 gives the third.
const WavePlaces& CardField::wave(int number) const {
    return waves_[std::clamp(number, 1, static_cast<int>(waves_.size())) - 1];
}

Vec2 CardField::startOf(int pos) const {
    // Positions count from 1, and pos must lie within the neighbours that getRangeByCenter
    // returns, as nothing is checked here.
    const Neighbour neighbour = getRangeByCenter(start_)[pos - 1];
    return pointOf({neighbour.x, neighbour.y});
}

Vec2 CardField::pointOf(MapPoint cell) const { return ground_.getPositionByXY(heldOnGrid(cell)); }

std::vector<Vec2> CardField::pathBetween(Vec2 from, MapPoint to) {
    // Both ends are brought onto the grid first, so that a figure or goal slightly outside doesn't
    // ask the pather for a cell that it lacks.
    const MapPoint start = heldOnGrid(ground_.cellAt(from)), goal = heldOnGrid(to);
    std::vector<Vec2> path;
    for (const MapPoint cell : patherData.getPoints(fromZero(start), fromZero(goal)))
        path.push_back(pointOf(fromOne(cell)));
    return path;
}

float distanceBetween(Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y); }

int countStandNum(Vec2 from, Vec2 to) { return jq_get_type_by_angle(pointToAngle(from, to)); }
