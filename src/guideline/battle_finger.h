#pragma once

#include <map>
#include <memory>
#include <optional>

#include "common/grid.h"
#include "core/connection.h"
#include "engine/draw/geometry.h"

class Game;
class Node;

// Where troops are best sent in: by expedition, and by the search id of a prepared raid.
inline const std::map<int, MapPoint> BattleFingerPos{
    {101, {15, 23}}, {102, {22, 16}}, {103, {27, 19}}, {104, {28, 20}}, {105, {31, 18}}};
inline const std::map<int, MapPoint> BattleFingerPos2{
    {1000, {22, 14}}, {1001, {16, 15}}, {1003, {22, 12}}, {1004, {12, 21}}, {1005, {16, 15}}};

// Shows what to tap in a fight: the cell, or first the part of the army that is to go there. The finger disappears when
// the whole army has been sent, or the fight is over.
class BattleFinger {
public:
    explicit BattleFinger(Game& game) : game_(game) {}
    ~BattleFinger() { removeBattleHelpFinger(); }

    void showBattleHelpFinger(MapPoint cell);
    void removeBattleHelpFinger();
    std::optional<Rect> pointsAt() const;

private:
    void follow();

    Game& game_;
    MapPoint cell_;
    std::shared_ptr<Node> finger_;
    Connection updater_;
};
