#pragma once

#include <functional>
#include <map>
#include <set>

#include "build/map_art.h"
#include "player/player.h"
#include "scene/map/walk_grid.h"
#include "soldier/walker.h"

class Node;

// What the people of a village know of it: its buildings, and how to get there.
class VillageGround {
public:
    // What only the scene knows: its layer, and where cells lie on it.
    struct Points {
        Node& layer;
        std::function<Vec2(MapPoint pathCell)> pointOf;
        std::function<MapPoint(Vec2 point)> pathCellOf;
    };
    VillageGround(MapArt& art, Random& random, const Player& player, Points points)
        : art(art),
          random(random),
          player(player),
          layer(points.layer),
          grid_(player.buildModel),
          walks{grid_, std::move(points.pointOf), std::move(points.pathCellOf)} {
        lookAgain();
    }

    // Returns the buildings that have moved since the last call; from then on paths lead around them.
    std::set<int> lookAgain();
    const BuildRecord* find(int building) const { return player.buildModel.find(building); }
    MapPoint cellIn(int building, int dx, int dy) const;  // so many path cells up from its lower corner
    Vec2 middleOf(int building) const;

    MapArt& art;
    Random& random;
    const Player& player;
    Node& layer;

private:
    std::map<int, int> places_;  // by building
    WalkGrid grid_;

public:
    const WalkMap walks;
};
