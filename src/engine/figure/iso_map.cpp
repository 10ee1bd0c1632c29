/*
 * Converts between the cells of an isometric map and points in its box, and draws the cells as
 * tinted diamonds. loadIsoMap() reads the grid from a map file and refuses sizes that the
 * arithmetic could not bear. IsoMap then keeps one colour per cell, row after row, or none at all
 * when the cells are not shown.
 */
#include "engine/figure/iso_map.h"

#include <cmath>
#include <pugixml.hpp>
#include <stdexcept>
#include <string>

#include "core/io/files.h"
#include "engine/draw/renderer.h"

// `down` and `right` are measured in tiles from the top corner, and each cell axis is their sum or
// difference. With 4 by 4 cells of 100 by 50, the point 200,175 gives down 0.5 and right 0, so
// both round up to cell 1,1. Points beyond the upper edges give 0 or less; has() tells whether the
// cell exists.
Cell IsoGrid::cellAt(Vec2 point) const {
    const float down = static_cast<float>(rows) - point.y / tile.height;
    const float right = point.x / tile.width - static_cast<float>(columns) / 2;
    return {static_cast<int>(std::ceil(down + right)), static_cast<int>(std::ceil(down - right))};
}

// In the same grid cell 1,1 has its corner at 150,150 and cell 2,1 at 200,125: half a tile to the
// right and half a tile down.
Vec2 IsoGrid::tileCorner(Cell cell) const {
    const float column = static_cast<float>(cell.x - 1), row = static_cast<float>(cell.y - 1);
    return {tile.width * (static_cast<float>(columns) + column - row - 1) / 2,
            tile.height * (static_cast<float>(rows) - (column + row) / 2 - 1)};
}

IsoMap::IsoMap(IsoGrid grid, bool showsCells) : grid_(grid) {
    setAnchor({});
    setSize(grid.size());
    if (showsCells) colors_.resize(static_cast<std::size_t>(grid.columns) * grid.rows, Color{255, 255, 255, 90});
}

void IsoMap::setCellColor(Cell cell, Color color) {
    // With 10 columns, cell 3,2 is stored at 1 * 10 + 2 = 12; draw() turns 12 back into 3,2.
    if (grid_.has(cell) && !colors_.empty()) colors_[(cell.y - 1) * grid_.columns + cell.x - 1] = color;
}

void IsoMap::draw(Renderer& renderer) {
    const auto [width, height] = grid_.tile;
    for (std::size_t i = 0; i < colors_.size(); ++i) {
        const int number = static_cast<int>(i);
        const Vec2 corner = grid_.tileCorner({number % grid_.columns + 1, number / grid_.columns + 1});
        const Color color = colors_[i] * shownColor_;
        const auto at = [&](float x, float y) {
            return Corner{world().apply(corner + Vec2{x * width, y * height}), color, {}};
        };
        // The corners keep 4 % away from the edges of the tile's box, which leaves a gap between
        // neighbouring diamonds.
        renderer.quad(nullptr, {at(0.5f, 0.04f), at(0.96f, 0.5f), at(0.5f, 0.96f), at(0.04f, 0.5f)});
    }
}

std::shared_ptr<IsoMap> loadIsoMap(const Files& files, std::string_view name) {
    // Always throws, so the code after each check may rely on what was checked.
    const auto fail = [&](std::string_view why) {
        throw std::runtime_error("map " + std::string(name) + " " + std::string(why));
    };
    const auto text = files.read(name);
    if (!text) fail("is missing");
    pugi::xml_document document;
    if (!document.load_buffer(text->data(), text->size())) fail("is damaged");
    // A missing element gives an empty node whose numbers read as 0, which the checks below turn
    // away.
    const pugi::xml_node map = document.child("map"), layer = map.find_child_by_attribute("layer", "name", "layer1");
    const IsoGrid grid{map.attribute("width").as_int(),
                       map.attribute("height").as_int(),
                       {map.attribute("tilewidth").as_float(), map.attribute("tileheight").as_float()}};
    constexpr int most = 1000;
    if (grid.columns <= 0 || grid.rows <= 0 || grid.columns > most || grid.rows > most) fail("has no cells");
    // cellAt() divides by the tile's size, so neither side may be 0.
    if (grid.tile.width <= 0 || grid.tile.height <= 0 || !layer) fail("has no tiles");
    return std::make_shared<IsoMap>(grid, layer.attribute("visible").as_bool(true));
}
