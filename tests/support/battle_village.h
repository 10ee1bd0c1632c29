#pragma once
#include <algorithm>

#include "battle/battle.h"
#include "common/grid.h"
#include "player/building.h"

// Villages and armies for fights, as short as tests can say them.

struct Stands {
    int type = 0, level = 1;
    MapPoint anchor;
};

inline BuildList villageOf(const std::vector<Stands>& buildings) {
    BuildList list;
    for (const Stands& it : buildings) {
        const int id = static_cast<int>(list.size()) + 1;
        list[id] = {.serverId = id,
                    .bId = it.type,
                    .pos = getNumByMapPoint(it.anchor.x, it.anchor.y),
                    .lev = it.level,
                    .bulletCount = 1000};
    }
    return list;
}

// Rings of walls with everything a grown village has in between.
inline BuildList fullVillage() {
    std::vector<Stands> buildings{{TOWN_HALL, 8, {22, 22}}};
    const int kinds[]{CANNON,       ARROW_TOWER,   MORTAR, AIR_DEFENSE, MAGE_TOWER,
                      GOLD_STORAGE, WATER_STORAGE, CANNON, ARROW_TOWER, GOLD_MINE};
    int next = 0;
    for (int y = 8; y <= 36; y += 4)
        for (int x = 8; x <= 36; x += 4)
            if (x < 18 || x > 25 || y < 18 || y > 25) buildings.push_back({kinds[next++ % 10], 5, {x, y}});
    for (int i = 13; i <= 29; ++i)
        for (const MapPoint cell : {MapPoint{i, 13}, {i, 29}, {13, i}, {29, i}}) {
            const bool taken = std::ranges::any_of(buildings, [&](const Stands& it) {
                const int side = it.type == TOWN_HALL ? 4 : it.type == WALL ? 1 : 3;
                return cell.x <= it.anchor.x && cell.x > it.anchor.x - side && cell.y <= it.anchor.y &&
                       cell.y > it.anchor.y - side;
            });
            if (!taken) buildings.push_back({WALL, 5, cell});
        }
    return villageOf(buildings);
}
