/*
 * Builds the nodes of a map and converts between cells, points of the building layer and points of
 * the screen. The scaled map node carries the land and the building layer, so both move together
 * under the camera. The land reaches beyond the layer by landBeyondMap on either side, which is
 * why the layer is shifted and the first view corrected by that width. In each frame the fingers'
 * moves are applied before the camera's own step.
 */
#include "scene/map/map_view.h"

#include <algorithm>

#include "common/constants_map.h"
#include "common/grid.h"
#include "core/log.h"
#include "engine/draw/pictures.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "host.h"

namespace {

constexpr int belowAll = -3;  // the land; grass and beds lie on it at -2

// Without its file a map goes on with the grid that every village has.
IsoGrid gridOf(const Files& files, const std::string& map, int cells) {
    try {
        return loadIsoMap(files, map)->grid();
    } catch (const std::runtime_error& error) {
        devLog("{}", error.what());
        // Both grids fill the same box: with twice gridWidth cells a side, part is 0.5 and each
        // tile half as wide and high.
        const float part = static_cast<float>(gridWidth) / static_cast<float>(cells);
        return {cells, cells, {tilePngSize[0] * part, tilePngSize[1] * part}};
    }
}

Node& makeMap(Node& view, Host& host, const MapPlan& plan) {
    Node& map = view.make<Node>();
    map.setAnchor({});
    map.setSize({bg_width + 2 * landBeyondMap, bg_height});
    map.setScale(plan.scale);
    Sprite& land = map.make<Sprite>(host.pictures.get(plan.background, map.size()));
    land.setSize(map.size());
    land.setPosition({map.size().width / 2, map.size().height / 2});
    land.setGlobalDepth(belowAll);
    return map;
}

}  // namespace

MapPlan mapPlanOf(ENUM_SCENE_TYPE type) {
    const int number = static_cast<int>(type);
    // Only the expedition has a grid corner of its own; scale and start come from the scene's
    // number.
    const bool expedition = type == ENUM_SCENE_TYPE::Expedition;
    const Offset start = jq_default_map_pos(number);
    return {.gridCorner = expedition ? Vec2{tileMapDiff_fb_X, tileMapDiff_fb_Y} : Vec2{tileMapDiff_X, tileMapDiff_Y},
            .scale = static_cast<float>(jq_default_map_scale(number)),
            .start = {static_cast<float>(start.x), static_cast<float>(start.y)}};
}

// A lower y is nearer to the viewer: what stands at 300 gets a depth 100 above what stands at 400.
int depthAt(float y) { return jq_config_max_zorder - static_cast<int>(y); }

// Members are built in the order of their declaration, which matters here: the layer and the
// camera need map_, and the fingers need the camera.
MapView::MapView(Host& host, const MapPlan& plan)
    : cells_(gridOf(host.files, plan.cells, gridWidth)),
      pathCells_(gridOf(host.files, plan.pathCells, fineGridWidth)),
      corner_(plan.gridCorner),
      map_(&makeMap(*this, host, plan)),
      buildLayer_(&map_->make<Node>()),
      camera(*map_),
      fingers(*this, camera) {
    setAnchor({});
    setSize(designSize);
    buildLayer_->setAnchor({});
    buildLayer_->setSize({bg_width, bg_height});
    buildLayer_->setPosition({landBeyondMap, 0});
    camera.mapCamerTo(plan.start - Vec2{landBeyondMap * plan.scale, 0});
    camera.fixBGPosition();
    eachFrame([this](double seconds) {
        fingers.step();
        camera.step(seconds);
    });
}

MapPoint MapView::cellIn(const IsoGrid& grid, Vec2 point) {
    const Cell cell = grid.cellAt(point);
    return {cell.x, cell.y};
}

Vec2 MapView::footOf(MapPoint cell) const {
    return corner_ + cells_.tileCorner({cell.x, cell.y}) + Vec2{cells_.tile.width / 2, 0};
}

Vec2 MapView::middleOf(MapPoint anchor, int side) const {
    // Side 1 gives half a tile above the foot, side 3 one and a half.
    return footOf(anchor) + Vec2{0, cells_.tile.height * static_cast<float>(side) / 2};
}

Vec2 MapView::convertPointToTilePoint(MapPoint pathCell) const {
    // Cells count from 1, so (0, 5) becomes (1, 5).
    const Cell inside{std::clamp(pathCell.x, 1, pathCells_.columns), std::clamp(pathCell.y, 1, pathCells_.rows)};
    return corner_ + pathCells_.centre(inside);
}

// Nothing is clamped here: a point beyond the grid gives a cell beyond it.
MapPoint MapView::pathCellOf(Vec2 layerPoint) const { return cellIn(pathCells_, layerPoint - corner_); }

void MapView::lookAt(Vec2 layerPoint) { camera.moveBGto(buildLayer_->toWorld(layerPoint)); }
