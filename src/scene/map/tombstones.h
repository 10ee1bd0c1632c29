#pragma once

#include <memory>
#include <vector>

#include "common/grid.h"
#include "messages/common.h"

class MapView;
class Node;
class Player;
struct Host;

// What attackers have left behind. They take no room, and one tap clears them all.
class Tombstones {
public:
    Tombstones(Host& host, MapView& map) : host_(host), map_(map) {}

    void displayAllTomb(const std::vector<p_tombstone>& tombstones);
    bool touched(MapPoint cell) const;           // one on the cell or beside it
    bool collect(MapPoint cell, Player& owner);  // all of them, if one is touched there

private:
    void clear(Player& owner);  // each shows what it brings

    struct Tomb {
        MapPoint cell;
        int type;
        std::shared_ptr<Node> stone;
    };

    Host& host_;
    MapView& map_;
    std::vector<Tomb> tombs_;
};
