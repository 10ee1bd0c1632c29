/*
 * Draws a layout slot as a small picture of the village map, with words on its state. The
 * constructor prepares the panel and a bare map; `show` then looks up the slot's layout, rebuilds
 * the picture if that layout has changed, and refreshes the words. For a picture, village records
 * are copied onto the layout's positions and drawn as views on one map node, which is then scaled
 * and shifted to bring the built part into the frame.
 */
#include "scene/layout/slot_card.h"

#include <fmt/format.h>

#include <algorithm>

#include "build/build_view.h"
#include "common/constants_map.h"
#include "engine/figure/iso_map.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/widget/label.h"
#include "player/building/map_occupancy.h"
#include "scene/layout/layout_rules.h"
#include "scene/map/wall_rows.h"

namespace {

constexpr Size mapSize{bg_width, bg_height};
constexpr IsoGrid grid{gridWidth, gridWidth, {tilePngSize[0], tilePngSize[1]}};
constexpr int landDepth = -3;     // below the buildings' beds
constexpr float closest = 0.45f;  // scale of the picture of a small village
constexpr float margin = 110;     // around the middles of the outermost buildings, in pixels of the map
constexpr Color usableColor{255, 243, 214}, faultColor{255, 140, 110};

Vec2 footOf(MapPoint cell) {
    return Vec2{tileMapDiff_X, tileMapDiff_Y} + grid.tileCorner({cell.x, cell.y}) + Vec2{grid.tile.width / 2, 0};
}

// The village's own records stay untouched: each placed building is a copy that takes its position
// from the layout. Ids the village doesn't know, records without config data and obstacles are
// left out.
Build_Model buildingsOf(const Build_Model& village, const Layout& layout) {
    Build_Model placed;
    for (const auto& [id, entry] : layout) {
        const BuildRecord* record = village.find(id);
        if (!record) devLog("编辑阵型，服务器返回错误servierid {}", id);
        if (!record || !record->configData() || isObstacle(*record)) continue;
        placed.buildList[id] = *record;
        placed.buildList[id].pos = getNumByMapPoint(entry.pos_x, entry.pos_y);
    }
    return placed;
}

// The part of the map on which something stands; all of it when nothing does.
Rect builtPart(const Build_Model& placed) {
    if (placed.buildList.empty()) return {{}, mapSize};
    Vec2 low{bg_width, bg_height}, high;
    for (const auto& [id, record] : placed.buildList) {
        const Footprint place = placeOf(record);
        // The middle lies half the building's side above its foot, counted in tile heights: 1.5 of
        // them for a side of 3.
        const Vec2 middle = footOf(place.anchor) + Vec2{0, grid.tile.height * static_cast<float>(place.side) / 2};
        // The margin gives even a lone building a part of 220 by 220, so `fitInto` never divides
        // by zero.
        low = {std::min(low.x, middle.x - margin), std::min(low.y, middle.y - margin)};
        high = {std::max(high.x, middle.x + margin), std::max(high.y, middle.y + margin)};
    }
    return {low, {high.x - low.x, high.y - low.y}};
}

// Shows a part of the map as large as the frame allows, and never an edge of the map.
void fitInto(Node& land, Size frame, Rect part) {
    // The smallest scale at which the map still covers the frame both ways. It wins over the other
    // limits, even if part of the base is then cut off.
    const float covers = std::max(frame.width / mapSize.width, frame.height / mapSize.height);
    const float scale =
        std::max(covers, std::min({closest, frame.width / part.size.width, frame.height / part.size.height}));
    // With a part 220 wide in a frame 330 wide, the width alone would allow 1.5, but `closest`
    // holds the scale at 0.45.
    const Vec2 corner = Vec2{frame.width / 2, frame.height / 2} - part.centre() * scale;
    land.setScale(scale);
    // Each coordinate stays between the frame's length less the scaled map's, and 0. As the scale
    // is at least `covers`, the first is not above the second.
    land.setPosition({std::min(0.0f, std::max(corner.x, frame.width - mapSize.width * scale)),
                      std::min(0.0f, std::max(corner.y, frame.height - mapSize.height * scale))});
}

std::string wordsFor(LayoutFault fault, int unplaced) {
    switch (fault) {
        case LayoutFault::Unplaced: return fmt::format("还有{}个建筑未放置", unplaced);
        case LayoutFault::UnderObstacle: return "被障碍物遮挡";
        case LayoutFault::UnderTombstone: return "被墓碑遮挡";
        case LayoutFault::None: break;
    }
    return "未启用";
}

}  // namespace

std::string slotName(int slot) {
    // Clan layouts count from 1 again: the slot `firstClanLayout` gets number 1.
    return isVillageLayout(slot) ? fmt::format("村庄阵型{}", slot)
                                 : fmt::format("联盟战阵型{}", slot - firstClanLayout + 1);
}

SlotCard::SlotCard(MapArt& art, Widget& panel, int slot)
    : art_(art),
      panel_(panel),
      bind_(art.ui, panel, "res/ui/parts/layout_slot.json"),
      slot_(slot),
      land_(std::make_shared<Node>()) {
    panel.tag = slot;
    bind_.label("Label_SlotName").setText(slotName(slot));
    land_->setAnchor({});
    bind_.widget("Panel_Picture").addChild(land_);
    Sprite& ground = land_->add(std::make_shared<Sprite>(art.pictures.get("res/scene/main/te_map1.png")), landDepth);
    ground.setAnchor({});
    ground.setSize(mapSize);
    bind_.widget("Image_Arrow").run(repeatForever(sequence({moveBy(0.1f, {0, 30}), moveBy(0.1f, {0, -30})})));
    // `drawn_` starts empty, so `show` skips the drawing for an empty layout and relies on this
    // bare map. The call must follow `addChild`, as `fitInto` reads the size of the parent.
    drawPicture({});
}

// Defined here because the views can only be deleted where `BuildView` is a complete type.
SlotCard::~SlotCard() = default;

void SlotCard::show(const Build_Model& village, const Build_Edit_Model& layouts) {
    const auto kept = layouts.formationList.find(slot_);
    const Layout layout = kept == layouts.formationList.end() ? Layout{} : kept->second;
    if (layout != drawn_) drawPicture(buildingsOf(village, layout));
    drawn_ = layout;

    const LayoutFault fault = checkFormationState(village, layout, slot_);
    bind_.widget("Image_Warning").setVisible(!isInUse(layouts, slot_));
    Label& warning = bind_("Label_Warning");
    warning.setText(layout.empty() ? "空阵型，点击编辑来布置" : wordsFor(fault, countUnplaced(village, layout)));
    warning.setTextColor(layout.empty() || fault == LayoutFault::None ? usableColor : faultColor);
}

void SlotCard::showArrow(bool shown) { bind_.widget("Image_Arrow").setVisible(shown); }

void SlotCard::drawPicture(const Build_Model& placed) {
    buildings_.clear();
    // A wall's joint depends on its neighbours, so this takes in the whole layout before the first
    // view is made.
    const WallMap walls(placed);
    for (const auto& [id, record] : placed.buildList) {
        BuildView& building = *buildings_.emplace_back(std::make_unique<BuildView>(art_, *land_, lookOf(record)));
        const MapPoint cell = placeOf(record).anchor;
        building.setPosition(footOf(cell));
        building.resetZorder();
        building.setJoint(walls.joint(cell));
    }
    fitInto(*land_, land_->parent()->size(), builtPart(placed));
}
