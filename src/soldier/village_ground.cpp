#include "soldier/village_ground.h"

std::set<int> VillageGround::lookAgain() {
    std::map<int, int> places;
    for (const auto& [id, record] : player.buildModel.buildList) places.emplace_hint(places.end(), id, record.pos);
    if (places == places_) return {};
    std::set<int> moved;
    for (const auto& [id, place] : places)
        if (const auto before = places_.find(id); before == places_.end() || before->second != place) moved.insert(id);
    places_ = std::move(places);
    grid_.setPatherGrid(player.buildModel);
    return moved;
}

MapPoint VillageGround::cellIn(int building, int dx, int dy) const {
    const BuildRecord* record = find(building);
    const MapPoint anchor = record ? getMapPointByNum(record->pos) : MapPoint{};
    return {2 * anchor.x - dx, 2 * anchor.y - dy};
}

Vec2 VillageGround::middleOf(int building) const {
    const BuildRecord* record = find(building);
    const BuildRow* row = record ? record->configData() : nullptr;
    const int side = row ? row->CoverRect : 1;
    return (walks.pointOf(cellIn(building, side, side)) + walks.pointOf(cellIn(building, side - 1, side - 1))) * 0.5f;
}
