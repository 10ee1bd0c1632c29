#pragma once

#include <map>
#include <memory>
#include <vector>

#include "build/build_view.h"
#include "scene/card/card_field.h"
#include "scene/map/map_view.h"

// The land of a card battle with its scenery. Fingers don't move it: the camera follows the cards.
class CardMap {
public:
    CardMap(Host& host, const DungeonRow& dungeon, Node& scene);

    MapView& view() { return *view_; }
    MapArt& art() { return art_; }
    CardField field();
    void markWave(const CardField& field, int wave);  // trodden earth, and banners behind its monsters
    std::function<void(MapPoint fineCell)> tapped;

    // A dark tile on every cell. No battle lays it by itself; the console does.
    void initFog();
    void revealAround(Vec2 place);
    void removeFog();

private:
    void initBuild(std::string_view land);

    MapArt art_;
    const CardFieldRow& row_;
    std::vector<std::shared_ptr<const Sheet>> sheets_;
    std::shared_ptr<MapView> view_;
    std::vector<std::unique_ptr<BuildView>> scenery_;
    Node& fog_;
    std::map<int, Node*> mapFogList;  // by cell
};
