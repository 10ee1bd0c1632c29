#pragma once

#include "ui/clan_war/scene_panel.h"

// While the clan has no war: starts the search for an opponent, and stops it.
class QoRUIGuildWarStartUI final : public WarScenePanel {
public:
    QoRUIGuildWarStartUI(Game& theGame, Node& layer);

    void UpdateControl(int state);

private:
    void refresh() override;
    void askToStop();

    int state_ = stateIdle;
};
