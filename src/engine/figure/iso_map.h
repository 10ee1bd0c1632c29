#pragma once

#include <string_view>
#include <vector>

#include "engine/node/node.h"

class Files;

// Cells of an isometric map count from 1: +x goes down to the right, +y down to the left, 1,1 is the top corner.
struct Cell {
    int x = 0, y = 0;
    friend constexpr bool operator==(Cell, Cell) = default;
};

// The arithmetic between cells and points; points from the lower left corner of the map's box.
struct IsoGrid {
    int columns = 0, rows = 0;
    Size tile;  // of a cell's diamond

    Size size() const { return {columns * tile.width, rows * tile.height}; }
    bool has(Cell cell) const { return cell.x >= 1 && cell.y >= 1 && cell.x <= columns && cell.y <= rows; }
    Cell cellAt(Vec2 point) const;     // may lie outside the map
    Vec2 tileCorner(Cell cell) const;  // lower left of the box around the diamond
    Vec2 centre(Cell cell) const { return tileCorner(cell) + Vec2{tile.width / 2, tile.height / 2}; }
};

// A map file's grid, and its cells as plain diamonds where the file shows them.
class IsoMap : public Node {
public:
    explicit IsoMap(IsoGrid grid, bool showsCells = false);
    const IsoGrid& grid() const { return grid_; }
    void setCellColor(Cell cell, Color color);
    void draw(Renderer& renderer) override;

private:
    IsoGrid grid_;
    std::vector<Color> colors_;  // empty: shows nothing
};

// "res/scene/test_iso/normal.tmx". Throws std::runtime_error when the file is missing or damaged.
std::shared_ptr<IsoMap> loadIsoMap(const Files& files, std::string_view name);
