#pragma once

#include <string_view>

#include "engine/layout/bind.h"
#include "guild/war/war_rules.h"

class Game;
class Player;

// A layout that lies over the war's map while the war is in certain states. It redraws once a frame at most.
class WarScenePanel {
public:
    WarScenePanel(const WarScenePanel&) = delete;
    WarScenePanel& operator=(const WarScenePanel&) = delete;

    void markStale() { stale_ = true; }

protected:
    WarScenePanel(Game& theGame, Node& layer, std::string_view layout);
    ~WarScenePanel() = default;

    void setVisible(bool visible);  // redraws at once
    virtual void refresh() = 0;
    Player& player() const;

    Game& game;
    Widget& root;
    const Bind bind;

private:
    bool stale_ = false;
};

void showWarReward(const Bind& zone, const WarReward& reward);
