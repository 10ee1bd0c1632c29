#pragma once

#include <string>

#include "common/grid.h"
#include "engine/figure/iso_map.h"
#include "scene/map/map_camera.h"
#include "scene/map/map_touch.h"
#include "scene/scene_view.h"

struct Host;

// What differs between the game's maps.
struct MapPlan {
    std::string background = "res/scene/main/d005.png";
    std::string cells = "res/scene/test_iso/normal.tmx", pathCells = "res/scene/test_iso/tiny.tmx";
    Vec2 gridCorner;  // of both grids' box on the map
    float scale = 1;
    Vec2 start;  // how far the camera moves for the first view
};
MapPlan mapPlanOf(ENUM_SCENE_TYPE type);

// A map to look around on: land, two grids of cells, and the layer on which everything stands. It knows no rules.
class MapView : public Node {
public:
    MapView(Host& host, const MapPlan& plan);

    Node& buildLayer() { return *buildLayer_; }

    // Cells under points of the screen; they may lie off the grid.
    MapPoint getMapPosByPoint(Vec2 screen) const { return cellAt(cells_, screen); }
    MapPoint pathCellAt(Vec2 screen) const { return cellAt(pathCells_, screen); }

    // Points of the building layer.
    Vec2 footOf(MapPoint cell) const;                       // the lower corner of a building with this anchor
    Vec2 middleOf(MapPoint anchor, int side = 1) const;     // of its footprint
    Vec2 convertPointToTilePoint(MapPoint pathCell) const;  // one off the grid counts as the nearest on it
    MapPoint pathCellOf(Vec2 layerPoint) const;

    void lookAt(Vec2 layerPoint);

private:
    static MapPoint cellIn(const IsoGrid& grid, Vec2 point);
    MapPoint cellAt(const IsoGrid& grid, Vec2 screen) const {
        return cellIn(grid, buildLayer_->toOwn(screen) - corner_);
    }

    IsoGrid cells_, pathCells_;
    Vec2 corner_;
    Node* map_;
    Node* buildLayer_;

public:
    MapCamera camera;
    MapTouch fingers;
};

int depthAt(float y);  // of what stands there: nearer things cover those behind
