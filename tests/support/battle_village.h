/*
 * Builds lists of buildings from a type, a level and a cell each. villageOf turns such a list into
 * a BuildList, and fullVillage lays out a large one for it: a grid of buildings and traps around a
 * town hall, crossed by a ring of walls.
 */
#pragma once
#include <algorithm>

#include "battle/battle.h"
#include "common/grid.h"
#include "player/building/building.h"

// Villages and armies for fights, as short as tests can say them.

struct Stands {
    int type = 0, level = 1;
    MapPoint anchor;
};

inline BuildList villageOf(const std::vector<Stands>& buildings) {
    BuildList list;
    for (const Stands& it : buildings) {
        // Ids count from 1 in the order of the list, so a test can tell a building's id from its
        // place there.
        const int id = static_cast<int>(list.size()) + 1;
        list[id] = {.serverId = id,
                    .bId = it.type,
                    .pos = getNumByMapPoint(it.anchor.x, it.anchor.y),
                    .lev = it.level,
                    .bulletCount = 1000};
    }
    return list;
}

// A ring of walls, with everything a grown village has in it and around it.
inline BuildList fullVillage() {
    struct Kind {
        int type, level;
    };
    constexpr Kind kinds[]{{CANNON, 5},      {ARROW_TOWER, 5},  {MORTAR, 5},        {AIR_DEFENSE, 5},
                           {MAGE_TOWER, 5},  {GOLD_STORAGE, 5}, {WATER_STORAGE, 5}, {CROSSBOW_TOWER, 1},
                           {ARROW_TOWER, 5}, {GOLD_MINE, 5},    {HIDDEN_TOWER, 1},  {FIRE_TOWER, 1},
                           {CLAN_CASTLE, 2}, {CANNON, 5},       {HERO_HALL, 1}};
    constexpr int traps[]{BOMB, FLING_TRAP, AIR_BOMB, HOMING_AIR_MINE};
    std::vector<Stands> buildings{{TOWN_HALL, 8, {22, 22}}};
    std::size_t next = 0;
    for (int y = 8; y <= 36; y += 4)
        for (int x = 8; x <= 36; x += 4) {
            // The counter moves on also where nothing is built, so the kinds repeat every 15
            // places of the grid.
            const Kind kind = kinds[next++ % std::size(kinds)];
            // Leaves out the four places at 20 and 24, where the town hall stands.
            if (x < 18 || x > 25 || y < 18 || y > 25) buildings.push_back({kind.type, kind.level, {x, y}});
            // A trap stands one cell further on, and from 12 or 28 it would land on 13 or 29, the
            // lines of the wall.
            if (x != 12 && x != 28 && y != 12 && y != 28)
                buildings.push_back({traps[next % std::size(traps)], 1, {x + 1, y + 1}});
        }
    for (int i = 13; i <= 29; ++i)
        for (const MapPoint cell : {MapPoint{i, 13}, {i, 29}, {13, i}, {29, i}}) buildings.push_back({WALL, 5, cell});
    return villageOf(buildings);
}
