#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "battle/loot.h"
#include "engine/layout/bind.h"

class Game;
struct BattleRecord;

// What lies over every fight, led or watched: its clock, its stars, and loot that flies to its counter.
class BattlePanel {
public:
    BattlePanel(const BattlePanel&) = delete;
    virtual ~BattlePanel();

    Widget& root() { return *root_; }

    void showTime(int seconds, bool urgent = false);
    void resetStarState(int stars);  // each new one flies to its place
    void setStarAndBroke(int percent);
    void flyLoot(const Loot& loot, Vec2 from);  // a point of the screen
    virtual void updateBattleUI(const Loot& left, const Loot& taken) = 0;

protected:
    using Names = std::array<const char*, 3>;
    struct Plan {
        std::string_view layout;
        Names stars;
        Names purses;  // where gold, water and oil fly to
    };

    BattlePanel(Game& theGame, Node& parent, const Plan& plan);
    void showSide(const BattleRecord& side, const char* panel, const char* name);
    void showLoot(const Loot& loot, const Names& labels);
    void nameForGuide(const char* keyNode, const char* control);

    Game& game;

private:
    void lightStar(Widget& star);
    void flyToPurse(int resource, Vec2 from);

    const Plan plan_;
    std::shared_ptr<Widget> root_;

protected:
    const Bind bind;

private:
    Label &time_, &broke_;
    const std::array<Widget*, 3> purses_;
    int seconds_ = -1, stars_ = 0, percent_ = 0;
};
