/*
 * Draws the marks around a selected building in two groups. Corners and words hang under front_ at
 * a high depth, while the rings are children of the layer itself at a low one, so moving, hiding
 * and removing must treat them apart. show rebuilds words and rings from a new look; the corners
 * stay as the constructor made them.
 */
#include "build/selection_marks.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "common/constants_battle.h"
#include "common/constants_map.h"
#include "common/game_types.h"
#include "common/level_row.h"
#include "config/tables.h"
#include "engine/layout/ui.h"
#include "engine/node/sprite.h"
#include "engine/widget/label.h"

namespace {

constexpr int ringDepth = 11, frontDepth = 8001;
constexpr float rangeUnit = 38;  // pixels to a cell of reach
constexpr float ringOpacity = 0.4f;
constexpr float inset = 10;  // of the corners' middles

// The reach in cells.
float greatestRange(const BuildLook& look, const BuildRow& row) {
    const int band = attackBand(look.type, look.weaponType);
    const SoldierRow* mode =
        hasTwoModes(look.type) ? g_CSVHashConfig.soldier.find(levelRow(band, std::max(1, look.level))) : nullptr;
    // The row of the mode holds tenths of a cell, so 90 there means 9 cells; without such a row
    // the building's own range is used as it stands.
    return mode ? static_cast<float>(mode->attack_range) / 10 : static_cast<float>(row.Range[1]);
}

}  // namespace

SelectionMarks::SelectionMarks(MapArt& art, Node& layer, const BuildLook& look, bool labels)
    : art_(art),
      layer_(layer),
      middle_{0, tilePngSize[1] * sideOf(look) / 2.0f},
      front_(std::make_shared<Node>()),
      words_(front_->make<Node>()),
      labels_(labels) {
    layer_.addChild(front_, frontDepth);
    const BuildRow* row = buildRowOf(look);
    if (!row || !labels) return;  // a row of walls is marked by its cells alone
    if (row->Type != OBSTACLE_CATEGORY) addCorners(sideOf(look));
    addLabels(look);
    addRings(look, *row);
}

SelectionMarks::~SelectionMarks() {
    front_->removeFromParent();
    for (const auto& ring : rings_) ring->removeFromParent();
}

void SelectionMarks::setPosition(Vec2 foot) {
    front_->setPosition(foot);
    for (const auto& ring : rings_) ring->setPosition(foot + middle_);
}

void SelectionMarks::show(const BuildLook& look) {
    words_.removeAllChildren();
    const BuildRow* row = buildRowOf(look);
    if (!labels_ || !row) return;
    addLabels(look);
    addRings(look, *row);
    // New rings start at the layer's origin, so they are moved to where the front already stands.
    setPosition(front_->position());
}

void SelectionMarks::addRings(const BuildLook& look, const BuildRow& row) {
    for (const auto& ring : std::exchange(rings_, {})) ring->removeFromParent();
    const float least = static_cast<float>(row.Range[0]), most = greatestRange(look, row);
    const float reveals = static_cast<float>(row.isDisplay) / 10;
    // The reach of attack comes first; isDisplay, in tenths of a cell, gives the ring only when
    // there is no such reach.
    if (most > 0 || reveals > 0) addRing("res/scene/test_iso/ef_area_a_0.png", most > 0 ? most : reveals);
    if (least > 0) addRing("res/scene/test_iso/ef_area_b_0.png", least);
}

void SelectionMarks::showWords(bool shown) {
    words_.setVisible(shown);
    for (const auto& ring : rings_) ring->setVisible(shown);
}

void SelectionMarks::addCorners(int side) {
    const float x = tilePngSize[0] * side / 2.0f - inset, y = tilePngSize[1] * side / 2.0f - inset;
    Node& corners = front_->make<Node>();
    corners.setPosition(middle_);
    for (const int up : {0, 1})
        for (const int right : {0, 1}) {
            // Two pictures serve four corners: one for the upper pair, one for the lower, each
            // flipped for the right side.
            auto& corner = corners.make<Sprite>(
                art_.pictures.get(up ? "res/ui/newui/h_hl_select.0.png" : "res/ui/newui/h_hl_select.1.png"));
            corner.setFlip(right);
            corner.setPosition({right ? x : -x, up ? y : -y});
        }
}

void SelectionMarks::addLabels(const BuildLook& look) {
    const auto add = [&](const std::string& text, int size, float y) {
        TextStyle style = art_.ui.textStyle("heading");
        style.size = size;
        Label& label = words_.add(std::make_shared<Label>(art_.ui, style));
        label.setText(text);
        label.setAnchor({0.5f, 0.5f});
        label.setPosition({0, y});
        return label.size().height;
    };
    // Both callers have already checked that the look has a row.
    const BuildRow& row = *buildRowOf(look);
    const float aboveWork = look.job.kind == BuildJob::None ? 0 : 66;
    const float y = nameHeight(look) + 24 + aboveWork;
    const std::string name = look.room > 0 ? fmt::format("{}({}/{})", row.Name, look.held, look.room) : row.Name;
    // The level's middle goes one name height and 5 pixels below the name's, so a larger font
    // pushes it down.
    const float height = add(name, jq_build_nameLbl_fontsize, y);
    add(fmt::format("{}级", look.level), 25, y - height - 5);
}

// The picture is a quarter of the ring.
void SelectionMarks::addRing(const char* picture, float reach) {
    const Picture quarter = art_.pictures.get(picture);
    auto& ring = rings_.emplace_back(std::make_shared<Node>());
    for (const int up : {0, 1})
        for (const int right : {0, 1}) {
            auto& part = ring->make<Sprite>(quarter);
            // The picture is the upper left quarter; the others are its mirror images, and all
            // four meet at the ring's middle.
            part.setFlip(right, !up);
            part.setPosition({(right - 0.5f) * quarter.size.width, (up - 0.5f) * quarter.size.height});
        }
    // The quarter's width is the ring's radius: a reach of 9 cells is 342 pixels, so a picture 171
    // wide is scaled by 2.
    ring->setScale(reach * rangeUnit / quarter.size.width);
    ring->name = "range";
    ring->setOpacity(ringOpacity);
    layer_.addChild(ring, ringDepth);
}
