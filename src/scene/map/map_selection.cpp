/*
 * Tracks what the player holds on the map, from choosing or placing through dragging to the drop.
 * Each held building has its old cell, its present one and the one where it would come to rest;
 * every move ends in `settle`, which updates the last. Chosen buildings give up their cells in the
 * occupancy until `drop` covers their resting cells.
 */
#include "scene/map/map_selection.h"

#include <algorithm>

bool MapSelection::canStand() const {
    // Nothing held has to be ruled out separately, as `all_of` is true for an empty list.
    return !outside_ && !held_.empty() &&
           std::ranges::all_of(held_, [&](const HeldBuilding& held) { return standing_.canStand(held.place()); });
}

std::vector<int> MapSelection::heldBuildings() const {
    std::vector<int> buildings;
    for (const auto& held : held_) buildings.push_back(static_cast<int>(held.building));
    return buildings;
}

void MapSelection::place(int side, MapPoint cell) {
    forget();
    state_ = Placing;
    held_ = {{.side = side, .home = cell, .cell = cell, .rest = cell}};
}

void MapSelection::choose(std::int64_t building, Footprint place, bool fixed) {
    forget();
    state_ = Selected;
    fixed_ = fixed;
    held_ = {{building, place.side, place.anchor, place.anchor, place.anchor}};
    // Frees its own cells, or the building would block itself. `forget` doesn't cover them again,
    // so an earlier choice must be dropped first.
    standing_.free(place);
}

void MapSelection::chooseRow(const std::vector<HeldBuilding>& others) {
    row_ = true;
    for (const auto& wall : others) {
        held_.push_back(wall);
        standing_.free(wall.place());
    }
}

bool MapSelection::press(MapPoint cell, bool onFloating) {
    ready_ = state_ == Idle ? standing_.touched(cell) : MapOccupancy::none;
    if (!mayDrag_ || state_ == Idle) return false;
    // Off the grid, the held cells no longer follow the finger, so the caller says whether the
    // floating building was hit.
    dragging_ = outside_ ? onFloating : std::ranges::any_of(held_, [&](const HeldBuilding& held) {
        return grabs(cell, held.place(), held.building, standing_);
    });
    return dragging_;
}

bool MapSelection::drag(MapPoint cell) {
    if (!dragging_ || fixed_ || held_.empty()) return false;
    const int side = held_.front().side;
    // Only the first building is tested here; the rest of a row is judged in `settle`.
    if (Footprint{cell, side}.fits(standing_.width())) return moveTo(cell);
    if (state_ == Placing) return false;
    outside_ = true;
    settle();
    return true;
}

bool MapSelection::moveTo(MapPoint cell) {
    const HeldBuilding& first = held_.front();
    const MapPoint by{cell.x - first.cell.x, cell.y - first.cell.y};
    // Coming back from outside onto the same cell still has to clear `outside_` and settle.
    if (by == MapPoint{} && !outside_) return false;
    outside_ = false;
    for (auto& held : held_) held.cell = {held.cell.x + by.x, held.cell.y + by.y};
    settle();
    return true;
}

// A building comes down on the last cell that was free for it; a row as a whole, or back where it was.
void MapSelection::settle() {
    const bool fits = canStand();
    if (row_) rowFits_ = fits;
    for (auto& held : held_)
        if (fits)
            held.rest = held.cell;
        else if (row_)
            held.rest = held.home;
}

void MapSelection::rotateAllWall() {
    if (!row_) return;
    const MapPoint centre = held_.front().cell;
    for (auto& held : held_) {
        const MapPoint from{held.cell.x - centre.x, held.cell.y - centre.y};
        // A quarter turn about the first wall: an offset of (2, 0) becomes (0, 2), then (-2, 0).
        held.cell = {centre.x - from.y, centre.y + from.x};
    }
    settle();
}

MapSelection::Dropped MapSelection::drop() {
    Dropped dropped;
    if (state_ != Selected) return dropped;
    dropped.moved = row_ ? rowFits_ : held_.front().rest != held_.front().home;
    dropped.buildings = held_;
    // Must come before `forget`, which empties `held_`.
    for (const auto& held : held_) standing_.cover({held.rest, held.side}, held.building);
    forget();
    return dropped;
}

void MapSelection::forget() {
    state_ = Idle;
    held_.clear();
    ready_ = MapOccupancy::none;
    row_ = fixed_ = dragging_ = outside_ = rowFits_ = false;
}
