/*
 * Writes one list of buildings in two notations: tables in braces for fieldLines(), and values
 * parted by commas, bars and ampersands for fieldRow(). Both split the list by type, so that the
 * markers give the start and the waves and the rest is scenery. The waves follow the order of
 * waveMarkers, not the order in which the map was filled.
 */
#include "devtools/scenes/field_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "common/game_types.h"

namespace {

constexpr int dungeon = 101;
constexpr std::array<int, 3> waveMarkers{25, 27, 28};
constexpr int facingLeftOpen = 99, firstFacing = 1;

int cellOf(const YardBuilding& building) { return cellNumber(building.place.anchor, gridWidth); }

// The cell with this marker, of several the last one; 0: none has it.
int markedCell(const std::vector<YardBuilding>& buildings, int marker) {
    int cell = 0;
    for (const YardBuilding& building : buildings)
        if (building.type == marker) cell = cellOf(building);
    return cell;
}

bool isScenery(int buildType) { return std::ranges::count(fieldMarkers(), buildType) == 0; }

}  // namespace

std::vector<int> fieldMarkers() { return {WALL, waveMarkers[0], waveMarkers[1], waveMarkers[2]}; }

std::vector<std::string> fieldLines(const std::vector<YardBuilding>& buildings) {
    const int start = markedCell(buildings, WALL);
    std::string waves;
    // A marker that stands nowhere gives cell 0 and is left out. With the three at cells 100, 200
    // and 300 the text is {100,99},{200,99},{300,99}.
    for (const int marker : waveMarkers)
        if (const int cell = markedCell(buildings, marker))
            waves += fmt::format("{{{},{}}}{}", cell, facingLeftOpen, marker == waveMarkers.back() ? "" : ",");
    std::vector<std::string> scenery;
    for (const YardBuilding& building : buildings)
        if (isScenery(building.type)) scenery.push_back(fmt::format("{{{},{}}}", building.type, cellOf(building)));
    return {"兵的位置", start ? fmt::format("[{}] = {},", dungeon, start) : "",
            fmt::format("[{}] = {{ {}}},", dungeon, waves), "建筑Id,建筑等级,建筑位置",
            fmt::format("[{}] = {{{}}},", dungeon, fmt::join(scenery, ","))};
}

std::string fieldRow(const std::vector<YardBuilding>& buildings) {
    std::vector<int> blocked;
    std::vector<std::string> scenery, waves;
    for (const YardBuilding& building : buildings) {
        // Markers end here, so the cells under them are not listed as blocked.
        if (!isScenery(building.type)) continue;
        scenery.push_back(fmt::format("{}&{}", building.type, cellOf(building)));
        const int side = building.place.side;
        // The second argument is the square of the side: a building of side 3 passes 9.
        for (const int cell : getRangeNumByNumAndRange(cellOf(building), side * side)) blocked.push_back(cell);
    }
    for (const int marker : waveMarkers)
        if (const int cell = markedCell(buildings, marker)) waves.push_back(fmt::format("{}&{}&0", cell, firstFacing));
    return fmt::format("{},{},{},{},{}", dungeon, markedCell(buildings, WALL), fmt::join(blocked, "|"),
                       fmt::join(scenery, "|"), fmt::join(waves, "|"));
}
