#pragma once

#include <cstdint>
#include <functional>

#include "ui/clan_war/base_panel.h"
#include "ui/clan_war/scene_panel.h"

class QorGuildWarData;
class WarSide;

// Over the map of a matched war: the scoreboard, the time, the player's attacks and reward, and the buttons.
class QoRUIGuildWarMainUI final : public WarScenePanel {
public:
    QoRUIGuildWarMainUI(Game& theGame, Node& layer);

    std::function<void(TblShowClanType side)> onSwitch;
    std::function<void()> onCurrentWar;
    QoRUIGuildWarPanelTarget target;

    void UpdateControl(int state, std::int64_t warId);
    void ChangeShowMapButton(TblShowClanType side);

private:
    void refresh() override;
    void showSide(const Bind& view, const WarSide& side) const;
    void schedulerCountDown(const QorGuildWarData& war);
    void openRules();

    int state_ = stateIdle;
    std::int64_t warId_ = 0;
    std::int64_t second_ = 0;  // that the countdown shows
};
