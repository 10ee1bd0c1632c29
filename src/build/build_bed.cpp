/*
 * Lays the ground under a building: grass on a layer and, over the same plot, tiles under the root
 * node. mark() switches between the two and makes the tiles when they are first needed. Only the
 * grass is placed by setPosition() and taken away by the destructor; the tiles are placed once,
 * relative to the root. growGrass() has to come before setPosition(), which does nothing without
 * grass.
 */
#include "build/build_bed.h"

#include <algorithm>
#include <array>

#include "common/constants_map.h"
#include "engine/node/sprite.h"

namespace {

constexpr int grassDepth = -2;  // below the marks of the base's border
constexpr int tileDepth = 1;    // below the figure

// The picture of the grass under a building, by the side of its plot in cells.
using Grass = std::array<const char*, 5>;
struct Land {
    std::string_view name;
    Grass grass;
};
constexpr Grass greenGrass{"ty1_caodi1.png", "ty1_caodi2.png", "ty1_caodi3.png", "ty1_caodi4.png", "ty1_caodi5.png"};
constexpr Land lands[] = {
    {"d001", {"ty_caodi1.png", "ty_caodi2.png", "ty_caodi3.png", "ty_caodi4.png", "ty_caodi5.png"}},
    {"d002", greenGrass},
    {"d003", {"ty5_caodi1.png", "ty5_caodi2.png", "ty5_caodi3.png", "ty5_caodi4.png", "ty5_caodi5.png"}},
    {"d004", greenGrass},
    {"d005", {"caodi1.png", "caodi22.png", "caodi33.png", "caodi44.png", "caodi55.png"}},
    {"d006", {"ty4_caodi1.png", "ty4_caodi2.png", "ty4_caodi3.png", "ty4_caodi4.png", "ty4_caodi5.png"}},
    {"d007", {"ty3_caodi1.png", "ty3_caodi2.png", "ty3_caodi3.png", "ty3_caodi4.png", "ty3_caodi5.png"}},
    {"d008", {"ty2_caodi1.png", "ty2_caodi2.png", "ty2_caodi3.png", "ty2_caodi4.png", "ty2_caodi5.png"}},
};

// An unknown land gets the grass of the first entry, and a side beyond 5 the largest patch.
const char* grassOf(std::string_view land, int side) {
    const auto found = std::ranges::find(lands, land, &Land::name);
    return (found == std::end(lands) ? lands[0] : *found).grass[std::clamp(side, 1, 5) - 1];
}

}  // namespace

BuildBed::BuildBed(Pictures& pictures, Node& layer, Node& root, int side)
    : pictures_(pictures), layer_(layer), root_(root), side_(side) {}

BuildBed::~BuildBed() {
    if (grass_) grass_->removeFromParent();
}

// Half the height of the plot's diamond, whose lowest corner is the foot.
Vec2 BuildBed::middle() const { return {0, tilePngSize[1] * side_ / 2.0f}; }

void BuildBed::growGrass(std::string_view land) {
    grass_ = std::make_shared<Sprite>(pictures_.get(grassOf(land, side_)));
    layer_.addChild(grass_, grassDepth);
}

void BuildBed::setPosition(Vec2 foot) {
    if (grass_) grass_->setPosition(foot + middle());
}

void BuildBed::layTiles() {
    constexpr float wider = 1.1f;  // so that the rim of the tiles is seen around the building
    for (int x = 0; x < side_; ++x)
        for (int y = 0; y < side_; ++y) {
            auto tile = std::make_shared<Sprite>();
            // With side 3, cell 0, 0 lies one tile height below the middle, 1, 1 right on it and
            // 2, 0 one tile width to the right.
            const Vec2 fromMiddle{tilePngSize[0] * (x - y) / 2.0f, tilePngSize[1] * (x + y + 1 - side_) / 2.0f};
            // Distances grow by the same factor as the tiles, so these still meet without gaps.
            tile->setPosition(middle() + fromMiddle * wider);
            tile->setScale(wider);
            root_.addChild(tile, tileDepth);
            tiles_.push_back(std::move(tile));
        }
}

void BuildBed::mark(std::string_view tile) {
    if (tile == shown_) return;
    // Keeps a view and no copy: the caller's text must outlive it.
    shown_ = tile;
    if (grass_) grass_->setVisible(tile.empty());
    if (tiles_.empty()) layTiles();
    const Picture picture = tile.empty() ? Picture{} : pictures_.get(tile);
    for (const auto& each : tiles_) {
        each->setVisible(!tile.empty());
        // Hidden tiles keep their last picture.
        if (picture) each->setPicture(picture);
    }
}
