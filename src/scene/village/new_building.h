#pragma once

#include "common/missing.h"
#include "scene/map/placement_search.h"

class Game;
class VillageMap;

// A building that is bought: it hovers over the village until the player confirms its place or gives it up.
class NewBuilding {
public:
    NewBuilding(Game& game, VillageMap& map) : game_(game), map_(map) {}

    Missing createMneuCallBack(int buildingType, MapPoint start = {});  // off the grid: in the middle of the screen
    void confirm();
    void cancel();
    bool active() const { return type_ != 0; }

    MapPoint g_BuildGuidePosition;  // where the tutorial wants the next one to be proposed
    int lastBuilt = 0;              // server index, for the tutorial to point at

private:
    void end();
    void refuse(Missing missing);
    void proposeNext(MapPoint placed);
    int sideOf() const;

    Game& game_;
    VillageMap& map_;
    int type_ = 0;
    WallLine walls_;
};
